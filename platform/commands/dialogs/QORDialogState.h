#pragma once
// A state of a state command: the agents that listen in it, and what is done on the way in and out.
#include <vector>

#include "commands/agents/QORDialogAgent.h"
#include "commands/dialogs/QORDialogCondition.h"

class QORDialogState : public qor::Object {
  QOR_CLASS(QORDialogState, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit QORDialogState(const QORString& name = "") : name(name) {}

  const QORString& GetName() const { return name; }

  QORUnicodeString GetPrompt(QORStateCommand*) const;  // the command's message under the name, else the name itself

  // An agent listens in the state; it is not owned, and the state's command becomes its father. A dialog is presented.
  void AddDialogAgent(QORCommand*);
  std::vector<QORDialogAgent*> GetAgents() const;
  std::vector<QORCommand*> GetPanels() const;  // also those of panel acquisitions

  void SetEnterAction(const QORDialogAction& action) { enter = action; }  // not on a transition to the same state

  void SetLeaveAction(const QORDialogAction& action) { leave = action; }

 private:
  friend class QORStateCommand;
  friend class qor::StateEngine;
  void Adopt(QORDialogAgent*) const;

  QORString name;
  QORStateCommand* command = nullptr;
  std::vector<qor::Weak<QORDialogAgent>> agents;
  std::vector<qor::Weak<QORCommand>> panels;
  QORDialogAction enter, leave;
};

// A state made by its user and then given to the command; its texts stand under a resource of its own.
class QORCustomizableState : public QORDialogState {
  QOR_CLASS(QORCustomizableState, QORDialogState)

  explicit QORCustomizableState(const QORString& name = "", const QORString& resource = "")
      : QORDialogState(name), resource(resource) {}

  const QORString& GetResource() const { return resource; }

 private:
  QORString resource;
};
