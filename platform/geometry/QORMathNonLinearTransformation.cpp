#include "geometry/QORMathNonLinearTransformation.h"

#include <cmath>

#include "geometry/errors.h"

static constexpr std::size_t AffineSize = 12;

QORMathNonLinearTransformation::QORMathNonLinearTransformation(const std::vector<double>& coefs) {
  int number = coefs.empty() ? 0 : int(coefs[0]);
  if (coefs.size() != 2 + 2 * AffineSize || (number != Straighten && number != Bend))
    qor::RaiseInput("No map that bends space");
  kind = Kind(number);
  ratio = coefs[1];
  before.SetCoef(&coefs[2], AffineSize);
  after.SetCoef(&coefs[2 + AffineSize], AffineSize);
}

std::vector<double> QORMathNonLinearTransformation::GetCoef() const {
  std::vector<double> coefs(2 + 2 * AffineSize);
  coefs[0] = kind;
  coefs[1] = ratio;
  before.GetCoef(&coefs[2], AffineSize);
  after.GetCoef(&coefs[2 + AffineSize], AffineSize);
  return coefs;
}

bool QORMathNonLinearTransformation::IsMirror() const {
  return ratio * before.GetMatrix().Determinant() * after.GetMatrix().Determinant() < 0;
}

QORMathPoint QORMathNonLinearTransformation::Eval(const QORMathPoint& point, double highestAngle) const {
  QORMathPoint from = before * point;
  double x = from.GetX(), y = from.GetY();
  if (kind == Bend) return after * QORMathPoint(x * std::cos(ratio * y), x * std::sin(ratio * y), from.GetZ());
  double angle = std::atan2(y, x);
  angle += QOR2PI * std::floor((highestAngle - angle) / QOR2PI);
  return after * QORMathPoint(std::hypot(x, y), ratio * angle, from.GetZ());
}

void QORMathNonLinearTransformation::Eval(const double* coordinates, double* image, double highestAngle) const {
  Eval(QORMathPoint(coordinates[0], coordinates[1], coordinates[2]), highestAngle)
      .GetCoord(image[0], image[1], image[2]);
}

static QORMathTransformation InSpace(const QORMathTransformation2D& plane) {
  double flat[6];
  plane.GetCoef(flat);
  double coefs[AffineSize] = {flat[0], flat[1], 0, flat[2], flat[3], 0, 0, 0, 1, flat[4], flat[5], 0};
  return {coefs, AffineSize};
}

QORMathNonLinearTransformation2D::QORMathNonLinearTransformation2D(const std::vector<double>& coefs)
    : inSpace(std::vector(coefs.begin() + !coefs.empty(), coefs.end())), highestAngle(coefs[0]) {}

std::vector<double> QORMathNonLinearTransformation2D::GetCoef() const {
  std::vector<double> coefs = inSpace.GetCoef();
  coefs.insert(coefs.begin(), highestAngle);
  return coefs;
}

void QORMathNonLinearTransformation2D::Eval(const double* coordinates, double* image) const {
  QORMathPoint point = inSpace.Eval(QORMathPoint(coordinates[0], coordinates[1], 0), highestAngle);
  image[0] = point.GetX();
  image[1] = point.GetY();
}

void QORMathNonLinearTransformation2D::ComposeRight(const QORMathTransformation2D& first) {
  inSpace.ComposeRight(InSpace(first));
}

void QORMathNonLinearTransformation2D::ComposeLeft(const QORMathTransformation2D& last) {
  inSpace.ComposeLeft(InSpace(last));
}
