#pragma once
// Measures less than all that a representation holds.
#include <functional>

#include "NumKit/QORMathBox.h"

class QORRep;

namespace qor {
// Its box without what is left out, at whatever depth.
QORMathBox MeasureWithout(const QORRep& rep, const std::function<bool(const QORRep&)>& isLeftOut);
}  // namespace qor
