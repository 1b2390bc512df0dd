#pragma once
// Brings features up to date after the user changed something. What cannot be built carries its error; the user is told
// the first.
#include "features/QORISpecObject.h"

bool IsUpdateAutomatic();
void UpdateFeature(const QORISpecObject_var& feature);      // nothing for null
void UpdateAfterChange(const QORISpecObject_var& feature);  // when updates are automatic, all that the user works in

// Tells scripts that it was brought up to date by what the user works in. Whoever tells them only at his end what he
// made does this again then.
void LogUpdate(const QORISpecObject_var& updated, const QORISpecObject_var& active);
void LogUpdateAfterChange(const QORISpecObject_var& feature);
