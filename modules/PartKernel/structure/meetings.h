#pragma once
// Faces and edges that a body brings along are found in another one as long as an operation combines the two.
#include "features/QORISpecObject.h"

// The operation without which the selection would not be found on that shape; empty when it needs none.
QORISpecObject_var FindMeeting(const QORISpecObject_var& selection, const QORISpecObject_var& shape);

// Whether the shape comes after the one that holds the selection. Names of what was picked keep telling of shapes that
// it once came after; where it stands now, it does without them.
bool ComesAfter(const QORISpecObject_var& shape, const QORISpecObject_var& selection);
