#pragma once
// What the steps of an import look for on a path.
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

// The object nearest the leaf that answers the interface; empty when there is none, or no path.
template <class I>
qor::Var<I> FindOn(const QORPathElement* path) {
  return path ? qor::Take(path->SearchObject(I::ClassName())) : QORBaseUnknown_var();
}

// The one nearest the leaf that answers any of them: a body below an operation is meant itself, and not the operation.
template <class... I>
QORISpecObject_var FindAnyOn(const QORPathElement* path) {
  QORPathElement walk(path);
  walk.InitToLeafElement();
  while (QORBaseUnknown_var object = walk.NextFatherElement())
    if ((qor::Var<I>(object) || ...)) return object;
  return nullptr;
}
