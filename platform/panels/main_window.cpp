#include "panels/main_window.h"

#include "commands/frame/QORApplicationFrame.h"

QORDialog* qor::MainWindow() {
  auto* frame = QORApplicationFrame::GetFrame();
  return frame ? frame->GetMainWindow() : nullptr;
}

int qor::ShowBox(const QORString& name, unsigned long style, const QORUnicodeString& text,
                 const QORUnicodeString& title, QORCommand* father) {
  auto* box = new QORDlgNotify(MainWindow(), name, style);
  if (father) box->SetFather(father);
  int answer = box->DisplayBlocked(text, title);
  box->RequestDelayedDestruction();
  return answer;
}
