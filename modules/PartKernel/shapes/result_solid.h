#pragma once
// The solid that a shape feature gives out: one of its components, held by "ResultOUT".
#include "features/QORISpecObject.h"

QORISpecObject_var MakeResultSolid(const QORISpecObject_var& shape);  // empty where no solids can be made

// Takes the names and the geometry away that a feature gives out. A shape feature does so before it builds: whatever
// goes wrong then, the old body does not pass for a new one, and the first of a body shows its own form again.
void ClearResult(const QORISpecObject_var& result);
