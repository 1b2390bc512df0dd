#pragma once
#include <optional>

#include "NumKit/QORMathTransformation.h"
#include "neighbours/sketch/place/motion_of_drawing.h"

namespace neighbours {
// The sketch has just been put somewhere, but its dimensions to other shapes hold. It goes back as far as they want, as
// a whole: its drawing keeps its form, and what stands on its shape stays in its place there. It lies on the same side
// of those shapes as in its former frame, or where it has none, as where it was put.
void FollowDimensions(const QORISpecObject_var& sketch, const std::optional<QORMathTransformation>& former = {});

// The sketch was solved, by way of these drawings. What stands on its shape goes along as far as the whole profile has
// moved or turned from each to the next. Where dimensions to its axis or to geometry from outside tell the place of the
// drawing, earlier values tell whether that was moved or got another size (Footing). The axis moves instead of the
// drawing, unless that is dimensioned to it, or a helper point or line went another way. What stands on one of several
// ends, such as those of two studs, goes with the figure of that end.
void TakeAxisAlong(const QORISpecObject_var& sketch, const Drawings& drawings);
}  // namespace neighbours
