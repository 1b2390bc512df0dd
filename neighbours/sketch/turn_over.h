#pragma once
#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"

namespace neighbours {
QORMathTransformation Sideways();  // a mirror: in the plane of a sketch right and left change places

// Before the axis of a sketch goes to that frame in space. When the sketch has dimensions to the solid and is going to
// look the other way it keeps its place there, seen through the material, with all that stands on its shape.
// False: nothing of that.
bool TurnOver(const QORISpecObject_var& axis, const QORMathTransformation& frame);
}  // namespace neighbours
