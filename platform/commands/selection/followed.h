#pragma once
// A face, edge or vertex is another object after each update and each undo. What people picked is looked up again by
// its name at the end of each turn, in the path itself: so everybody who keeps that path has it as it is now.
#include "features/paths/QORPathElement.h"

namespace qor {
void Follow(QORPathElement* picked);  // from now on, as long as somebody else keeps it
bool RenewFollowed();                 // whether any is another object now
}  // namespace qor
