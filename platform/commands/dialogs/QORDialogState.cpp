#include "commands/dialogs/QORDialogState.h"

#include <algorithm>

#include "commands/agents/QORAgentSet.h"
#include "commands/agents/QORPanelAcquisition.h"
#include "commands/dialogs/QORDialogTransition.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/history/turn.h"
#include "system/catalogs.h"

QOR_REGISTER(QORDialogState, Implementation, "DialogEngine")
QOR_REGISTER(QORCustomizableState, Implementation, "DialogEngine")
QOR_REGISTER(QORDialogTransition, Implementation, "DialogEngine")
QOR_REGISTER(QORCustomizableTransition, Implementation, "DialogEngine")

void QORDialogState::AddDialogAgent(QORCommand* given) {
  if (auto* agent = dynamic_cast<QORDialogAgent*>(given)) {
    agents.push_back(agent);
    qor::Turn::Get().Take(agent);  // a command runs as the state says, no longer by itself
    Adopt(agent);
  } else if (given) {
    panels.push_back(given);
  }
}

void QORDialogState::Adopt(QORDialogAgent* agent) const {
  if (!command) return;  // once the state is given to one
  agent->SetFather(command);
  if (auto* set = dynamic_cast<QORAgentSet*>(agent))
    for (auto* member : set->GetAgents()) Adopt(member);
}

std::vector<QORDialogAgent*> QORDialogState::GetAgents() const {
  std::vector<QORDialogAgent*> alive;
  for (const auto& agent : agents)
    if (agent) alive.push_back(agent);
  return alive;
}

std::vector<QORCommand*> QORDialogState::GetPanels() const {
  std::vector<QORCommand*> all;
  auto add = [&](QORCommand* panel) {
    if (panel && std::find(all.begin(), all.end(), panel) == all.end()) all.push_back(panel);
  };
  for (const auto& panel : panels) add(panel);
  for (auto* agent : GetAgents())
    if (auto* acquisition = dynamic_cast<QORPanelAcquisition*>(agent)) add(acquisition->GetPanel());
  return all;
}

QORUnicodeString QORDialogState::GetPrompt(QORStateCommand* of) const {
  std::string key = of->GetResourceClass(0) + ("." + name.Characters()) + ".Message";
  return QORMsgCatalog::BuildMessage(of->GetResourceFilename(0), key.c_str(), nullptr, 0, name);
}
