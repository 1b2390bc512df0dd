#pragma once
// What happens to knowledge that is dropped on something: a parameter or relation without a place of its own belongs to
// the feature that it was dropped on. Everything else stays where it is.
#include "features/QORISpecObject.h"

class QORPathElement;

class QORDropFeature {
 public:
  static void Drop(const QORISpecObject_var& feature, QORPathElement* target);
};
