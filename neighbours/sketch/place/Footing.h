#pragma once
// What stands on a shape goes along with that: seen from the shape, it lies where it lay when the shape had that size
// before. Each sketch on a shape remembers for this how the shape lay, seen from there.
#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"
#include "geometry/QORCrvParam.h"

namespace neighbours {
class Footing {
 public:
  // The frame carries the plane of the sketch that stands there to where the shape is measured.
  Footing(const QORISpecObject_var& sketch, const QORMathTransformation& frame) : sketch(sketch), frame(frame) {}

  struct Change {
    QORCrvLimits before, now;  // from where to where the shape reaches, with the last value and the new one
    double way;                // as far as all of it went
  };

  // How far the sketch goes along with the shape in that direction, which has this number. It comes to where it lay
  // when the shape had the same size: as the sketch was drawn or put there, or before the last value. Else it goes as
  // far as the whole shape. All begins anew when one of both was moved in another way since.
  double Follow(int number, const QORMathVector& direction, const Change& shape) const;

  static void Forget(const QORISpecObject_var& axis);  // which comes to lie on something else

 private:
  QORCrvLimits FindReach(const QORMathVector& direction) const;  // of what is drawn there

  const QORISpecObject_var sketch;
  const QORMathTransformation frame;
};

double WayOfBoth(const QORCrvLimits& before, const QORCrvLimits& now);  // as far as both ends went
}  // namespace neighbours
