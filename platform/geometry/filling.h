#pragma once
// Flat outlines, filled with triangles that have their corners in those of the outlines: what polygons and flat faces
// are drawn of.
#include <array>
#include <vector>

#include "NumKit/QORMathPointf.h"
#include "NumKit/plane/QORMathPoint2D.h"

namespace qor {
struct Filling {
  std::vector<std::array<int, 3>> triangles;  // counterclockwise; corners count from 0 through all outlines
  bool isExact = true;  // false: outlines cross or touch in such a way that some is covered twice or left out
};

// The first outline runs counterclockwise around the others, which are holes and run clockwise. Time grows little
// faster than the number of corners.
Filling FillOutlines(const std::vector<std::vector<QORMathPoint2D>>& outlines);

struct FilledArea {
  std::vector<QORMathPoint2D> points;
  std::vector<std::array<int, 3>> triangles;  // counterclockwise
};

// The same for outlines that cross each other a little. It needs corners where they do, and makes more triangles.
FilledArea FillCrossing(const std::vector<std::vector<QORMathPoint2D>>& outlines);

struct FilledPolygon {
  std::vector<std::array<int, 3>> triangles;  // none when it has no area
  QORMathVector area;  // twice as long as it is large, on the side from which the corners run counterclockwise
};

// An outline in space. It may be a little bent.
FilledPolygon FillPolygon(const std::vector<QORMathPointf>& corners);
}  // namespace qor
