#pragma once
// Where the first sketch of a shape feature lies; without one at the origin, with the normal (1, 0, 0).
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "system/component.h"

struct SketchPlace {
  explicit SketchPlace(QORBaseUnknown* shape);

  QORMathPoint origin{0, 0, 0};
  QORMathDirection normal{1, 0, 0};
};
