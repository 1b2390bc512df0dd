#pragma once
// Lengths and angles by which people drive a shape feature: parameters that it holds in attributes.
#include "features/QORISpecObject.h"

namespace neighbours {
// Makes those of its kind that the shape does not have yet; copies have brought theirs along.
void NeedParameters(const QORISpecObject_var& shape);

// In millimetres and radians.
double GetParameter(const QORISpecObject_var& shape, const char* attribute);
void SetParameter(const QORISpecObject_var& shape, const char* attribute, double value);
// Formulas that compute or read them follow, and tolerances.
void ExchangeParameters(const QORISpecObject_var& shape, const char* one, const char* other);
}  // namespace neighbours
