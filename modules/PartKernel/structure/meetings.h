#pragma once
// Faces and edges that a body brings along are found in another one as long as an operation combines the two.
#include "features/QORISpecObject.h"

// The operation without which the selection would not be found on that shape; empty when it needs none.
QORISpecObject_var FindMeeting(const QORISpecObject_var& selection, const QORISpecObject_var& shape);

// Whether the feature is or serves a shape that comes after the one that holds the selection. Names of what was picked
// keep telling of shapes that it once came after, and of their sketches; where it stands now, it does without them.
bool ComesAfter(const QORISpecObject_var& feature, const QORISpecObject_var& selection);

// Whether the feature does no more than end the edge that is selected. That is found without it, as long as it has
// always been the only one between its faces.
bool OnlyEnds(const QORISpecObject_var& feature, const QORISpecObject_var& selection);
