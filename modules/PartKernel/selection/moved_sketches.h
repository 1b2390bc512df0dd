#pragma once
// A shape that is moved takes a copy of its sketch along when that stays for other shapes. Its walls are named by the
// copy from then on, but whoever picked one in another document knows it by the original.
#include <map>
#include <string>

#include "features/QORISpecObject.h"

void RememberOriginal(const QORISpecObject_var& copy, const QORISpecObject_var& sketch);

// So do walls that another sketch draws in the same place from now on: by the names of the former elements, the new
// ones.
void RememberWalls(const QORISpecObject_var& sketch, const QORISpecObject_var& former,
                   const std::map<std::string, std::string>& elements);

// The label of a selection as the part names it now.
QORUnicodeString NameByCopies(const QORUnicodeString& mechanicalLabel, const QORISpecObject_var& part);
