#pragma once
// Whether something that is pasted can go where people point.
#include <initializer_list>

#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

QOR_DECLARE(QORIBRepAccess)

namespace neighbours {
inline int HoldsOne(const QORPathElement* path, std::initializer_list<const char*> interfaces) {
  for (const char* wanted : interfaces)
    if (path && qor::Take(path->SearchObject(wanted))) return 1;
  return !path;  // nothing is pointed at: it goes to the end
}

// A round face, an edge or a vertex has no plane for a sketch, and does not stand for the body that it is of.
bool IsFlatFace(const QORIBRepAccess_var& picked);
}  // namespace neighbours
