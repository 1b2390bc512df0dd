#pragma once
#include <vector>

#include "features/QORISpecObject.h"

namespace neighbours {
// People type places with a few decimals: this close to each other, in millimetres, they mean one.
inline constexpr double MeantAsOne = 1e-3;

// Ends of new elements that are meant to be one point become that: lines follow arcs, and later elements those before
// them.
void JoinEnds(const std::vector<QORISpecObject_var>& elements);
}  // namespace neighbours
