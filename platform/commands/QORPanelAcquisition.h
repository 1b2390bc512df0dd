#pragma once
// The agent of a whole panel: remembers which of its notifications came last.
#include "commands/QORDialogAgent.h"

class QORPanelAcquisition : public QORDialogAgent {
  QOR_CLASS(QORPanelAcquisition, QORDialogAgent)
  explicit QORPanelAcquisition(const QORString& name = "", QORCommand* panel = nullptr);
  QORCommand* GetPanel() const { return panel; }
  // Listens to the panel itself.
  void AcceptOnNotify(QORNotification* notification) { QORDialogAgent::AcceptOnNotify(panel, notification); }
  using QORDialogAgent::AcceptOnNotify;

 private:
  qor::Weak<QORCommand> panel;
};
