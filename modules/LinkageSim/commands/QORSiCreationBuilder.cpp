#include "LinkageSim/commands/QORSiCreationBuilder.h"

#include "LinkageSim/checks/SimuTrace.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "neighbours/kinematics/QORISiMechEdition.h"
#include "neighbours/kinematics/mechanisms.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

QOR_REGISTER(QORSiCreationBuilder, Implementation, "Mechanisms")

QORSiCreationBuilder::QORSiCreationBuilder(const QORString& header, const char* catalog, const char* created)
    : QORStateCommand(QORCommandMode(InitKinCommand())), header(header), catalog(catalog), createdMessage(created) {}

QORUnicodeString QORSiCreationBuilder::Text(const char* message, const char* defaultText) const {
  return QORMsgCatalog::BuildMessage(catalog, message, nullptr, 0, defaultText);
}

// ---- the graph

void QORSiCreationBuilder::BuildGraph() {
  SimuTrace trace(IsA(), "BuildGraph");
  if (WarningMechGen7()) return;
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor()) worked = editor->GetUIActiveObject();
  if (auto* known = QORCommandHeader::GetHeaderFromList(header)) known->SetRepeatability(1);
  panel = MakePanel();
  panel->SetFather(this);
  analyzer = new QORSiMechanismAnalyzer;
  analyzer->SetFather(this);
  subscription = AddCallback<QORSiCreationBuilder>(QORBaseUnknown_var(qor::Unknown(analyzer)),
                                                   QORSiMechanismAnalyzer::OK_WARNING_PANEL(),
                                                   &QORSiCreationBuilder::evt_OkOrCancelWngPanel);
  SelectAlone(nullptr);

  cancelled = new QORDialogAgent("AgentCancel", 0, QORCommandBeside);
  cancelled->AcceptOnNotify(panel, panel->GetCancelNotification());
  closed = new QORDialogAgent("AgentClose", 0, QORCommandBeside);
  closed->AcceptOnNotify(panel, panel->GetWindowCloseNotification());
  QORCommand* combo;
  QORNotification* choice;
  GetMechanismFrame()->GetComboNotification(combo, choice);
  combo->SetFather(this);
  AddAnalyseNotificationCB(combo, choice, &QORSiCreationBuilder::MechSelectNotif);
  auto* chosen = new QORDialogAgent("AgentMechSelected", 0, QORCommandBeside);
  chosen->AcceptOnNotify(combo, choice);

  QORDialogState *start = AddWaitingState("PromptSelectMech", chosen),
                 *created = AddDialogState(Text(createdMessage, createdMessage)), *first = BuildSteps(created),
                 *told = AddDialogState(Text("PromptPanel", "PromptPanel"));
  AddTransition(
      start, first, IsOutputSetCondition(chosen),
      Action(nullptr, &QORSiCreationBuilder::UpdateMechanismList, &QORSiCreationBuilder::ChooseMechanismAgain));
  first->AddDialogAgent(chosen);  // another one can still be chosen
  AddTransition(
      first, first, IsOutputSetCondition(chosen),
      Action(nullptr, &QORSiCreationBuilder::TakeShownMechanism, &QORSiCreationBuilder::ChooseMechanismAgain));
  AddTransition(created, told, Condition(&QORSiCreationBuilder::PanelToDisplay),
                Action(&QORSiCreationBuilder::DisplayWarningPanel));
  AddTransition(created, nullptr, NotCondition(Condition(&QORSiCreationBuilder::PanelToDisplay)));

  // The mechanism that the panel shows at first counts as chosen before the command starts: nobody can undo that.
  if (!GetMechanismFrame()->GetMechanism()) return;
  MechSelectNotif(nullptr, nullptr, nullptr);
  chosen->DecodeNotification(nullptr, nullptr);
}

unsigned char QORSiCreationBuilder::TakeShownMechanism(void*) {
  UpdateMechanismList(nullptr);
  MechSelectNotif(nullptr, nullptr, nullptr);
  return 1;
}

// The first one is where the command starts.
QORDialogState* QORSiCreationBuilder::AddWaitingState(const char* message, QORDialogAgent* agent) {
  QORDialogState* state = GetInitialState(Text(message, message));
  if (!state->GetAgents().empty()) state = AddDialogState(Text(message, message));
  for (QORDialogAgent* one : {agent, cancelled, closed}) state->AddDialogAgent(one);
  for (QORDialogAgent* end : {cancelled, closed})
    AddTransition(state, nullptr, IsOutputSetCondition(end), Action(&QORSiCreationBuilder::cb_Cancel));
  return state;
}

void QORSiCreationBuilder::MechSelectNotif(QORCommand*, QORNotification*, void*) {
  SimuTrace trace(IsA(), "MechSelectNotif");
  GetMechanismFrame()->evt_ComboMecaSelected(nullptr, nullptr, nullptr);
}

unsigned char QORSiCreationBuilder::UpdateMechanismList(void*) {
  SimuTrace trace(IsA(), "UpdateMechanismList");
  GetMechanismFrame()->UpdateMechanismList();
  return 1;
}

// The panel shows the mechanism that will be changed, not the last one.
unsigned char QORSiCreationBuilder::ChooseMechanismAgain(void*) {
  UpdateMechanismList(nullptr);
  GetMechanismFrame()->SelectCurrentLine();
  return 1;
}

// ---- life

int QORSiCreationBuilder::Activate(QORCommand*, QORNotification*) {
  SimuTrace trace(IsA(), "Activate");
  if (panel) panel->SetVisibility(QORDialog::Shown);
  return 0;
}

int QORSiCreationBuilder::Desactivate(QORCommand*, QORNotification*) {
  SimuTrace trace(IsA(), "Desactivate");
  if (panel) panel->SetVisibility(QORDialog::Hidden);
  return 0;
}

void QORSiCreationBuilder::ReleasePanel() {
  if (!panel) return;
  panel->SetFather(nullptr);
  panel->RequestDelayedDestruction();
  panel = nullptr;
}

// Mechanisms that came and went are nothing to undo. Who was led to the whole assembly to pick goes back, unless he has
// gone on from there.
void QORSiCreationBuilder::GiveUp() {
  GetMechanismFrame()->RemoveCreatedMechanisms();
  ExecuteUndoAtEnd();
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (editor && editor->GetUIActiveObject().Size() == 1) editor->SetActivePath(worked);
}

int QORSiCreationBuilder::Cancel(QORCommand*, QORNotification* how) {
  SimuTrace trace(IsA(), "Cancel");
  auto* end = dynamic_cast<QORStateCancelNotification*>(how);
  if (panel && end && end->GetCancelType() == QORCommandCancelled) GiveUp();
  ReleasePanel();
  if (analyzer) {
    RemoveCallback(QORBaseUnknown_var(qor::Unknown(analyzer)), subscription);
    analyzer->RequestDelayedDestruction();
    analyzer = nullptr;
  }
  QORSiMuExitCommand();
  return 0;
}

unsigned char QORSiCreationBuilder::cb_Cancel(void*) {
  SimuTrace trace(IsA(), "cb_Cancel");
  GiveUp();
  if (auto* known = QORCommandHeader::GetHeaderFromList(header)) known->StopCommand();
  SelectAlone(nullptr);
  return 1;
}

// ---- what people are told

unsigned char QORSiCreationBuilder::DisplayWarningPanel(void*) {
  SimuTrace trace(IsA(), "DisplayWarningPanel");
  ReleasePanel();
  analyzer->DisplayPanel();
  return 1;
}

void QORSiCreationBuilder::evt_OkOrCancelWngPanel(const char*, void*, QORNotification*, void*, long) {
  SimuTrace trace(IsA(), "evt_OkOrCancelWngPanel");
  RequestDelayedDestruction();
}

// Mechanisms of an older generation can be looked at, not changed.
unsigned char QORSiCreationBuilder::WarningMechGen7() {
  SimuTrace trace(IsA(), "WarningMechGen7");
  QORISiMechanism_var mechanism = GetSelectedMechanism();
  if (!mechanism || QORISiMechEdition_var(mechanism)) return 0;
  refusal = new QORDlgNotify(qor::MainWindow(), "Information", 0x4140200);
  AddAnalyseNotificationCB(refusal, refusal->GetOKNotification(), &QORSiCreationBuilder::DestroyWarningMechGen7Panel);
  refusal->SetTitle(Text("WarningMechGen7Title", "Information"));
  refusal->SetText(Text("WarningMechGen7Text", "The current selected mechanism cannot be modified"));
  refusal->SetFather(this);
  refusal->SetVisibility(QORDialog::Shown);
  return 1;
}

void QORSiCreationBuilder::DestroyWarningMechGen7Panel(QORCommand*, QORNotification*, void*) {
  SimuTrace trace(IsA(), "DestroyWarningMechGen7Panel");
  RemoveAnalyseNotificationCB(refusal);
  refusal->SetFather(nullptr);
  refusal->RequestDelayedDestruction();
  refusal = nullptr;
  RequestDelayedDestruction();
}
