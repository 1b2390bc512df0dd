#pragma once
// Where a shape can go in its part: behind all that it is built on, and before all that is built on it.
#include "features/QORISpecObject.h"

// The last shape behind the place that this one is built on; empty where it can go there.
QORISpecObject_var FindParentBehind(const QORISpecObject_var& place, const QORISpecObject_var& shape);
// Whether it is built on a body that an operation behind the place took in.
bool IsBuiltOnTakenIn(const QORISpecObject_var& shape, const QORISpecObject_var& place);
// A shape that is built on this one and stands at the place or before it, in the same body.
QORISpecObject_var FindUserUpTo(const QORISpecObject_var& place, const QORISpecObject_var& shape);
