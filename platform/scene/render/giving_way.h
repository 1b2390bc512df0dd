#pragma once

namespace qor {
// Type of a QORGraphicAttributeSet: lines and points in the same place are picked before it, and seen before it when
// they are drawn later. Files know the types 0 to 3.
constexpr int GivingWay = 4;

// The same for the border of a plane: where one looks along the plane, its border is a line that hides what lies there,
// and whatever else is drawn there is picked before it, at any depth.
constexpr int GivingWayOnEdge = 5;
}  // namespace qor
