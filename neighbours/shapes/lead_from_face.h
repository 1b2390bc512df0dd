#pragma once
// On a face pads grow out of the material, and pockets go into it. On a plane both may lead either way.
#include "features/QORISpecObject.h"

namespace neighbours {
bool LeadsAway(const QORISpecObject_var& shape);     // not as it would on a face
void LeadFromFace(const QORISpecObject_var& shape);  // exchanges the lengths of one that leads away
// How far from its sketch a pocket opens, counted away from its floor. On a face, it opens there and is as deep.
double MouthOf(const QORISpecObject_var& shape);  // 0 for others
void OpenAtSketch(const QORISpecObject_var& shape, double mouth);
// A copy has no body yet, and goes by that of its original until it has its place.
void RememberDirection(const QORISpecObject_var& copy, const QORISpecObject_var& original);
bool IsCopyOfThrough(const QORISpecObject_var& copy);  // of a slot or bore without an end
void ForgetDirection(const QORISpecObject_var& copy);
}  // namespace neighbours
