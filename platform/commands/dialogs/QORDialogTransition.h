#pragma once
// A way from one state of a state command to another.
#include "commands/dialogs/QORDialogState.h"

class QORDialogTransition : public qor::Object {
  QOR_CLASS(QORDialogTransition, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  // No target: the command ends.
  QORDialogTransition(QORDialogState* from, QORDialogState* to, const QORDialogCondition& condition = nullptr,
                      const QORDialogAction& action = nullptr)
      : from(from), to(to), condition(condition), action(action) {}

  QORDialogState* GetTarget() const { return to; }

  void SetAction(const QORDialogAction& given) { action = given; }

 private:
  friend class qor::StateEngine;
  QORDialogState *from, *to;
  QORDialogCondition condition;
  QORDialogAction action;
};

// A transition made by its user, who may change it after giving it to the command.
class QORCustomizableTransition : public QORDialogTransition {
  QOR_CLASS(QORCustomizableTransition, QORDialogTransition)
  using QORDialogTransition::QORDialogTransition;
};
