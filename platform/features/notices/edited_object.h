#pragma once
// What the user is editing: a sketch, a body, the whole part. Models that must hold still meanwhile ask for it; the
// library of editors enters who knows. Programs without editors edit nothing.
#include "system/component.h"

namespace qor {
QORBaseUnknown_var GetEditedObject();
void EnterEditedObject(QORBaseUnknown_var (*give)());
}  // namespace qor
