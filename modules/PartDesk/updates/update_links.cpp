// Bring imports in line with what they refer to: those selected, or all of the selected part. One step for undo.
#include "PartDesk/services/QORMMUICSOAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/updating.h"
#include "PartDesk/updates/QORUpdateUI.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfPartExtReferences.h"
#include "commands/agents/selection_request.h"
#include "commands/dialogs/QORUndoCommand.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/factory.h"
#include "features/records/Ref.h"
#include "system/catalogs.h"

static void Synchronise(QORCommand* command, const QORListValQORBaseUnknown_var& imports, int errorMode) {
  command->RequestDelayedDestruction();
  QORFrmEditor* editor = QORMMUIServices::Editor();
  if (!editor) return;
  int transaction = editor->GetNoEngine()->NewTransaction(0);
  auto updateUI = features::Own(new QORUpdateUI);
  const int synchronises = 1, stops = 0;
  updateUI->SetSynchronise(&synchronises);
  updateUI->SetStop(&stops);
  updateUI->SetErrorMode(&errorMode);
  for (auto& import : imports) updateUI->AddObject(import);
  if (updateUI->UpdateLinks() != S_OK)
    updateUI->Report();
  else
    for (QORISpecObject_var import : imports) UpdateAfterChange(import);
  if (!editor->GetNoEngine()->IsEmptyTransaction(transaction))
    (new QORUndoCommand(command))->AddTransaction(transaction);
}

class QORUpdateLinkCom : public QORCommand {
 public:
  QORUpdateLinkCom() : QORCommand(nullptr, "QORUpdateLinkCom", QORCommandMode(0)) {
    QORListValQORBaseUnknown_var imports;
    QORMMUICSOAnalyse::CSOSearch(imports, QORIMechanicalImport::ClassId());
    if (!imports.Size())
      qor::RequestSelection("UpdateLink", QORMsgCatalog::BuildMessage("PartDesk", "UpdateLink.NothingSelected"),
                            QORIMechanicalImport::ClassName());
    Synchronise(this, imports, QORUpdateUI::Messages);
  }
};
QOR_COMMAND(QORUpdateLinkCom)

class QORUpdateAllLinkCom : public QORCommand {
 public:
  QORUpdateAllLinkCom() : QORCommand(nullptr, "QORUpdateAllLinkCom", QORCommandMode(0)) {
    QORListValQORISpecObject_var references;
    QORIMfPartExtReferences_var part = QORMMUICSOAnalyse::CSOSearch(QORIMfPartExtReferences::ClassId());
    if (!part) part = QORMMUIServices::UIActiveObject();  // nothing is selected: the one that is worked in
    if (part) part->GetAllExternalReferences(references);
    QORListValQORBaseUnknown_var imports;
    for (auto& reference : references) imports.Append(reference);
    Synchronise(this, imports, QORUpdateUI::PartReports);
  }
};
QOR_COMMAND(QORUpdateAllLinkCom)
