#pragma once
#include "neighbours/sketch/feature/projection.h"

namespace neighbours {
// Moves the elements until the constraints hold, as little as it takes; ends that lie on each other stay together.
// Without driving constraints everything stays. Raises an error when the constraints contradict each other. Answers
// that of before, the reference and that of now: by way of the reference, what goes and comes back goes the same way.
std::vector<std::vector<Drawn>> SettleSketch(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources);
}  // namespace neighbours
