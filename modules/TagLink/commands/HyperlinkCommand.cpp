#include "TagLink/commands/HyperlinkCommand.h"

#include "TagCore/model/catalog.h"
#include "commands/frame/documents.h"
#include "features/documents/QORDocument.h"
#include "panels/main_window.h"
#include "products/services.h"
#include "system/catalogs.h"

HyperlinkCommand::HyperlinkCommand(const char* name)
    : QORStateCommand(name, 0, QORCommandExclusive), document(markers::GetEditedDocument()), name(name) {}

HyperlinkCommand::~HyperlinkCommand() {
  if (warning) warning->RequestDelayedDestruction();
}

int HyperlinkCommand::Cancel(QORCommand* from, QORNotification* notification) {
  noUndo = nullptr;
  return QORStateCommand::Cancel(from, notification);
}

const char* HyperlinkCommand::GetResourceFilename(int level) {
  return level ? QORStateCommand::GetResourceFilename(level - 1) : name;
}

QORIURLLinkable_var HyperlinkCommand::GetGiven() const {
  QORPathElement* path = element ? element->GetValue() : nullptr;
  return path ? qor::Take(path->SearchObject(QORIURLLinkable::ClassName())) : QORBaseUnknown_var();
}

QORIURLLinkable_var HyperlinkCommand::ObjectOf(const QORIURLLinkable_var& given) {
  QORIVMKURLLink_var hyperlink = given;
  return hyperlink ? QORIURLLinkable_var(qor::Take(hyperlink->GetElement())) : given;
}

HyperlinkAgent* HyperlinkCommand::MakeElementAgent() {
  element = new HyperlinkAgent("Element", QORIURLLinkable::ClassName(), QORDialogAgent::PickAndShow);
  AddCSOClient(element);
  return element;
}

QORDialogAgent* HyperlinkCommand::Await(const char* name, const QORURLInteractor& input) {
  auto* agent = new QORDialogAgent(name);
  input.PlugAgent(agent);
  return agent;
}

void HyperlinkCommand::AddWarning(QORDialogState* from, QORDialogState* to, const QORDialogCondition& given,
                                  const QORDialogAction& action) {
  yes = Await("WarningYes");
  no = Await("WarningNo");
  QORDialogState* warned = AddDialogState("StateWarning");
  warned->AddDialogAgent(yes);
  warned->AddDialogAgent(no);

  QORDialogCondition valid = Condition(&HyperlinkCommand::IsValideURL);
  AddTransition(from, to, AndCondition(given, valid), action);
  AddTransition(from, warned, AndCondition(given, NotCondition(valid)), Action(&HyperlinkCommand::WarnUrlKO));
  for (QORDialogAgent* answer : {yes, no})
    AddTransition(warned, nullptr, IsOutputSetCondition(answer), Action(&HyperlinkCommand::TheWarningEnd));
}

int HyperlinkCommand::IsValideURL(void*) {
  QORIVMKURLLink_var hyperlink = GetGiven();
  return !hyperlink || FindObjectInProduct(hyperlink);
}

// While files are missing nobody knows whether the object still exists: these are told instead.
int HyperlinkCommand::WarnUrlKO(void*) {
  QORDocument* shown = QORDocument::Of(document);
  if (shown && !PrdListMissingFiles(shown).empty()) {
    qor::TellMissingFiles(*shown);
    no->SetValuation();
    return 1;
  }
  warning = new QORDlgNotify(qor::MainWindow(), "URLWarning", 0x8840200);
  warning->SetFather(this);
  warning->SetTitle(QORMsgCatalog::BuildMessage("QORURLInsertCmd", "warningtitle"));
  warning->SetText(QORMsgCatalog::BuildMessage("QORURLInsertCmd", "warninguse"));
  yes->AcceptOnNotify(warning, warning->GetYesNotification());
  no->AcceptOnNotify(warning, warning->GetNoNotification());
  warning->SetVisibility(QORDialog::Shown);
  return 1;
}

int HyperlinkCommand::TheWarningEnd(void*) {
  if (warning) warning->SetVisibility(QORDialog::Hidden);
  QORIVMKURLLink_var hyperlink = GetGiven();
  if (yes->GetValuationState() == Valued && hyperlink) document->RemoveUrl(hyperlink);
  return 1;
}
