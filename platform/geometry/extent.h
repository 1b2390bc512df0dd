#pragma once
#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathTransformation.h"
#include "geometry/QORGeometry.h"

namespace qor {
// The smallest box around a body or cell along the axes that the transformation gives. It may turn and shift, not bend.
QORMathBox ExtentOf(const QORGeometry_var& bodyOrCell, const QORMathTransformation& axes);
}  // namespace qor
