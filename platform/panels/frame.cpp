// What the application frame needs of panels, entered when this library is loaded.
#include <algorithm>

#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmWindow.h"
#include "commands/selection/mouse.h"
#include "panels/QORDlgContextualMenu.h"
#include "panels/QORDlgNotify.h"
#include "panels/main_window.h"
#include "system/at_load.h"
#include "system/catalogs.h"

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

// One box for all errors, the newest last, until the user closes it. Nobody waits for that: the work goes on.
class ErrorBox : public QORDlgNotify {
 public:
  ErrorBox() : QORDlgNotify(qor::MainWindow(), "Error", Error) {
    SetTitle(QORMsgCatalog::BuildMessage("QORFMAppFrameMsg", "Error", nullptr, 0, "Error"));
    Hear(this, GetOKNotification(), [this](QORCommand*, QORNotification*, void*) { Close(); });
  }

  void Close() {
    SetVisibility(Hidden);
    RequestDelayedDestruction();
  }

  void Add(const QORUnicodeString& error) {
    if (std::ranges::count(errors, error)) return;
    errors.push_back(error);
    SetText(errors.size() == 1 ? error : GetText() + "\n\n" + error);
    SetVisibility(Shown);
  }

 private:
  std::vector<QORUnicodeString> errors;
};

void ShowError(const QORUnicodeString& text) {
  static qor::Weak<ErrorBox> box;
  bool shown = box && box->IsShown();
  if (text.IsEmpty()) return shown ? box->Close() : void();
  if (!shown) box = new ErrorBox;
  box->Add(text);
}

QOR_AT_LOAD {
  QORApplicationFrame::SetErrorShower(ShowError);
  QORApplicationFrame::SetMainWindowMaker(MakeMainWindow);
  QORFrmWindow::GetMakers().frame = MakeWindowFrame;
  qor::SetContextualMenuMaker(MakeContextualMenu);
};
}  // namespace
