#pragma once
// What people are told about a selected face, edge or corner that is gone.
#include <string>

#include "PartKernel/interfaces/QORIMfBRep.h"

namespace qor {
// "The edge between Pad.1:r1 and Pad.1:r2 does not exist any more, or there are several."
std::string TellLost(const QORIMfBRep_var& selection);
}  // namespace qor
