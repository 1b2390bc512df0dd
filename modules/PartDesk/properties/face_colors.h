#pragma once
// A face has no life of its own: each update makes it anew. Its colour is kept by a feature that finds the face again
// and lies below the shape that made it, marked with the property "FeatureForColor".
#include "features/QORISpecObject.h"

bool IsFeatureForColor(const QORISpecObject_var& feature);
