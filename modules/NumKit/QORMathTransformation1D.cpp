#include "NumKit/QORMathTransformation1D.h"

#include <algorithm>
#include <cmath>

#include "NumKit/QORMathConstants.h"

QORMathTransformation1D::QORMathTransformation1D(double x1, double y1, double x2, double y2) {
  double a = x2 * y1, b = x1 * y2, difference = a - b;
  if (std::abs(difference) < QOREpsilon * std::max(std::abs(a), std::abs(b))) difference = 0;
  matrix1D = (y2 - y1) / (x2 - x1);
  vector1D = difference / (x2 - x1);
}
