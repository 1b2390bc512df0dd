#pragma once
// Geometry that is nothing but its place: light objects outside of any container.
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"

namespace qor {
QORPoint_var PlacedPoint(const QORMathPoint& point);
QORLine_var PlacedLine(const QORMathPoint& origin, const QORMathDirection& direction);  // without ends
QORPlane_var PlacedPlane(const QORMathPlane& plane);
}  // namespace qor
