#pragma once
#include "geometry/rounding/Wedge.h"

namespace qor::kernel {
// Makes one of those that end at each other's cuts.
void JoinWedges(std::vector<Wedge>&);
}  // namespace qor::kernel
