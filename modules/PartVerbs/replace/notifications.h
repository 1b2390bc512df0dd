#pragma once
// What the frames of the dialogs for deletion and replacement tell the commands. Rows count from 0.
#include <vector>

#include "system/events.h"

// These rows of a list were selected.
class QORMcoSelectNotification : public QORNotification {
  QOR_CLASS(QORMcoSelectNotification, QORNotification)
  static constexpr int ShowAll = -1;  // in place of a count: nothing is selected, all highlights are shown

  explicit QORMcoSelectNotification(const int* rows = nullptr, int count = 0);

  const std::vector<int>& GetRows() const { return rows; }

  int GetCount() const { return count; }

 private:
  std::vector<int> rows;
  int count;
};

// Another element was chosen for the current row, out of those that its menu offers.
class QORMcoReplaceNotification : public QORNotification {
  QOR_CLASS(QORMcoReplaceNotification, QORNotification)

  explicit QORMcoReplaceNotification(int value = 0) : QORNotification(-1), value(value) {}

  int GetValue() const { return value; }  // from 1; 0: the row keeps its element

 private:
  int value;
};

// Children or whole branches are deleted, or kept after all.
class QORMcoDeleteNotification : public QORNotification {
  QOR_CLASS(QORMcoDeleteNotification, QORNotification)

  enum Branch { Parents = 0, Children = 1 };

  explicit QORMcoDeleteNotification(const std::vector<int>& rows = {}, int keeps = 0, int branch = Parents)
      : QORNotification(-1), rows(rows), keeps(keeps), branch(branch) {}

  const std::vector<int>& GetRows() const { return rows; }  // none when a whole branch is meant

  int Keeps() const { return keeps; }  // 1: what was marked as deleted stays

  int GetBranch() const { return branch; }

 private:
  std::vector<int> rows;
  int keeps, branch;
};
