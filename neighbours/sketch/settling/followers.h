#pragma once
#include <vector>

#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
// Leaves out the conditions of all figures that can follow wherever the others go, as the holes of a plate do. So a few
// are left that have to do with a change, or could contradict it.
std::vector<int> WithoutFollowers(const Picture& picture, std::vector<int> conditions);
}  // namespace neighbours
