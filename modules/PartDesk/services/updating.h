#pragma once
// Brings features up to date after the user changed something. What cannot be built carries its error; the user is told
// the first.
#include "features/QORISpecObject.h"

bool IsUpdateAutomatic();
void UpdateFeature(const QORISpecObject_var& feature);      // nothing for null
void UpdateAfterChange(const QORISpecObject_var& feature);  // when updates are automatic, all that the user works in
