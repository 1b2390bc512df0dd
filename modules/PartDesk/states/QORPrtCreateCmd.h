#pragma once
// The least that commands which make or edit a feature have in common: cancelled, they take back what they did.
#include "commands/dialogs/QORStateCommand.h"
#include "features/QORISpecObject.h"

class QORPrtCreateCmd : public QORStateCommand {
 public:
  QORPrtCreateCmd(const QORString& name, unsigned long long behavior, QORCommandMode mode);
  explicit QORPrtCreateCmd(QORCommandMode mode);  // defines a feature, from its construction to its end
  ~QORPrtCreateCmd() override;

  int Activate(QORCommand*, QORNotification*) override { return 0; }

  int Cancel(QORCommand*, QORNotification* ending) override;

  int IsUndoneByCancel() const override { return 1; }
};

// Runs another state command as the step that edits a feature.
class QORPrtEditCmd : public QORStateCommand {
 public:
  QORPrtEditCmd(QORISpecObject_var feature, QORStateCommand* edition);

  int Activate(QORCommand*, QORNotification*) override { return 0; }

  int Cancel(QORCommand*, QORNotification* ending) override;

  int IsUndoneByCancel() const override { return 1; }

  void BuildGraph() override;

 protected:
  unsigned char CondCancel(void*);  // the other command was cancelled

 private:
  QORISpecObject_var feature;
  qor::Weak<QORStateCommand> edition;
};
