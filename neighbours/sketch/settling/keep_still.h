#pragma once
// A new value moves what it measures, and as little else as it can: a slot moves and not the side of its plate, walls
// keep their thickness and round corners their form. The shortest way of all together would take a bit of each.
#include <functional>

#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
// The picture was solved from how it was before, and is solved again so that fewer things move. Lines that still run
// along an axis go on doing so. Answers whether nothing that people expect had to be given up for a sound drawing.
bool KeepStill(const Picture& before, Picture& picture, const std::function<Clash()>& solve);
}  // namespace neighbours
