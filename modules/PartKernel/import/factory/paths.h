#pragma once
// What the steps of an import look for on a path.
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

// The object nearest the leaf that answers the interface; empty when there is none, or no path.
template <class I>
qor::Var<I> FindOn(const QORPathElement* path) {
  return path ? qor::Take(path->SearchObject(I::ClassName())) : QORBaseUnknown_var();
}
