#pragma once
// What stands on a shape goes along with that: seen from the shape, it lies where it lay when the shape had that size
// before. Each sketch on a shape remembers for this how the shape lay, seen from there.
#include <optional>
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"
#include "neighbours/sketch/settling/Drawn.h"

namespace neighbours {
class Footing {
 public:
  // The frame carries the plane of the sketch that stands there to where the shape is measured.
  Footing(const QORISpecObject_var& sketch, const QORMathTransformation& frame) : sketch(sketch), frame(frame) {}

  // What the shape was drawn from, and along which axis it is measured.
  struct Shape {
    std::vector<Drawn> drawing;
    QORMathVector2D axis;
  };

  // How far the sketch goes along with the shape in that direction, which has this number. It comes to where it lay
  // when the shape had the same size: as the sketch was drawn or put there, or before the last value. Else it goes that
  // way, or as far as both sides. These are the ones beside the sketch: a hole in a web does not ask for the flanges.
  // All begins anew when one of both was moved in another way since.
  double Follow(int number, const QORMathVector& direction, const Shape& before, const Shape& now,
                const std::optional<double>& way = {}) const;

  static void Forget(const QORISpecObject_var& axis);  // which comes to lie on something else

 private:
  QORCrvLimits FindExtent(const QORMathVector& direction) const;  // of what is drawn there

  const QORISpecObject_var sketch;
  const QORMathTransformation frame;
};
}  // namespace neighbours
