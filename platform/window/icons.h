#pragma once
// Icons are found by name. Their drawings stand in the files resources/*.icons of all libraries, one a line:
//
//   I_Save = fill #47a 3 3 19 3 19 19 3 19  fill #fff 7 3 15 3 15 9 7 9  line #fff 7 14 15 14
//
// on a field of 22 × 22 from the upper left corner. "fill" takes the corners of an area, "line" the points of a line,
// "disc" and "ring" a centre and a radius.
#include <QIcon>

#include "system/text.h"

namespace qor {
QIcon FindIcon(const QORUnicodeString& name);  // or the drawing itself; a null one when there is none
// For what must have one; null for an empty name.
QIcon FindIconOrDefault(const QORUnicodeString& name, const char* otherwise = "I_Default");
}  // namespace qor
