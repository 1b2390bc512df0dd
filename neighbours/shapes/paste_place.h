#pragma once
// Whether something that is pasted can go where people point.
#include <initializer_list>

#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

namespace neighbours {
inline int HoldsOne(const QORPathElement* path, std::initializer_list<const char*> interfaces) {
  for (const char* wanted : interfaces)
    if (path && qor::Take(path->SearchObject(wanted))) return 1;
  return !path;  // nothing is pointed at: it goes to the end
}
}  // namespace neighbours
