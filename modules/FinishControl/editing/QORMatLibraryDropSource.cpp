#include "FinishControl/editing/QORMatLibraryDropSource.h"

#include "FinishControl/editing/drag_windows.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmWindow.h"

QOR_REGISTER(QORMatLibraryDropSource, Implementation, "MaterialUI", "QORNull")

namespace materials {
QORCommand *dragSourceWindow = nullptr, *dropTargetWindow = nullptr;

QORCommand* WindowOf(QORCommand* widget) {
  for (QORCommand* one = widget; one; one = one->GetFather())
    if (dynamic_cast<QORFrmWindow*>(one)) return one;
  return widget;
}
}  // namespace materials

using materials::dragSourceWindow, materials::dropTargetWindow;

int QORMatLibraryDropSource::StartDrag() {
  int started = QORCCPDropSource::StartDrag();
  dragSourceWindow = materials::WindowOf(QORApplication::MainApplication()->DragState().source);
  dropTargetWindow = nullptr;
  return started;
}

void QORMatLibraryDropSource::EndDrop(unsigned effect) {
  bool left = dragSourceWindow != dropTargetWindow;
  QORCCPDropSource::EndDrop(effect == QORDropMove && left ? unsigned(QORDropCopy) : effect);
  dragSourceWindow = dropTargetWindow = nullptr;
}

void QORMatLibraryDropSource::CancelDrag() {
  QORCCPDropSource::CancelDrag();
  dragSourceWindow = dropTargetWindow = nullptr;
}
