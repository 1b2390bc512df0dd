// Pastes in the format that the user chooses.
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/history/all_or_nothing.h"
#include "commands/workshops/factory.h"
#include "panels/DialogCommand.h"
#include "panels/QORDlgSelectorList.h"
#include "panels/QORFrmDialog.h"
#include "panels/main_window.h"
#include "system/catalogs.h"
#include "system/errors.h"

class QORPasteSpecialCommand : public qor::DialogCommand {
 public:
  QORPasteSpecialCommand() : DialogCommand("PasteSpecial", QORCommandExclusive) {
    if (!actor.Initialization()) return;
    actor.ReadCSO(1);
    if (actor.MayPaste(QORCCP_Actor::Choice::People)) formats = actor.ListPasteFormats();
  }

 protected:
  QORDlgDialog* Build() override {
    if (!formats.Size()) return nullptr;
    auto* dialog = new QORFrmDialog(qor::MainWindow(), GetName());
    dialog->AddResourcePath("QORPageDialogs", GetName());
    list = new QORDlgSelectorList(dialog, "Formats");
    for (QORFormat* format : formats) list->SetLine(TextOf(*format));
    list->SetSelect(0);
    return dialog;
  }

  bool Commit() override {
    if (!list->GetSelectCount()) return true;
    QORError* error = qor::AllOrNothing([&] { actor.Paste(formats[list->GetSelect() + 1]); });
    if (error) qor::Raise(error);
    return true;
  }

 private:
  static QORUnicodeString TextOf(const QORFormat& format) {
    if (!format.GetUserName().IsEmpty()) return format.GetUserName();
    std::string key = std::string("PasteSpecial.") + format.GetName() + ".Title";
    return QORMsgCatalog::BuildMessage("QORPageDialogs", key.c_str(), nullptr, 0, format.GetName());
  }

  QORCCP_Actor actor;
  QORListPtrQORFormat formats;
  QORDlgSelectorList* list = nullptr;
};
QOR_COMMAND(QORPasteSpecialCommand)
