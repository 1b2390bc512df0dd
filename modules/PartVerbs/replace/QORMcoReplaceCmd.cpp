#include "PartVerbs/replace/QORMcoReplaceCmd.h"

#include "PartVerbs/replace/QORMcoReplaceDlg.h"
#include "PartVerbs/replace/QORMcoReplaceFrame.h"
#include "PartVerbs/replace/automatic_update.h"
#include "PartVerbs/replace/notifications.h"
#include "PartVerbs/replace/texts.h"
#include "PartVerbs/services/QORMcoCCPServices.h"
#include "PartVerbs/services/QORMcoNotify.h"
#include "PartVerbs/services/QORMcoPathTools.h"
#include "PartVerbs/services/traces.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "commands/selection/Collecting.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORIExternalView.h"

QOR_COMMAND(QORMcoReplaceCmd, const unsigned*)
QOR_COMMAND(QORMcoReplaceCommand, const QORMcoReplaceArgument*)

QORMcoReplaceCmd::QORMcoReplaceCmd(const unsigned* flags) : QORMcoReplaceCmd(flags ? *flags : 0, nullptr) {}

QORMcoReplaceCmd::QORMcoReplaceCmd(unsigned flags, const GUID* interfaceId)
    : QORMcoCCPCmd("QORMcoReplaceCmd", 0, QORCommandExclusive) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceCmd::QORMcoReplaceCmd");
  headerFlags = flags;
  this->interfaceId = interfaceId;
  ReadReplaceCSO();
  SetRepeatMode(0);
}

QORMcoReplaceCmd::~QORMcoReplaceCmd() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceCmd::~QORMcoReplaceCmd");
  ClearReplace();
}

int QORMcoReplaceCmd::Activate(QORCommand*, QORNotification*) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceCmd::Activate");
  return 0;
}

int QORMcoReplaceCmd::Cancel(QORCommand* from, QORNotification* how) {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceCmd::Cancel");
  return QORMcoCCPCmd::Cancel(from, how);
}

QORMcoCCPDlg* QORMcoReplaceCmd::GetDialog() { return dialog; }

const char* QORMcoReplaceCmd::GetResourceFilename(int level) {
  return level ? QORMcoCCPCmd::GetResourceFilename(level - 1) : "PartVerbs";
}

const char* QORMcoReplaceCmd::GetResourceClass(int level) {
  return level ? QORMcoCCPCmd::GetResourceClass(level - 1) : "QORMcoReplaceCmd";
}

int QORMcoReplaceCmd::IsOtherResourceFile(int level) {
  return level ? QORMcoCCPCmd::IsOtherResourceFile(level - 1) : 1;
}

// ---- what is selected

// Whether anybody could use something else in its place.
bool QORMcoReplaceCmd::IsUsed(const QORBaseUnknown_var& element) const {
  QORMcoTraceLine(mecComTrace, QORMcoNameOf(element), " est-il pointe au sens replace ?");
  return QORMcoCCPServices(element, interfaceId).NumberOfReplacePointingElements() > 0;
}

void QORMcoReplaceCmd::AddElement(const QORBaseUnknown_var& element, const QORPathElement_var& path) {
  if (elements.Locate(element->GetImpl())) return;
  elements.Append(element->GetImpl());
  elementPaths.Append(path);
}

static QORPathElement_var PathBelow(QORPathElement* reference, const QORBaseUnknown_var& element) {
  QORPathElement* path = nullptr;
  QORMcoPathTools::BuildPath(element, reference, path);
  return qor::Take(path);
}

// A feature can be replaced, and so can what it lets others see. The user is warned of that: he may not know that
// others use only a part of the feature.
void QORMcoReplaceCmd::ReadReplaceCSO() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor || qor::Collecting::In(*editor->GetCSO())) return;  // what is gathered for a panel stays with that
  QORCSO& selection = *editor->GetCSO();
  for (int i = selection.GetSize(); i >= 1; --i) {
    auto* whole = dynamic_cast<QORPathElement*>(selection[i]->GetImpl());
    QORPathElement_var path = qor::Take(whole ? whole->GetSubPath(QORISpecObject::ClassName()) : nullptr);
    if (!path) continue;
    QORMcoPathTools::TracePath(*path.operator->());
    QORISpecObject_var feature = QORBaseUnknown_var(path->GetLeafElement());
    if (!feature) continue;
    QORMcoTraceLine(mecComTrace, "Replace demande sur ", QORMcoNameOf(feature));
    if (IsUsed(feature)) AddElement(feature, path);

    bool partsAreUsed = false;
    if (QORIExternalView_var view = feature)
      for (const auto& published : view->ListExternalElements())
        if (IsUsed(published)) {
          AddElement(published, PathBelow(path, published));
          partsAreUsed = true;
        }
    if (partsAreUsed) new QORMcoNotify(qor::AliasOf(feature) + TextOfPartVerbs("Replace.WarningImpact"));
  }
  selection.Empty();
}

// ---- the graph

void QORMcoReplaceCmd::BuildGraph() {
  QORMcoTraceLine(mcoCommandTrace, "QORMcoReplaceCmd::BuildGraph");
  QORDialogState* initial = GetInitialState("InitialState");
  if (!elements.Size()) {
    qor::TellUser(TextOfPartVerbs("Replace.NothingUsed"));
    AddTransition(initial, nullptr, nullptr, Action(&QORMcoReplaceCmd::DoNothing));
    return;
  }
  dialog = new QORMcoReplaceDlg(this);
  dialog->Build(headerFlags);
  ComputeReplaceLists();
  QORMcoCCPCmd::BuildGraph();

  okAgent = new QORDialogAgent("OkAgent", 0, QORCommandBeside);
  cancelAgent = new QORDialogAgent("CancelAgent", 0, QORCommandBeside);
  deleteAgent = new QORDialogAgent("DeleteAgent", 0, QORCommandBeside);
  okAgent->AcceptOnNotify(dialog, dialog->GetOKNotification());
  cancelAgent->AcceptOnNotify(dialog, dialog->GetCancelNotification());
  cancelAgent->AcceptOnNotify(dialog, dialog->GetWindowCloseNotification());
  deleteAgent->AcceptOnNotify(dialog->GetReplaceFrame(), QORMcoDeleteNotification::ClassName());
  for (QORDialogAgent* agent : {okAgent, cancelAgent, deleteAgent}) replaceState->AddDialogAgent(agent);
  replaceState->AddDialogAgent(dialog);  // shown as long as the state lasts

  AddTransition(initial, replaceState, nullptr, Action(&QORMcoReplaceCmd::StartAction));
  AddTransition(replaceState, replaceState, IsOutputSetCondition(deleteAgent),
                Action(&QORMcoReplaceCmd::CheckDeleteAction));
  AddTransition(replaceState, replaceState,
                AndCondition(IsOutputSetCondition(okAgent), NotCondition(Condition(&QORMcoReplaceCmd::HasChoice))),
                Action(&QORMcoReplaceCmd::AskForChoice));
  AddTransition(replaceState, nullptr, IsOutputSetCondition(okAgent), Action(&QORMcoReplaceCmd::ValidateAction));
  AddTransition(replaceState, GetCancelState(), IsOutputSetCondition(cancelAgent),
                Action(&QORMcoReplaceCmd::DoNothing));
}

bool QORMcoReplaceCmd::StartAction(void*) {
  constexpr int first = 0;
  SetCurrentRow(first);
  GetReplaceFrame()->SetSelect(&first, 1);
  return true;
}

bool QORMcoReplaceCmd::CheckDeleteAction(void*) {
  deleteAgent->InitializeAcquisition();
  if (auto* checked = dynamic_cast<QORMcoDeleteNotification*>(GetLastNotification()))
    deleteReplaced = !checked->Keeps();
  return true;
}

bool QORMcoReplaceCmd::HasChoice(void*) {
  for (int row = 0; row < elements.Size(); ++row)
    if (IsReplaced(row)) return true;
  return false;
}

bool QORMcoReplaceCmd::AskForChoice(void*) {
  okAgent->InitializeAcquisition();
  qor::TellUser(TextOfPartVerbs("Replace.NothingChosen"));
  return true;
}

bool QORMcoReplaceCmd::ValidateAction(void*) {
  okAgent->InitializeAcquisition();
  ApplyAndUpdate();
  return true;
}

// ---- what OK does

// Elements whose row was left as it is are still used: they stay. False when something could not be deleted.
bool QORMcoReplaceCmd::DeleteReplaced() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return false;
  for (QORSO* set : {static_cast<QORSO*>(editor->GetCSO()), static_cast<QORSO*>(editor->GetHSO()),
                     static_cast<QORSO*>(editor->GetPSO())})
    set->Empty();
  for (int row = 0; row < elements.Size(); ++row)
    if (IsReplaced(row)) editor->GetCSO()->AddElement(elementPaths[row + 1], 0);
  editor->GetCSO()->DispatchChange();
  return QORMcoCCPServices::DeleteElemInCSO(QORMcoCCPServices::WithParents) == 0;
}

void QORMcoReplaceCmd::ApplyAndUpdate() {
  if (!ApplyReplace() || !replaced) return;
  if (deleteReplaced) {
    if (DeleteReplaced())
      UpdateWhatIsWorkedIn();
    else
      undoAtEnd = 1;
    return;
  }
  static QORString autoUpdate = "AutoUpdate";  // the header keeps the pointer
  if (QORCommandHeader* header = QORCommandHeader::GetHeaderFromList("UpdateHeader")) {
    header->SetArgument(&autoUpdate);
    header->StartCommand();
  }
}
