#pragma once
#include "features/QORISpecObject.h"

// The update of a part builds what it takes from others. Where nothing is left to build in one of these, that part is
// brought up to date as well, so that nobody is asked for an update that changes nothing.
void UpdateBuiltSources(const QORISpecObject_var& part);
