#pragma once
#include <vector>

#include "neighbours/sketch/settling/Drawn.h"

namespace neighbours {
// Places that are typed to a thousandth of a millimetre and meant to be one are as far apart at most.
inline constexpr double MeantAsOne = 1.5e-3;

// Ends that lie closer to each other than the limit become one point: lines follow arcs, and later elements those
// before them.
void JoinEnds(std::vector<Drawn>& elements, double limit);
}  // namespace neighbours
