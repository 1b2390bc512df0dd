#include "commands/agents/QORDialogAgent.h"

#include <algorithm>

#include "commands/agents/QORAgentSet.h"
#include "commands/agents/QORPanelAcquisition.h"
#include "commands/dialogs/engine.h"
#include "commands/headers/delivery.h"

QOR_REGISTER(QORDialogAgent, Implementation, "DialogEngine")
QOR_REGISTER(QORPanelAcquisition, Implementation, "DialogEngine")
QOR_REGISTER(QORAgentSet, Implementation, "DialogEngine")

QORDialogAgent::QORDialogAgent(const QORString& name, unsigned long long behavior, QORCommandMode mode)
    : QORCommand(nullptr, name, mode), behavior(behavior) {}

void QORDialogAgent::AcceptOnNotify(QORCommand* sender, const qor::Kind& kind) {
  accepted.push_back({!sender, sender, kind});
  if (sender) sender->Awaited(kind);
}

bool QORDialogAgent::Accepts(const qor::Passage& passage, bool named) const {
  auto fits = [&](const Accepted& one) {
    bool sender = one.any ? !named : one.sender && passage.Names(one.sender);
    return sender && one.kind.Fits(passage.notification);
  };
  return std::any_of(accepted.begin(), accepted.end(), fits) || (!named && IsInput(passage.notification));
}

int QORDialogAgent::DecodeNotification(QORCommand*, QORNotification*) {
  SetState(Valued);
  return 1;
}

void QORDialogAgent::SetState(int state) {
  value.state = state;
  fresh = true;
}

void QORDialogAgent::SetValuation() {
  value.state = Valued;
  auto* command = dynamic_cast<QORStateCommand*>(GetFather());
  if (!command || !command->GetEngine().IsRunning()) {
    fresh = true;
    return;
  }
  qor::StateEngine& engine = command->GetEngine();
  auto count = [&engine, agent = qor::Weak<QORDialogAgent>(this)] {
    if (agent) engine.Revalue(agent);
  };
  if (engine.IsBusy())
    qor::Delivery::Later(engine, count);
  else
    count();
}

void QORDialogAgent::InitializeAcquisition() {
  value = {};
  fresh = false;
}

void QORDialogAgent::SetKeep(const Keep& keep) {
  HideFromHSO();
  value = keep.value;
  fresh = keep.fresh;
  if ((behavior & ShowValue) && value.state == Valued) ShowInHSO();
}

QORPanelAcquisition::QORPanelAcquisition(const QORString& name, QORCommand* panel)
    : QORDialogAgent(name), panel(panel) {}

QORAgentSet::QORAgentSet(const QORString& name, unsigned long long behavior) : QORDialogAgent(name, behavior) {}

void QORAgentSet::AddAgent(QORDialogAgent* agent) {
  members.push_back(agent);
  if (GetFather()) agent->SetFather(GetFather());
}

std::vector<QORDialogAgent*> QORAgentSet::GetAgents() const {
  std::vector<QORDialogAgent*> alive;
  for (const auto& member : members)
    if (member) alive.push_back(member);
  return alive;
}

void QORAgentSet::InitializeAcquisition() {
  for (auto* member : GetAgents()) member->InitializeAcquisition();
  QORDialogAgent::InitializeAcquisition();
}

int QORAgentSet::IsOutputSet() const {
  auto all = GetAgents();
  auto isSet = [](QORDialogAgent* member) { return member->IsOutputSet() != 0; };
  return QORDialogAgent::IsOutputSet() || std::any_of(all.begin(), all.end(), isSet);
}
