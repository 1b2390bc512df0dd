#pragma once
// Lengths and angles by which people drive a shape feature: parameters that it holds in attributes.
#include <initializer_list>

#include "features/QORISpecObject.h"

namespace neighbours {
struct ShapeParameter {
  const char* attribute;

  enum { Length, Angle } kind;

  double start;  // of new shapes
};

// Makes those that the shape does not have yet; copies have brought theirs along.
void NeedParameters(const QORISpecObject_var& shape, std::initializer_list<ShapeParameter> parameters);

// In millimetres and radians.
double GetParameter(const QORISpecObject_var& shape, const char* attribute);
void SetParameter(const QORISpecObject_var& shape, const char* attribute, double value);
}  // namespace neighbours
