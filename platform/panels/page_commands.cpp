// The commands behind the headers "OpenProperty" and "Options".
#include "commands/agents/selection_request.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/pages.h"
#include "commands/history/turn.h"
#include "commands/workshops/factory.h"
#include "features/paths/QORPathElement.h"
#include "panels/PagesCommand.h"
#include "panels/QOREditor.h"
#include "system/catalogs.h"

// Shows and edits the properties of what is selected when it starts.
class QORPropertiesCommand : public qor::PagesCommand {
 public:
  QORPropertiesCommand() : PagesCommand("Properties", QORCommandExclusive) {
    if (auto* editor = QORFrmEditor::GetCurrentEditor())
      for (int i = 1; i <= editor->GetCSO()->GetSize(); ++i) selection.Append((*editor->GetCSO())[i]);
    for (const auto& [editor, extracted] : qor::FindPropertyPages(selection))
      pages.push_back({editor->GetEditorTitle(),
                       [=](QOREditorPage* frame) {
                         editor->BuildEditor(frame);
                         editor->SetPropertyValue(extracted, 1);
                       },
                       [=] { editor->CommitModification(extracted); }, [=] { editor->CancelModification(extracted); },
                       [=] { editor->CloseWindowFromEditor(); }});
  }

 protected:
  QORDlgDialog* Build() override {
    for (const auto& selected : selection) EndWith(selected);
    if (selection.Size()) return PagesCommand::Build();
    qor::RequestSelection("OpenProperty", QORMsgCatalog::BuildMessage("QORPageDialogs", "Properties.Select"));
    return nullptr;
  }

  // The part may have changed since, here or in another window.
  bool Commit() override {
    for (const auto& selected : selection)
      if (auto* path = dynamic_cast<QORPathElement*>(selected->GetImpl()); path && path->HasDead()) {
        qor::TellUser(QORMsgCatalog::BuildMessage("QORPageDialogs", "Properties.Gone"));
        return true;
      }
    return PagesCommand::Commit();
  }

 private:
  QORListValQORBaseUnknown_var selection;
};
QOR_COMMAND(QORPropertiesCommand)

class QOROptionsCommand : public qor::PagesCommand {
 public:
  QOROptionsCommand() : PagesCommand("Options") {
    auto* current = QORFrmEditor::GetCurrentEditor();
    for (const auto& settings : qor::FindOptionPages()) {
      auto* editor = dynamic_cast<QOREditor*>(settings->GetImpl());
      if (editor && !editor->QueryAcceptDocument(current ? current->GetDocument() : nullptr)) continue;
      pages.push_back({editor ? editor->GetEditorTitle() : QORUnicodeString(settings->GetImpl()->IsA()),
                       [=](QOREditorPage* frame) {
                         int width = 0, height = 0;
                         if (editor) editor->GetPageSize(width, height);
                         frame->SetRectDimensions(width, height);
                         settings->BuildEditor(frame);
                         settings->SetUserSettingsValue();
                       },
                       [=] { settings->CommitModification(); }, [=] { settings->CancelModification(); },
                       [=] { settings->CloseWindowFromEditor(); }});
      resets.push_back([=] {
        settings->ResetUserSettingsValue();
        settings->SetUserSettingsValue();
      });
    }
  }

  const QORCommandStack* GetHome() const override { return nullptr; }

 protected:
  // Settings are one for all: a second box would take back what people changed in the first.
  QORDlgDialog* Build() override {
    if (auto* open = FindOpen<QOROptionsCommand>()) {
      open->GetDialog()->ComeToFront();
      return nullptr;
    }
    QORDlgDialog* dialog = PagesCommand::Build();
    if (!dialog) return nullptr;
    dialog->SetLeftOpen();
    auto* reset = new QORDlgPushButton(dialog, "Reset");
    AddAnalyseNotificationCB(reset, reset->GetActivateNotification(), &QOROptionsCommand::OnReset);
    return dialog;
  }

 private:
  void OnReset(QORCommand*, QORNotification*, void*) { resets[&GetShownPage() - pages.data()](); }

  std::vector<std::function<void()>> resets;  // for each page
};
QOR_COMMAND(QOROptionsCommand)
