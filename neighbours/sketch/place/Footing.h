#pragma once
// What stands on a shape goes along when that is moved, and stays when it gets another size. People do either by one
// value after the other. So each sketch on a shape remembers how both lay before the last ones.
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

  // How far the sketch goes along with the shape in that direction, which has this number. Where the shape lies as it
  // did before one of the last values, or as the sketch was drawn, that lies as it did then. Where both sides have gone
  // as far since one of the last values, the latest such one counts: the same way, and the sketch has gone with them;
  // the other way, and it lies where it lay. Else it goes that way, or as far as both sides. These are the ones beside
  // the sketch: a hole in a web does not ask for the flanges. All begins anew when one of both was moved in another way
  // since.
  double Follow(int number, const QORMathVector& direction, const Shape& before, const Shape& now,
                const std::optional<double>& way = {}) const;

  static void Forget(const QORISpecObject_var& axis);  // which comes to lie on something else

 private:
  QORCrvLimits FindExtent(const QORMathVector& direction) const;  // of what is drawn there

  const QORISpecObject_var sketch;
  const QORMathTransformation frame;
};
}  // namespace neighbours
