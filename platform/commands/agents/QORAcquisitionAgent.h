#pragma once
// Base of the agents that take what the mouse does.
#include "commands/agents/QORDialogAgent.h"
#include "commands/dialogs/notifications.h"

class QORAcquisitionAgent : public QORDialogAgent {
  QOR_CLASS(QORAcquisitionAgent, QORDialogAgent)
  explicit QORAcquisitionAgent(const QORString& name = "", unsigned long long behavior = 0);

  int GetModifier() const { return value.modifier; }  // QORInteractiveNotification::Modifier

  int DecodeNotification(QORCommand* from, QORNotification*) override;
};
