#pragma once
#include "PartKernel/interfaces/QORIBloc.h"

// After the update of a part. Each driving constraint that does not hold gets an error, and one that lists them is
// raised: the solver may not know its type for these elements, or what it placed was moved on by others.
void RefuseFalseConstraints(const QORIBloc_var& part);

// After a solve that failed: what it left out says so, too.
void MarkFalseConstraints(const QORIBloc_var& part);

// The element of a shape that is switched off is nowhere until that is back, and its constraints wait.
bool IsSwitchedOff(const QORBaseUnknown_var& element);
