#include "NumKit/plane/QORMathBox2DQuery.h"

#include <algorithm>

static QORMathBox Flat(const QORMathBox2D& box) {
  double xmin, xmax, ymin, ymax;
  box.GetExtremities(xmin, xmax, ymin, ymax);
  return {xmin, xmax, ymin, ymax, 0, 0};
}

static std::vector<QORMathBox> Flat(const QORMathBox2D* boxes, int count) {
  std::vector<QORMathBox> flat(std::max(count, 0));
  std::transform(boxes, boxes + flat.size(), flat.begin(), [](const QORMathBox2D& box) { return Flat(box); });
  return flat;
}

QORMathBox2DQuery::QORMathBox2DQuery(const QORMathBox2D* boxes, int count)
    : flat(Flat(boxes, count)), query(flat.data(), int(flat.size())) {}

int QORMathBox2DQuery::BoxesIntersected(const QORMathBox2D& box, int max, int* indices, double tolerance) {
  if (box.IsEmpty()) return 0;
  QORMathBox wide = Flat(box);
  wide.Inflate(tolerance);
  return query.BoxesIntersected(wide, max, indices);
}
