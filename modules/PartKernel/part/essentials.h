#pragma once
#include "features/QORISpecObject.h"

// The part cannot do without the feature: it is the part itself, its main body, a reference plane, or what one of these
// lies in.
bool IsEssentialToPart(const QORISpecObject_var& feature);
