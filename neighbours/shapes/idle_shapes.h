#pragma once
// Shapes that leave the body as it was: people would look for them in vain.
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"

namespace neighbours {
// Whether it has just become idle by this build.
bool NoteIdle(const QORISpecObject_var& shape, bool isIdle);
// Tells that.
void Compare(const QORISpecObject_var& shape, const QORBody_var& before, const QORBody_var& after);

// Tells it once more, since people changed the shape itself.
void TellIfIdle(const QORISpecObject_var& shape);
}  // namespace neighbours
