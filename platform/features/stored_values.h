#pragma once
// What attributes hold, as values to work with.
#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"

namespace qor {
QORListValQORISpecObject_var FeaturesIn(const QORISpecAttribute_var& attribute);  // one or a list; gaps are left out

// Twelve numbers: the columns of the matrix, then the translation. Any other count stands for no motion.
QORMathTransformation ReadTransformation(const QORISpecAttribute_var& list);
void WriteTransformation(const QORISpecAttribute_var& list, const QORMathTransformation& transformation);
}  // namespace qor
