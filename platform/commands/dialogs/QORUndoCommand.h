#pragma once
// Enters transactions into the history, so that the user can take them back.
#include "commands/dialogs/QORCommand.h"

class QORUndoRequest {
 public:
  void AddTransaction(int number);  // of the no-engine; falls into the step of this user action
};

class QORUndoCommand : public QORCommand, public QORUndoRequest {
  QOR_CLASS(QORUndoCommand, QORCommand)
  explicit QORUndoCommand(QORCommand* command);  // ends by itself
};
