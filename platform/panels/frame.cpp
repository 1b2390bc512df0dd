// What the application frame needs of panels, entered when this library is loaded.
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/scenarios/mouse.h"
#include "panels/DialogCommand.h"
#include "panels/QORDlgContextualMenu.h"
#include "system/at_load.h"

namespace {
// Parent of all panels.
QORDialog* MakeMainWindow(QORCommand* father) {
  auto* window = new QORDlgFrame(nullptr, "MainWindow");
  window->SetFather(father);
  return window;
}

// Parent of what a window on a document shows.
QORDialog* MakeWindowFrame(QORFrmWindow* window) {
  auto* frame = new QORDlgFrame(nullptr, window->GetName());
  frame->SetFather(window);
  return frame;
}

QORCommand* MakeContextualMenu() {
  auto* menu = new QORDlgContextualMenu(qor::MainWindow(), "ContextualMenu");
  menu->SetOpen(1);
  return menu;
}

QOR_AT_LOAD {
  QORApplicationFrame::SetMainWindowMaker(MakeMainWindow);
  QORFrmWindow::GetMakers().frame = MakeWindowFrame;
  qor::SetContextualMenuMaker(MakeContextualMenu);
};
}  // namespace
