#pragma once
// Flat outlines, filled with triangles that have their corners in those of the outlines: what polygons and flat faces
// are drawn of.
#include <array>
#include <vector>

#include "NumKit/plane/QORMathPoint2D.h"

namespace qor {
struct Filling {
  std::vector<std::array<int, 3>> triangles;  // counterclockwise; corners count from 0 through all outlines
  bool isExact = true;  // false: outlines cross or touch in such a way that some is covered twice or left out
};

// The first outline runs counterclockwise around the others, which are holes and run clockwise. Time grows little
// faster than the number of corners.
Filling FillOutlines(const std::vector<std::vector<QORMathPoint2D>>& outlines);
}  // namespace qor
