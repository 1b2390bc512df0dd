#pragma once
// Transactions for commands that run without a graph. Each number stands for an interval of the history: it ends where
// the next one begins, even turns later.
#include "system/component.h"

class QORFrmEditor;

class QORDiaNoEngine {
 public:
  int NewTransaction(int);  // number of the new transaction, above 0
  int CommitTransaction(int first, int last);
  int IsEmptyTransaction(int number) const;
  int GetCurrentTransaction() const;  // 0 when none is open

  // While it is not available, the user can neither undo nor redo.
  void SetAvailable(int given) { available = given; }
  int IsAvailable() const { return available; }

 private:
  int available = 1;
};
