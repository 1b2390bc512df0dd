#pragma once
// A shape that is moved takes a copy of its sketch along when that stays for other shapes. Its walls are named by the
// copy from then on, but whoever picked one in another document knows it by the original.
#include "features/QORISpecObject.h"

void RememberOriginal(const QORISpecObject_var& copy, const QORISpecObject_var& sketch);

// The label of a selection as the part names it now.
QORUnicodeString NameByCopies(const QORUnicodeString& mechanicalLabel, const QORISpecObject_var& part);
