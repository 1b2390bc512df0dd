#include "TagCore/model/text_panel.h"

#include "panels/QORDlgLabel.h"
#include "panels/main_window.h"

QORDlgEditor* markers::AddTextLine(QORDlgDialog* panel, const QORString& texts) {
  panel->SetDefaultButton(0);
  panel->AddResourcePath(texts, "AnnotationDialog");
  auto* frame = new QORDlgFrame(panel, "TextFrame", 1);
  panel->AttachFourSides(frame);
  (new QORDlgLabel(frame, "TextLabel"))->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
  auto* editor = new QORDlgEditor(frame, "TextEditor", 256);
  editor->SetCell({0, 1, 1, 1, QORDlgCell::Whole});
  editor->SetVisibleTextWidth(20);
  return editor;
}

QORDialogAgent* markers::Await(const char* name, QORCommand* sender, QORNotification* notification) {
  auto* agent = new QORDialogAgent(name);
  agent->AcceptOnNotify(sender, notification);
  return agent;
}

markers::TextDialog::TextDialog(const QORString& texts)
    : panel(new QORFrmDialog(qor::MainWindow(), "TextDialog", 17054976)),
      editor(AddTextLine(panel, texts)),
      ok(Await("OKAgent", panel, panel->GetOKNotification())),
      cancel(Await("CancelAgent", panel, panel->GetCancelNotification())),
      apply(Await("ApplyAgent", panel, panel->GetApplyNotification())),
      close(Await("CloseAgent", panel, panel->GetWindowCloseNotification())),
      modify(Await("ModifyAgent", editor, editor->GetModifyNotification())) {
  panel->SetVisibility(QORDialog::Hidden);
}
