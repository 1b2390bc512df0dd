#pragma once
#include "features/QORISpecObject.h"

namespace neighbours {
// What stands on a wall goes along with it when the line that the wall was drawn from has moved since.
void FollowWall(const QORISpecObject_var& axis);
void ForgetWall(const QORISpecObject_var& axis);  // the axis has its place from elsewhere
}  // namespace neighbours
