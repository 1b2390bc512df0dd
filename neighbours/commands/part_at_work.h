#pragma once
#include "features/QORISpecObject.h"

namespace neighbours {
void UpdateIfAutomatic(const QORISpecObject_var& part);  // after a change; else the user updates it
QORISpecObject_var GetPartAtWork();  // that people are in, else that of the document; null when there is none
void NeedClosedSketch();             // before anything but a sketch is made: refuses it while people draw
}  // namespace neighbours
