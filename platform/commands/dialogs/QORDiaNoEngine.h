#pragma once
// Transactions for commands that run without a graph. Each number stands for an interval of the history: it ends where
// the next one begins, even turns later.
#include <vector>

#include "system/component.h"

class QORHistory;

class QORDiaNoEngine {
 public:
  explicit QORDiaNoEngine(QORHistory& history) : history(history) {}

  QORDiaNoEngine(const QORDiaNoEngine&) = delete;

  int NewTransaction(int);  // number of the new transaction, above 0
  int CommitTransaction(int first, int last);
  int IsEmptyTransaction(int number) const;

  // While it is not available, the user can neither undo nor redo.
  void SetAvailable(int on);

  int IsAvailable() const { return available; }

 private:
  QORHistory& history;
  std::vector<int> starts;  // of the intervals
  int current = 0, available = 1;
};
