#pragma once
// Several agents as one: valued when one of them is.
#include "commands/agents/QORDialogAgent.h"

class QORAgentSet : public QORDialogAgent {
  QOR_CLASS(QORAgentSet, QORDialogAgent)
  explicit QORAgentSet(const QORString& name = "", unsigned long long behavior = 0);
  void AddAgent(QORDialogAgent*);  // not owned
  std::vector<QORDialogAgent*> GetAgents() const;
  void InitializeAcquisition() override;
  int IsOutputSet() const override;

 private:
  std::vector<qor::Weak<QORDialogAgent>> members;
};
