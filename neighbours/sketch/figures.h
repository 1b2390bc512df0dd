#pragma once
// Closed figures of a drawing: lines and arcs that were drawn one after the other until they came back to their first
// corner.
#include <vector>

#include "neighbours/sketch/settle.h"

namespace neighbours {
// Figures that were drawn against each other share corners. Those to which these elements belong get corners of their
// own there. Answers the places of the new ones.
std::vector<int> PartFigures(Picture& picture, const std::vector<int>& elements);
}  // namespace neighbours
