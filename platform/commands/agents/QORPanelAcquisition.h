#pragma once
// The agent of a whole panel: remembers which of its notifications came last.
#include "commands/agents/QORDialogAgent.h"

class QORPanelAcquisition : public QORDialogAgent {
  QOR_CLASS(QORPanelAcquisition, QORDialogAgent)
  explicit QORPanelAcquisition(const QORString& name = "", QORCommand* panel = nullptr);

  QORCommand* GetPanel() const { return panel; }

  // Listens to the panel itself.
  void AcceptOnNotify(const qor::Kind& kind) { QORDialogAgent::AcceptOnNotify(panel, kind); }

  using QORDialogAgent::AcceptOnNotify;

 private:
  qor::Weak<QORCommand> panel;
};
