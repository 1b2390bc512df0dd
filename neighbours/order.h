#pragma once
#include "features/QORISpecObject.h"

namespace neighbours {
// Why the feature cannot be made from the element; empty when it can. What is made from the feature won't do, nor does
// what stands on a shape that comes after it in a body: an update would go round in a circle.
QORUnicodeString WhyNotMadeFrom(const QORBaseUnknown_var& element, const QORISpecObject_var& feature);

// Raises an error when that is so of a feature that was just made from the element.
void RequireOrder(const QORBaseUnknown_var& element, const QORISpecObject_var& made);

// The copies of other parts' elements that a face or edge was made from, or what that stands on.
QORListValQORBaseUnknown_var ListImportsBelow(const QORBaseUnknown_var& element);
}  // namespace neighbours
