#pragma once
// Closed figures of a drawing: lines and arcs that were drawn one after the other until they came back to their first
// corner.
#include <vector>

#include "neighbours/sketch/settle.h"

namespace neighbours {
// Figures that were drawn against each other share corners. Gives those to which these elements belong corners of their
// own there, and answers the places of the new ones.
std::vector<int> PartFigures(Picture& picture, const std::vector<int>& elements);
}  // namespace neighbours
