#pragma once
// The drawing from which a sketch settles whenever a value changes: what people drew or edited last, as it first
// settled. So the same values give the same drawing, in whichever order they were typed.
#include <vector>

#include "neighbours/sketch/feature/QORSktConstraint.h"

namespace neighbours {
class Reference {
 public:
  // None is known as long as the sketch has not settled, nor when somebody changed the drawing since, drew something
  // new, took away an element or a constraint, or switched one off or on.
  Reference(const QORISpecObject_var& sketch, const std::vector<QORISpecObject_var>& drawn,
            const std::vector<Constraint>& constraints);

  bool IsKnown() const { return isKnown; }

  Drawn Look(const QORISpecObject_var& element) const;  // as it lies now where none is known

  // From where it measures. The axis lay there then, and may have gone along with the drawing since.
  QORMathVector2D FindOrigin(const QORISpecObject_var& sketch) const;

  // The sketch has settled with these. What came new among the constraints changes nothing in the reference.
  static void RememberParts(const QORISpecObject_var& sketch, const std::vector<QORISpecObject_var>& drawn,
                            const std::vector<Constraint>& constraints);

  // Of one element that has just been written. Nothing: it has none, and gets none.
  static Numbers Of(const QORISpecObject_var& element);
  static void Remember(const QORISpecObject_var& element, Numbers reference);

  // Nothing while the reference is new: then it is where the axis is, wherever that goes.
  static Numbers OriginOf(const QORISpecObject_var& sketch);
  static void RememberOrigin(const QORISpecObject_var& sketch, const Numbers& origin);

 private:
  const bool isKnown;
};
}  // namespace neighbours
