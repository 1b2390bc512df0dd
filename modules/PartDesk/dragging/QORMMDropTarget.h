#pragma once
// Features are dragged over an editor of parts. A shape made from a sketch shows where it would land: where people
// point, turned to the surface there.
#include "commands/clipboard/QORCCPDropTarget.h"

class QORMMDropTarget : public QORCCPDropTarget {
  QOR_CLASS(QORMMDropTarget, QORCCPDropTarget)
  using QORCCPDropTarget::QORCCPDropTarget;

  void DragOver(QORCommand* target, unsigned keys, const Point&, unsigned allowed, unsigned& effect) override;
  void DragOverRep(QORCommand* target, unsigned keys, QORPathElement*, unsigned allowed, unsigned& effect) override;
  void DropOverRep(QORCommand* target, unsigned keys, QORPathElement*, unsigned allowed, unsigned& effect) override;
  void DragLeave(QORCommand* target) override;

 private:
  void HidePreview();
};
