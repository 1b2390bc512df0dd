#pragma once
// Edits a feature as if the user had double-clicked it.
#include "commands/dialogs/QORCommand.h"
#include "features/QORISpecObject.h"

class QORPrtCmdEditComponent : public QORCommand {
 public:
  explicit QORPrtCmdEditComponent(const QORISpecObject_var& feature);
  ~QORPrtCmdEditComponent() override;
  int Activate(QORCommand* from, QORNotification* notification) override;

 private:
  QORISpecObject_var feature;
};
