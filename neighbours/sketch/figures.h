#pragma once
// Closed figures of a drawing: lines and arcs that were drawn one after the other until they came back to their first
// corner.
#include <vector>

#include "neighbours/sketch/settle.h"

namespace neighbours {
struct PartedCorner {
  int place;
  QORMathPoint2D aside;  // a trace towards the middle of its figure: from there it is known on which side that lies
};

// Figures that were drawn against each other share corners. Those to which these elements belong get corners of their
// own there.
std::vector<PartedCorner> PartFigures(Picture& picture, const std::vector<int>& elements);
}  // namespace neighbours
