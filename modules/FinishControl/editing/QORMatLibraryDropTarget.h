#pragma once
// Materials are dropped on a window on a library: over the page of a family the icon follows the mouse, and it lands
// where it was dropped.
#include "FinishModel/shared/trace.h"
#include "commands/clipboard/QORCCPDropTarget.h"
#include "commands/dialogs/QORCommand.h"
#include "features/paths/QORPathElement.h"
#include "scene/displays/QORVisManager.h"

class QORNavigation2DViewer;

class QORMatLibraryDropTarget : public QORCCPDropTarget {
  QOR_CLASS(QORMatLibraryDropTarget, QORCCPDropTarget)
  explicit QORMatLibraryDropTarget(QORFrmEditor* editor = nullptr);
  ~QORMatLibraryDropTarget() override;

  void DragEnter(QORCommand* target, unsigned keys, const Point&, unsigned allowed, unsigned& effect) override;
  void DragOver(QORCommand* target, unsigned keys, const Point&, unsigned allowed, unsigned& effect) override;
  void Drop(QORCommand* target, unsigned keys, const Point&, unsigned allowed, unsigned& effect) override;
  void DragLeave(QORCommand* target) override;
  void DragOverRep(QORCommand* target, unsigned keys, QORPathElement*, unsigned allowed, unsigned& effect) override;
  void DropOverRep(QORCommand* target, unsigned keys, QORPathElement*, unsigned allowed, unsigned& effect) override;

 private:
  void ShowPreview();
  void PlacePreview();
  void EndPreview();
  void LookBehindPreview(QORCommand* target, QORPathElement* path) const;
  bool MoveWithinFamily(const QORPathElement& place, const QORBaseUnknown_var& dropped);

  qor::Weak<QORNavigation2DViewer> viewer;
  QORVisManager::Interfaces interfaces;  // of the icon
  QORPathElement_var preview;            // the dragged material
  materials::Lifetime lifetime{"QORMatLibraryDropTarget"};
};
