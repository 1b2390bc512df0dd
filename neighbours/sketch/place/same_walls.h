#pragma once
#include <map>
#include <string>

#include "features/QORISpecObject.h"

namespace neighbours {
struct SameWall {
  std::string name;      // of the element that has most of it now
  bool isWhole = false;  // no other one has a piece of it
};

// Two sketches that look the same way are the outline of a shape, one after the other. From which of their elements
// come walls that lie in the same place, with the material on the same side: by the names that elements give to faces.
std::map<std::string, SameWall> FindSameWalls(const QORISpecObject_var& before, const QORISpecObject_var& after);
}  // namespace neighbours
