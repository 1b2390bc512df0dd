#include "PartDesk/states/QORMMUIPanelStateCmd.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "panels/QORDlgDialog.h"

QORMMUIPanelStateCmd::QORMMUIPanelStateCmd(const QORString& name, unsigned long long behavior, QORCommandMode mode,
                                           int updateCheck)
    : QORMMUIStateCommand(name, behavior, mode), updateCheck(updateCheck), updateState(AddDialogState("UpdateState")) {
  AddTransition(updateState, nullptr, Condition(&QORMMUIPanelStateCmd::UpdateOK),
                Action(&QORMMUIPanelStateCmd::UpdateOKAction));
}

QORDialogState* QORMMUIPanelStateCmd::GetInitialPanelState(const QORString& name) {
  auto* state = new QORCustomizableState(name, name);
  SetInitialState(state);
  FillState(state);
  state->SetEnterAction(Action(&QORMMUIPanelStateCmd::EnterFirstStateAction));
  return state;
}

QORDialogState* QORMMUIPanelStateCmd::AddPanelState(const QORString& name) {
  return FillState(AddDialogState(new QORCustomizableState(name, name)));
}

QORDialogState* QORMMUIPanelStateCmd::FillState(QORDialogState* state) {
  constexpr unsigned long long Presses = 0x20;  // each press counts, also a second one
  QORDlgDialog* panel = GetPanel();
  auto listen = [&](const char* name, std::initializer_list<QORNotification*> buttons, unsigned long long behavior) {
    auto* agent = new QORDialogAgent(name);
    for (QORNotification* button : buttons) agent->AcceptOnNotify(panel, button);
    agent->SetBehavior(behavior);
    return agent;
  };
  auto* ok = listen("Ok", {panel->GetOKNotification()}, Presses);
  auto* cancel = listen("Cancel", {panel->GetCancelNotification(), panel->GetWindowCloseNotification()}, 0);
  auto* apply = listen("Apply", {panel->GetApplyNotification()}, Presses);
  state->AddDialogAgent(panel);
  for (QORDialogAgent* agent : {ok, cancel, apply}) state->AddDialogAgent(agent);

  AddTransition(state, updateState, IsLastModifiedAgentCondition(ok), Action(&QORMMUIPanelStateCmd::OkAction));
  AddTransition(state, GetCancelState(), IsOutputSetCondition(cancel), Action(&QORMMUIPanelStateCmd::CancelAction));
  AddTransition(state, state, IsLastModifiedAgentCondition(apply), Action(&QORMMUIPanelStateCmd::ApplyAction));
  AddTransition(updateState, state, NotCondition(Condition(&QORMMUIPanelStateCmd::UpdateOK, state)),
                Action(&QORMMUIPanelStateCmd::UpdateKOAction));
  return state;
}

unsigned char QORMMUIPanelStateCmd::OkAction(void*) {
  okState = GetCurrentState();
  return 1;
}

unsigned char QORMMUIPanelStateCmd::UpdateOKAction(void*) {
  okState = nullptr;
  return 1;
}

unsigned char QORMMUIPanelStateCmd::UpdateKOAction(void*) {
  okState = nullptr;
  return 1;
}

unsigned char QORMMUIPanelStateCmd::UpdateOK(void* panelState) {
  if (!GetMode() || (panelState && panelState != okState)) return 1;
  QORIUpdateError_var errors = GiveMyFeature();
  return !errors || !errors->GetUpdateError();
}

int QORMMUIPanelStateCmd::Cancel(QORCommand* from, QORNotification* notification) {
  uiTrace("QORMMUIStateCommand::Cancel");
  auto* cancelled = dynamic_cast<QORStateCancelNotification*>(notification);
  if (cancelled && cancelled->GetCancelType() == QORCommandCancelled) CancelAction(nullptr);
  return Desactivate(from, notification);
}
