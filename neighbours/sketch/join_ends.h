#pragma once
#include <vector>

#include "features/QORISpecObject.h"

namespace neighbours {
// People type places with a few decimals. Ends of new elements that lie so close to each other are meant to be one
// point, and become that: lines follow arcs, and later elements those before them.
void JoinEnds(const std::vector<QORISpecObject_var>& elements);
}  // namespace neighbours
