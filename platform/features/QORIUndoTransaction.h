#pragma once
// Takes part in undo: for containers whose content the journal does not record.
#include "system/component.h"

class QORIUndoTransaction : public QORBaseUnknown {
  QOR_INTERFACE(QORIUndoTransaction, QORBaseUnknown, "b0f05fba-6967-539e-8028-80996f6d6ae4", "QORObjectModelerBase")
  virtual int NewTransaction() = 0;               // its number, above 0
  virtual void AbortTransaction(int number) = 0;  // also undoes it later
  virtual void CommitTransaction(int number) = 0;
  virtual void RedoTransaction(int number) = 0;
  virtual int IsEmptyTransaction(int number) = 0;
  virtual void ForgetTransaction(int number) = 0;  // nobody is going to ask for it again
};
QOR_HANDLE(QORIUndoTransaction)
