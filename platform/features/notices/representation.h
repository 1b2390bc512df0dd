#pragma once
// What stands for an object in the picture. Models hand it to the clipboard without knowing displays: the library of
// scenes enters how it is found. Programs without pictures have none.
#include "system/component.h"

namespace qor {
QORBaseUnknown_var RepresentationOf(const QORBaseUnknown_var& object);  // built when it is missing; may be empty
void EnterRepresentations(QORBaseUnknown_var (*find)(const QORBaseUnknown_var&));
}  // namespace qor
