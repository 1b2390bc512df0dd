#pragma once
// Rings: lines and arcs that were drawn one after the other until they came back to their first corner.
#include <set>
#include <vector>

#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
// Rings that were drawn against each other share corners, and are one figure by that. Those to which these elements
// belong get corners of their own there. Neighbours stay together when the lines are given that keep their direction:
// those have a whole side in common, or a part of one where both lines keep theirs, else one would bend the other.
// Answers the places of the new ones.
std::vector<int> PartRings(Picture& picture, const std::vector<int>& elements, const std::set<int>* steady);
}  // namespace neighbours
