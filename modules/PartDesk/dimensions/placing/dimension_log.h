#pragma once
// While a log is recorded, tells it where the dimension of a constraint stands. Icons have no place of their own.
#include "system/component.h"

namespace qor {
void LogDimensionPlace(const QORBaseUnknown_var& constraint);
}
