#pragma once
// Finds which of many boxes meet a given one, by a grid that is built once.
#include <memory>
#include <vector>

#include "NumKit/QORMathBox.h"

class QORMathBoxQuery {
 public:
  // The boxes, none of them empty, belong to the caller and stay as they are while they are queried.
  QORMathBoxQuery(QORMathBox* boxes, int count);

  int NbBoxIntersected(const QORMathBox& box) { return InternalQuery(box, 0, nullptr); }

  // How many boxes meet the given one; the indices, from 0, of at most `max` of them are written.
  int BoxesIntersected(const QORMathBox& box, int max, int* indices) { return InternalQuery(box, max, indices); }

 protected:
  int GetRange() const { return range; }

  void SetRange(int cellsAlongAxis);

  void Purge() { cells = std::make_shared<Cells>(range); }

  void Localize(const QORMathPoint&, int& i, int& j, int& k) const;
  int InternalQuery(const QORMathBox&, int max, int* indices);

 private:
  // Indices of the boxes that touch a cell, by plane, row and place in the row. What no box touches stays empty.
  using Cells = std::vector<std::vector<std::vector<std::vector<int>>>>;

  QORMathBox* boxes;
  QORMathPoint low, high;
  std::shared_ptr<Cells> cells;  // copies of a query share them
  int count, range = 0;
  std::vector<char> marks;  // per box, all 0 between queries
};
