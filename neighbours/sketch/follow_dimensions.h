#pragma once
#include "features/QORISpecObject.h"

namespace neighbours {
// The sketch has just been put somewhere, but its dimensions to other shapes hold. It goes back as far as they want, as
// a whole: its drawing keeps its form, and what stands on its shape stays in its place there.
void FollowDimensions(const QORISpecObject_var& sketch);
}  // namespace neighbours
