#pragma once
// Paste and moves that another shape does not allow.
#include "features/QORISpecObject.h"

// Throws that text of MechModNLS, which names the shape.
void RefuseFor(const char* reason, const QORISpecObject_var& shape);
