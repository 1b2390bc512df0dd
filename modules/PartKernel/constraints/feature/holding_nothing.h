#pragma once
#include "PartKernel/interfaces/QORICst.h"

namespace qor {
// Whether the constraint has lost what it held, and waits for people. What it holds may also lie in a file that is
// missing: then it comes back with that, and people are told of the file.
bool HoldsNothing(const QORICst_var& constraint);
}  // namespace qor
