#pragma once
#include "system/component.h"

// Whether both stand for the same element of the part. A selected face equals the feature that was made for it.
bool AreElementsEqual(const QORBaseUnknown_var& one, const QORBaseUnknown_var& other);
