#pragma once
// Finds which of many boxes of the plane meet a given one: the query of space on flat boxes.
#include <vector>

#include "NumKit/QORMathBoxQuery.h"
#include "NumKit/plane/QORMathBox2D.h"

class QORMathBox2DQuery {
 public:
  QORMathBox2DQuery(const QORMathBox2D* boxes, int count);
  QORMathBox2DQuery(const QORMathBox2DQuery&) = delete;
  QORMathBox2DQuery& operator=(const QORMathBox2DQuery&) = delete;

  int NbBoxIntersected(const QORMathBox2D& box) { return BoxesIntersected(box, 0, nullptr, 0); }

  // How many boxes meet the given one; the indices, from 0, of at most `max` of them are written.
  int BoxesIntersected(const QORMathBox2D& box, int max, int* indices, double tolerance);

 private:
  // Empty boxes meet nothing and are left out.
  struct Boxes {
    Boxes(const QORMathBox2D* boxes, int count);

    std::vector<QORMathBox> flat;
    std::vector<int> indices;  // where they stand among those of the caller
  };

  Boxes boxes;
  QORMathBoxQuery query;
};
