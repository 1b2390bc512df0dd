#pragma once
#include "features/QORISpecObject.h"

namespace neighbours {
// Where the faces of several shapes are one, the sketch goes along with the shape on whose part it is drawn.
void StandOnShapeBelow(const QORISpecObject_var& sketch);
}  // namespace neighbours
