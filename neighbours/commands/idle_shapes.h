#pragma once
#include "features/QORISpecObject.h"

namespace neighbours {
// Once the part is updated, a message tells when the shape leaves the body as it was: people would look for it in vain.
void TellIfIdle(const QORISpecObject_var& shape);
}  // namespace neighbours
