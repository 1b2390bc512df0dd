#include "FinishControl/commands/QORMatLibraryCmd.h"

#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/QORApplicationFrame.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORFrmDialog.h"
#include "panels/main_window.h"

int QORMatLibraryCmd::Activate(QORCommand*, QORNotification*) {
  for (const Operation& one : all) {
    if (!(argument == one.argument)) continue;
    one.run(*this);
    if (!one.waits) RequestDelayedDestruction();
  }
  return 0;
}

int QORMatLibraryCmd::Cancel(QORCommand*, QORNotification*) {
  End();
  return 0;
}

void QORMatLibraryCmd::End() {
  if (dialog) {
    dialog->SetVisibility(QORDialog::Hidden);
    dialog->RequestDelayedDestruction();
    dialog = nullptr;
  }
  RequestDelayedDestruction();
}

void QORMatLibraryCmd::Rename(const QORUnicodeString& label, const char* statusKey, const char* status,
                              const Namer& name) {
  if (dialog) return;
  dialog = new QORFrmDialog(qor::MainWindow(), "renameDialog", 0x1041E00);
  dialog->SetTitle(materials::Message("NewNamePrompt", "New Name"));
  auto* editor = new QORDlgEditor(dialog, "renameEditor", 0);
  dialog->AttachFourSides(editor);
  editor->SetText(label);
  auto renameOKCB = [this, editor, name](QORCommand*, QORNotification*, void*) {
    QORUnicodeString given = editor->GetText();
    if (!given.Strip().IsEmpty()) name(given);
    End();
  };
  auto renameCancelCB = [this](QORCommand*, QORNotification*, void*) { End(); };
  Hear(dialog, dialog->GetOKNotification(), renameOKCB);
  Hear(dialog, dialog->GetCancelNotification(), renameCancelCB);
  Hear(dialog, dialog->GetWindowCloseNotification(), renameCancelCB);
  dialog->SetVisibility(QORDialog::Shown);
  QORApplicationFrame::GetFrame()->SetMessage(materials::Message(statusKey, status), 0);
}

void QORMatLibraryCmd::RemoveSelection(const char* operation) {
  static const struct {
    const char* name;
    int (*take)(QORCCP_Actor&);
  } steps[] = {
      {"init", [](QORCCP_Actor& actor) { return actor.Initialization(); }},
      {"ReadCSO", [](QORCCP_Actor& actor) { return actor.ReadCSO(1); }},
      {"CanCut", [](QORCCP_Actor& actor) { return actor.CanCut(); }},
      {"Cut", [](QORCCP_Actor& actor) { return actor.Cut(); }},
      {"UpgradeCSO", [](QORCCP_Actor& actor) { return actor.UpgradeCSO(); }},
  };

  QORCCP_Actor actor;
  for (const auto& [name, take] : steps)
    if (!take(actor)) return materials::Trace("(", GetName(), "::", operation, ") Actor ", name, " KO\n");
}
