#include "NumKit/plane/QORMathVector2Df.h"

void QORMathVector2Df::Normalize() {
  double square = Wide().SquareNorm();
  *this = square > 1e-14f ? QORMathVector2Df(1 / std::sqrt(square) * Wide()) : QORMathVector2Df();
}

double QORMathVector2Df::AngleTo(const QORMathVector2Df& other) const {
  if (Wide().Norm() <= 1e-14 || other.Wide().Norm() <= 1e-14) return 0;
  return Wide().GetAngleTo(other.Wide());
}
