#include "TagLink/commands/QORURLOpenCmd.h"

#include "TagLink/links/QORURLLink.h"
#include "commands/history/QORRecord.h"
#include "commands/workshops/factory.h"
#include "panels/main_window.h"

QOR_REGISTER(QORURLOpenCmd, Implementation, "Marker")
QOR_COMMAND(QORURLOpenCmd)

QORURLOpenDialog::QORURLOpenDialog() : QORFrmDialog(qor::MainWindow(), "URLLinks", 0x40C00) {
  AddResourcePath("QORURLOpenDialog", "QORURLOpenDialog");
  list = new AddressList(this, "URLEditor", 0);
  list->SetVisibleTextWidth(25);
  list->SetVisibleTextHeight(4);
  AttachFourSides(list);
}

QORURLOpenCmd::QORURLOpenCmd(const QORIURLLinkable_var& object)
    : HyperlinkCommand("QORURLOpenCmd"), object(object), replay(QORRecord::GetMain()->IsReplay()) {}

QORURLOpenCmd::~QORURLOpenCmd() {
  if (dialog) dialog->RequestDelayedDestruction();
}

int QORURLOpenCmd::Cancel(QORCommand* from, QORNotification* notification) {
  if (dialog) dialog->SetVisibility(QORDialog::Hidden);
  return HyperlinkCommand::Cancel(from, notification);
}

void QORURLOpenCmd::BuildGraph() {
  if (!document) return RequestDelayedDestruction();
  dialog = new QORURLOpenDialog;
  dialog->SetVisibility(QORDialog::Hidden);
  QORDialogState *pick = GetInitialState("State0"), *choose = AddDialogState("State1");
  if (!object) {  // a state without agents is left at once
    pick->AddDialogAgent(MakeElementAgent());
    element->SetFilter(this, &QORURLOpenCmd::HasURL);
  }
  AddWarning(pick, choose, object ? QORDialogCondition() : IsOutputSetCondition(element),
             Action(&QORURLOpenCmd::OpenDialog));

  monoLink = Await("MonoLink");
  using Step = int (QORURLOpenCmd::*)(void*);

  const std::pair<QORDialogAgent*, Step> ends[] = {
      {Await("ListDoubleClick", dialog->GetActivateInteractor()), &QORURLOpenCmd::TheOKEnd},
      {Await("Cancel", dialog->GetCancelInteractor()), &QORURLOpenCmd::TheCancelEnd},
      {Await("Close", dialog->GetCloseInteractor()), &QORURLOpenCmd::TheCancelEnd},
      {Await("OK", dialog->GetOkInteractor()), &QORURLOpenCmd::TheOKEnd},
      {monoLink, &QORURLOpenCmd::TheMonoLinkEnd},
  };

  for (auto& [agent, step] : ends) {
    choose->AddDialogAgent(agent);
    AddTransition(choose, nullptr, IsOutputSetCondition(agent), Action(step));
  }
}

// A hyperlink that lost its object is taken for the sake of the warning.
bool QORURLOpenCmd::LeadsOn(const QORIURLLinkable_var& given) const {
  QORIURLLinkable_var owner = ObjectOf(given);
  return !owner || document->GetUrlLinkSize(owner) || owner->HasOldLinks();
}

// What was picked in a viewer is a face or a pad; the hyperlinks may be those of the component that it belongs to. All
// belongs to the whole assembly: whoever wants to open its hyperlinks picks that.
QORIURLLinkable_var QORURLOpenCmd::GetGiven() const {
  if (object) return object;
  QORPathElement* path = element ? element->GetValue() : nullptr;
  if (!path) return nullptr;
  QORPathElement walk(*path);
  walk.InitToLeafElement();
  while (QORBaseUnknown* step = walk.NextFatherElement()) {
    if (step == path->GetTopElement() && path->Size() > 1) return nullptr;
    if (QORIURLLinkable_var given = QORBaseUnknown_var(step); given && LeadsOn(given)) return given;
  }
  return nullptr;
}

int QORURLOpenCmd::HasURL(QORDialogAgent*, void*) { return bool(GetGiven()); }

int QORURLOpenCmd::OpenDialog(void*) {
  QORIURLLinkable_var owner = ObjectOf(GetGiven());
  if (document->GetUrlLinkSize(owner) > 1) {
    std::unique_ptr<QORListValQORUnicodeString> addresses(document->GetUrl(owner)->List());
    dialog->SetLines(*addresses);
    dialog->SetVisibility(QORDialog::Shown);
  } else {
    monoLink->SetValuation();  // there is nothing to choose
  }
  return 1;
}

// A session that is played again must not open everything once more.
void QORURLOpenCmd::Open(const QORUnicodeString& address) const {
  if (!address.IsEmpty() && !replay) Navigate(address);
}

int QORURLOpenCmd::TheMonoLinkEnd(void*) {
  QORIURLLinkable_var owner = ObjectOf(GetGiven());
  if (document->GetUrlLinkSize(owner)) {
    std::unique_ptr<QORListValQORUnicodeString> addresses(document->GetUrl(owner)->List());
    Open((*addresses)[1]);
  } else if (QORUnicodeString address = owner->GetOldLinks(1); !address.IsEmpty()) {
    Navigate(address);
  }
  return 1;
}

int QORURLOpenCmd::TheOKEnd(void*) {
  for (const auto& address : dialog->GetSelectedTexts()) Open(address);
  dialog->SetVisibility(QORDialog::Hidden);
  dialog->ClearSelection();
  return 1;
}

int QORURLOpenCmd::TheCancelEnd(void*) {
  dialog->SetVisibility(QORDialog::Hidden);
  return 1;
}
