#pragma once
// A figure that moved as a whole takes along what is drawn in it, such as the holes of a plate.
#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
// Only the solved picture tells which figures lie elsewhere than before and are as large as they were. All stays as it
// is solved where something in them is held elsewhere. Answers whether what is drawn in a figure has gone along with
// it, also by itself.
bool TakeAlong(const Picture& before, Picture& picture);
}  // namespace neighbours
