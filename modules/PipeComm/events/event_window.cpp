#include "PipeComm/events/event_window.h"

#include <cerrno>
#include <utility>

#include "PipeComm/traces.h"
#include "PipeComm/xco.h"
#include "panels/QORDlgEditor.h"
#include "panels/main_window.h"
#include "system/watch.h"

namespace qor::xco {
namespace {
constexpr unsigned WM_QORSOCKETMESSAGE = 0xC000;  // what traces call the watch on a socket

class QORXcoWin : public QORDlgDialog {
 public:
  explicit QORXcoWin(QORDialog* parent) : QORDlgDialog(parent, IsTracing() ? "XCO_Windows" : "XCO Window") {
    SetRectDimensions(600, 800);
    if (!IsTracing()) return;
    auto* lines = new QORDlgEditor(this, "Lines", QORDlgEditor::ReadOnly);
    lines->SetVisibleTextHeight(40);
    lines->SetCell({.columnSpan = 2, .justification = QORDlgCell::Across});
    AddButton(0, "Switch", "Stop/Restart Debugging", &QORXcoWin::OnSwitch);
    AddButton(1, "Hide", "Close debug Window", &QORXcoWin::OnHide);
    SetVisibility(Shown);
  }

 private:
  void AddButton(int column, const char* name, const char* title,
                 void (QORXcoWin::*pressed)(QORCommand*, QORNotification*, void*)) {
    auto* button = new QORDlgPushButton(this, name);
    button->SetTitle(title);
    button->SetCell({.row = 1, .column = column});
    AddAnalyseNotificationCB(button, button->GetActivateNotification(), pressed);
  }

  void OnSwitch(QORCommand*, QORNotification*, void*) { SetTracing(!IsTracing()); }

  void OnHide(QORCommand*, QORNotification*, void*) { SetVisibility(Hidden); }
};

bool made = false;

QORDialog* ParentFor(const void* given) {
  for (QORDialog* dialog : QORDialog::GetAll())
    if (dialog == given) return dialog;
  return MainWindow();
}

unsigned Number(const void* address) { return unsigned(reinterpret_cast<std::uintptr_t>(address)); }
}  // namespace

int zco_win_init(const void* given) {
  static bool tried = false;
  if (std::exchange(tried, true)) return 0;
  QORDialog* parent = ParentFor(given);
  QORXcoWin* window = CanWatch() ? new QORXcoWin(parent) : nullptr;
  made = window;
  Trace("[%5d]zco_win_init: aQORXcoWin=0x%x, ParentWindow=0x%x\n", ProcessNumber(), Number(window), Number(parent));
  if (!made) Trace("[%5d]zco_win_init: Create Error %d\n", ProcessNumber(), ENOTSUP);
  Trace("[%5d]zco_win_init: Handle=0x%x, Message=0x%x\n", ProcessNumber(), Number(window), WM_QORSOCKETMESSAGE);
  if (made) RedirectTraces([](const char*) { return 0; });
  return 0;
}

bool HasEventWindow() { return made; }

bool AttachSocket(int socket) {
  return Watch(socket, [] {
    int noWait = 0, noLimit = -1, treated = 0;
    xc0loop(&noWait, &noLimit, &treated);
  });
}

void DetachSocket(int socket) { Unwatch(socket); }
}  // namespace qor::xco
