#pragma once
// Finds the shape of a drawing in which its constraints hold. It knows numbers only, no features.
#include <vector>

#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
struct Clash {
  std::vector<int> conditions;  // without any of them the others would hold; none: all is well
  int vanished = -1;            // an element that would have to shrink to nothing
};

// Moves the numbers as little as it takes until all conditions hold. What turns keeps its length, what lies on one side
// stays there where it can, and the way back leads to where it began. Nothing moves when the conditions clash.
Clash Solve(Picture& picture);

// The same for drawings whose lines along an axis stay so: these neither shrink to nothing nor point the other way as
// long as others can give way, and a value that was changed for once leads back. Without a long search: some drawings
// are not found then, and a clash may name more conditions than it takes.
Clash SolveStraight(Picture& picture);
}  // namespace neighbours
