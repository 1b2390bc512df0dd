#pragma once
// Round forms stay as they were drawn as long as nothing asks otherwise: what ran smoothly into an arc goes on doing
// so, radii keep their size, and circles about one centre keep that. The shortest way to a new value would take a bit
// of each, and a slot would end in bulges.
#include <functional>

#include "neighbours/sketch/settle.h"

namespace neighbours {
// The picture was settled from how it was before. When round forms have changed now, it is settled again with these
// kept, as far as its conditions let them. Lines that still run along an axis go on doing so.
void KeepRound(const Picture& before, Picture& picture, const std::function<Clash()>& settle);
}  // namespace neighbours
