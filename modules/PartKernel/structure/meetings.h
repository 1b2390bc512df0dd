#pragma once
// Faces and edges that a body brings along are found in another one as long as an operation combines the two.
#include "features/QORISpecObject.h"

// The operation without which the selection would not be found on that shape; empty when it needs none.
QORISpecObject_var FindMeeting(const QORISpecObject_var& selection, const QORISpecObject_var& shape);
