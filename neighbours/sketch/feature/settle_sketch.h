#pragma once
#include "neighbours/sketch/feature/projection.h"

namespace neighbours {
// Moves the elements until the constraints hold, as little as it takes; ends that lie on each other stay together.
// Without driving constraints everything stays. Raises an error when the constraints contradict each other. Answers the
// drawings on the way from the former one to that of now: one that comes back passes all that it was in between.
std::vector<std::vector<Drawn>> SettleSketch(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources);
}  // namespace neighbours
