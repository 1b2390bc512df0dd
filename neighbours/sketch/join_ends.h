#pragma once
#include <vector>

#include "neighbours/sketch/Drawn.h"

namespace neighbours {
// People type places with a few decimals: this close to each other, in millimetres, they mean one.
inline constexpr double MeantAsOne = 1e-3;

// Ends that lie closer to each other than the limit become one point: lines follow arcs, and later elements those
// before them.
void JoinEnds(std::vector<Drawn>& elements, double limit);
}  // namespace neighbours
