#include "NumKit/plane/QORMathVector2D.h"

#include "NumKit/dump.h"

double QORMathVector2D::GetAngleTo(const QORMathVector2D& other) const {
  return Norm() == 0 || other.Norm() == 0 ? 0 : std::atan2(*this ^ other, *this * other);
}

bool QORMathVector2D::IsParallel(const QORMathVector2D& other) const {
  double dot = *this * other;
  return dot * dot >= SquareNorm() * other.SquareNorm() * (1 - 2 * QORSqrtEpsilon);
}

bool QORMathVector2D::IsOrthogonal(const QORMathVector2D& other) const {
  double a = SquareNorm(), b = other.SquareNorm(), dot = *this * other;
  if (a <= QORSquareEpsilon || b <= QORSquareEpsilon || a / b < QORSquareEpsilon || b / a < QORSquareEpsilon)
    return true;
  return !(dot * dot > QOREpsilon * a * b);
}

void QORMathVector2D::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  qor::DumpRow(s, s.precision() + 8, "( ", " , ", " ) ", {x, y});
}

std::ostream& operator<<(std::ostream& s, const QORMathVector2D& v) {
  return s << "( X=" << v.GetX() << ", Y=" << v.GetY() << " )";
}
