#pragma once
// Searches in the applications file of another host. Where "zalvo_xc0_rem_disp" names a directory program, this process
// starts it there and asks it; that program answers each question with zcoFindAppl.
#include "PipeComm/directory/search.h"

namespace qor::xco {
std::optional<Place> AskDirectory(const Name&, int scope);
std::optional<Place> AskDirectory(const Name&, const Wanted&);
}  // namespace qor::xco
