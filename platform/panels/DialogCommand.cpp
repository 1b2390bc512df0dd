#include "panels/DialogCommand.h"

#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "features/QORIDocEvents.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/paths/QORPathElement.h"

namespace qor {
DialogCommand::DialogCommand(const QORString& name, QORCommandMode mode)
    : QORCommand(nullptr, name, mode), home(&CurrentCommands()) {
  if (mode == QORCommandBeside) RequestStatusChange(1);
}

int DialogCommand::Activate(QORCommand*, QORNotification*) {
  if (!dialog) {
    dialog = Build();
    if (!dialog) {
      RequestDelayedDestruction();
      return 0;
    }
    dialog->SetFather(this);
    auto* editor = QORFrmEditor::GetCurrentEditor();
    if (editor && GetHome()) EndWith(Take(new QORPathElement(editor->GetUIActiveObject())));
    AddAnalyseNotificationCB(dialog, dialog->GetOKNotification(), &DialogCommand::OnOK);
    if (HasApply()) AddAnalyseNotificationCB(dialog, dialog->GetApplyNotification(), &DialogCommand::OnApply);
    if (HasCancel()) AddAnalyseNotificationCB(dialog, dialog->GetCancelNotification(), &DialogCommand::OnRefusal);
    AddAnalyseNotificationCB(dialog, dialog->GetWindowCloseNotification(), &DialogCommand::OnRefusal);
    if (auto* layout = QORFrmLayout::GetCurrentLayout())
      AddCallback(layout->GetCallbackManager(), QORFrmEditor::EDITOR_CLOSE_ENDED, &DialogCommand::OnClosed);
  }
  dialog->SetVisibility(QORDialog::Shown);
  return 0;
}

int DialogCommand::Desactivate(QORCommand*, QORNotification*) {
  if (dialog) dialog->SetVisibility(QORDialog::Hidden);
  return 0;
}

int DialogCommand::Cancel(QORCommand*, QORNotification*) {
  if (!over) OnRefusal(nullptr, nullptr, nullptr);
  return 0;
}

void DialogCommand::OnOK(QORCommand*, QORNotification*, void*) {
  if (StandsBeside()) CurrentCommands().GetHistory().StandBeside();
  if (Commit()) End();
}

void DialogCommand::OnApply(QORCommand*, QORNotification*, void*) {
  if (StandsBeside()) CurrentCommands().GetHistory().StandBeside();
  Commit();
}

void DialogCommand::OnRefusal(QORCommand*, QORNotification*, void*) {
  if (dialog) Refuse();
  End();
}

void DialogCommand::OnClosed(const char*, void* closed, QORNotification*, void*, long) {
  auto* editor = dynamic_cast<QORFrmEditor*>(static_cast<QORBaseUnknown*>(closed));
  if (!over && editor && GetHome() == &editor->GetCommands()) End();
}

void DialogCommand::EndWith(const QORBaseUnknown_var& subject) {
  QORPathElement path(subject ? dynamic_cast<QORPathElement*>(subject->GetImpl()) : nullptr);
  if (!path.Size()) return EndWithFeature(subject);
  path.InitToTopElement();
  while (QORBaseUnknown* step = path.NextChildElement()) EndWithFeature(QORBaseUnknown_var(step));
}

void DialogCommand::EndWithFeature(const QORISpecObject_var& feature) {
  QORBaseUnknown_var document = QORDocument::Of(feature);
  QORIDocEvents_var events = document;
  if (!events) return;
  subjects.Append(feature);
  for (const char* event : {events->GetCutDeleteEvent(), events->GetAfterUndoRedoEvent(), QORDocument::Closed})
    if (!IsSubscribed(this, document, event)) AddCallback(document, event, &DialogCommand::OnChange);
}

// What is only taken back for a moment, as for a file, is still there for whoever edits it.
void DialogCommand::OnChange(const char*, void*, QORNotification*, void*, long) {
  if (features::Journal::Get().IsPassing()) return;
  if (!over && subjects.Locate(nullptr)) End();
}

void DialogCommand::End() {
  over = true;
  if (dialog) {
    Closed();
    dialog->SetVisibility(QORDialog::Hidden);
  }
  RequestDelayedDestruction();
}
}  // namespace qor
