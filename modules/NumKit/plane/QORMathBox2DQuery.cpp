#include "NumKit/plane/QORMathBox2DQuery.h"

#include <algorithm>

static QORMathBox Flat(const QORMathBox2D& box) {
  double xmin, xmax, ymin, ymax;
  box.GetExtremities(xmin, xmax, ymin, ymax);
  return {xmin, xmax, ymin, ymax, 0, 0};
}

QORMathBox2DQuery::Boxes::Boxes(const QORMathBox2D* boxes, int count) {
  for (int i = 0; i < count; ++i) {
    if (boxes[i].IsEmpty()) continue;
    flat.push_back(Flat(boxes[i]));
    indices.push_back(i);
  }
}

QORMathBox2DQuery::QORMathBox2DQuery(const QORMathBox2D* boxes, int count)
    : boxes(boxes, count), query(this->boxes.flat.data(), int(this->boxes.flat.size())) {}

int QORMathBox2DQuery::BoxesIntersected(const QORMathBox2D& box, int max, int* indices, double tolerance) {
  if (box.IsEmpty()) return 0;
  QORMathBox2D wide = box;
  wide.Inflate(tolerance);
  int found = query.BoxesIntersected(Flat(wide), max, indices);
  for (int i = 0; i < std::min(found, max); ++i) indices[i] = boxes.indices[indices[i]];
  return found;
}
