#pragma once
// What a widget sends when the user acts on it, for an agent that waits for that.
#include "commands/agents/QORDialogAgent.h"

class QORURLInteractor {
 public:
  QORURLInteractor() = default;

  QORURLInteractor(QORCommand* source, QORNotification* notification) : source(source), notification(notification) {}

  void PlugAgent(QORDialogAgent* agent) const {
    if (source) agent->AcceptOnNotify(source, notification);
  }

 private:
  QORCommand* source = nullptr;
  QORNotification* notification = nullptr;
};
