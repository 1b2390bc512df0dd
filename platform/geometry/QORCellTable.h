#pragma once
#include <vector>

#include "system/component.h"
QOR_DECLARE(QORCell)

// Cells in the order of their body: read with Size and Next, or in a range-based loop.
class QORCellTable {
 public:
  QORCellTable() = default;

  explicit QORCellTable(std::vector<QORCell_var> cells) : cells(std::move(cells)) {}

  int Size() const { return int(cells.size()); }

  QORCell_var Next() { return position < cells.size() ? cells[position++] : QORCell_var(); }  // empty after the last

  auto begin() const { return cells.begin(); }

  auto end() const { return cells.end(); }

 private:
  std::vector<QORCell_var> cells;
  std::size_t position = 0;
};
