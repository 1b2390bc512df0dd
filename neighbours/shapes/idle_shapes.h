#pragma once
// Shapes that leave the body as it was: people would look for them in vain.
#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"

namespace neighbours {
// Tells when the shape has just become idle by this build.
void NoteIdle(const QORISpecObject_var& shape, bool isIdle);
void Compare(const QORISpecObject_var& shape, const QORBody_var& before, const QORBody_var& after);

// Tells it once more, since people changed the shape itself.
void TellIfIdle(const QORISpecObject_var& shape);
}  // namespace neighbours
