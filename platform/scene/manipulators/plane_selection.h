#pragma once
// Puts handles on the selected object of a plane, as long as it alone is selected and shown in the viewer.
#include <array>

#include "commands/dialogs/QORCommand.h"

class QOR2DManipulatorAgent;
class QORCSO;
class QORRep;
class QORViewer;

class PlaneSelection : public QORCommand {
 public:
  PlaneSelection(QORViewer* viewer, QORCSO* selection);

 private:
  void OnSelection(const char*, void*, QORNotification*, void*, long);
  void OnDrawing(const char*, void*, QORNotification*, void*, long);
  void Ask(const QORBaseUnknown_var& object);
  QORRep* GetShown() const;  // what stands for the object

  QORViewer* viewer;
  QORCSO* selection;
  QORBaseUnknown_var selected;
  std::array<double, 4> place{};  // of what stood for it when the handles were made
  qor::Weak<QOR2DManipulatorAgent> agent;
};
