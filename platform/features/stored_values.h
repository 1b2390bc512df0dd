#pragma once
// What attributes hold, as values to work with.
#include <vector>

#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"

namespace qor {
QORListValQORISpecObject_var FeaturesIn(const QORISpecAttribute_var& attribute);  // one or a list; gaps are left out
bool IsLost(const QORISpecAttribute_var& attribute);  // it refers to a feature that was deleted or cannot be found

std::vector<double> ReadNumbers(const QORISpecAttribute_var& list);  // none without an attribute
void WriteNumbers(const QORISpecAttribute_var& list, const std::vector<double>& numbers);

// Twelve numbers: the columns of the matrix, then the translation. Any other count stands for no motion.
QORMathTransformation ReadTransformation(const QORISpecAttribute_var& list);
void WriteTransformation(const QORISpecAttribute_var& list, const QORMathTransformation& transformation);
}  // namespace qor
