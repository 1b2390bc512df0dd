#pragma once
// The plane in which a sketch is drawn; its directions are those of the sketch.
#include "NumKit/QORMathPlane.h"
#include "knowledge/outside/QORISketch.h"

namespace qor {
inline QORMathPlane PlaneOf(const QORISketch_var& sketch) {
  QORMathPoint origin;
  QORMathDirection h, v;
  sketch->GetPosition(origin, h, v);
  return {origin, h, v};
}
}  // namespace qor
