#pragma once
// Closed figures of a drawing: lines and arcs that were drawn one after the other until they came back to their first
// corner.
#include <vector>

#include "neighbours/sketch/settle.h"

namespace neighbours {
// Figures that were drawn against each other share corners. Those to which these elements belong get corners of their
// own there; neighbours, which have a whole side in common, may stay together. Answers the places of the new ones.
std::vector<int> PartFigures(Picture& picture, const std::vector<int>& elements, bool keepsNeighbours);
}  // namespace neighbours
