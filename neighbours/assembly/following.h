#pragma once
// Components that an update of their assembly moves, as what they are drawn on lies elsewhere.
#include <vector>

#include "products/drawn_on.h"

namespace neighbours {
// What goes back to where it was drawn on others. So does what stands on others that moved in this copy of their
// assembly, when nothing else holds it. What others only shape stays. Parts that were drawn here as well stay: each of
// the two assemblies would move them on for the other.
std::vector<products::DrawnOn> ListToFollow(products::Feature& reference);
}  // namespace neighbours
