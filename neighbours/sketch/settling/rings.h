#pragma once
// Closed figures of a drawing: lines and arcs that were drawn one after the other until they came back to their first
// corner.
#include <set>
#include <vector>

#include "neighbours/sketch/settling/settle.h"

namespace neighbours {
// Figures that were drawn against each other share corners. Those to which these elements belong get corners of their
// own there. Neighbours stay together when the lines are given that keep their direction: those have a whole side in
// common, or a part of one where both lines keep theirs, else one would bend the other. Answers the places of the new
// ones.
std::vector<int> PartFigures(Picture& picture, const std::vector<int>& elements, const std::set<int>* steady);
}  // namespace neighbours
