#include "NumKit/QORMathPointf.h"

#include <algorithm>

float QORMathPointf::DistanceL1To(const QORMathPointf& other) const {
  return float(std::abs(double(other.x) - x) + std::abs(double(other.y) - y) + std::abs(double(other.z) - z));
}

void QORMathPointf::GetMinimum(const QORMathPointf& other) {
  *this = {std::min(x, other.x), std::min(y, other.y), std::min(z, other.z)};
}

void QORMathPointf::GetMaximum(const QORMathPointf& other) {
  *this = {std::max(x, other.x), std::max(y, other.y), std::max(z, other.z)};
}

void QORMathPointf::Dump(std::ostream* stream) const { QORMathVectorf(x, y, z).Dump(stream); }
