#include "NumKit/QORMathVector.h"

#include "NumKit/dump.h"

void QORMathVector::GetSphericalCoord(double& rho, double& theta, double& phi) const {
  rho = Norm();
  theta = std::atan2(y, x);
  phi = std::atan2(z, std::sqrt(x * x + y * y));
}

void QORMathVector::SetSphericalCoord(double rho, double theta, double phi) {
  SetCoord(rho * std::cos(phi) * std::cos(theta), rho * std::cos(phi) * std::sin(theta), rho * std::sin(phi));
}

void QORMathVector::GetCylindricalCoord(double& r, double& theta, double& height) const {
  r = std::sqrt(x * x + y * y);
  theta = std::atan2(y, x);
  height = z;
}

void QORMathVector::SetCylindricalCoord(double r, double theta, double height) {
  SetCoord(r * std::cos(theta), r * std::sin(theta), height);
}

double QORMathVector::GetAngleTo(const QORMathVector& other) const {
  if (Norm() == 0 || other.Norm() == 0) return 0;
  return std::atan2((*this ^ other).Norm(), *this * other);
}

double QORMathVector::GetAngleTo(const QORMathVector& other, const QORMathVector& reference) const {
  if (Norm() == 0 || other.Norm() == 0) return 0;
  double angle = GetAngleTo(other);
  return (*this ^ other) * reference >= 0 ? angle : QOR2PI - angle;
}

// Squared lengths that leave no meaning to an angle.
static bool Negligible(double a, double b) {
  return a <= QORSquareEpsilon || b <= QORSquareEpsilon || a / b < QORSquareEpsilon || b / a < QORSquareEpsilon;
}

bool QORMathVector::IsParallel(const QORMathVector& other) const {
  double a = SquareNorm(), b = other.SquareNorm(), dot = *this * other;
  return Negligible(a, b) || dot * dot >= (1 - 2 * QOREpsilon) * a * b;
}

bool QORMathVector::IsOrthogonal(const QORMathVector& other) const {
  double a = SquareNorm(), b = other.SquareNorm(), dot = *this * other;
  return Negligible(a, b) || !(dot * dot > QOREpsilon * a * b);
}

void QORMathVector::OrthoComponents(const QORMathVector& reference, QORMathVector& along, QORMathVector& across) const {
  QORMathVector whole = *this, unit = reference;  // the results may be the arguments
  unit.Normalize();
  along = whole * unit * unit;
  across = whole - along;
}

void QORMathVector::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  qor::DumpRow(s, s.width() + 8, "( ", " , ", " )", {x, y, z});
}

std::ostream& operator<<(std::ostream& s, const QORMathVector& v) {
  return s << "( dx=" << v.GetX() << ", dy=" << v.GetY() << ", dz=" << v.GetZ() << " )";
}
