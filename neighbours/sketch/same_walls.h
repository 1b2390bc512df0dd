#pragma once
#include <map>
#include <string>

#include "features/QORISpecObject.h"

namespace neighbours {
// Two sketches that look the same way are the outline of a shape, one after the other. From which of their elements
// come walls that lie in the same place, with the material on the same side: by the names that elements give to faces.
// A wall that has become several is left out, as nobody knows which of them is meant.
std::map<std::string, std::string> FindSameWalls(const QORISpecObject_var& before, const QORISpecObject_var& after);
}  // namespace neighbours
