#pragma once
// The solid that a shape feature gives out: one of its components, held by "ResultOUT".
#include "features/QORISpecObject.h"

QORISpecObject_var MakeResultSolid(const QORISpecObject_var& shape);  // empty where no solids can be made
