#include "NumKit/plane/QORMathTransformation2D.h"

#include "NumKit/QORMath3x3Matrix.h"
#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

static QORMathVector2D FromOrigin(const QORMathPoint2D& point) { return point - QORMathO2D; }

QORMathTransformation2D::QORMathTransformation2D(double value, const QORMathPoint2D& center, QORMathTransfoType type) {
  if (type != QORMathTransfoScaling && type != QORMathTransfoRotation) return;
  matrix = QORMath2x2Matrix(value, type);
  vector = FromOrigin(center) - matrix * FromOrigin(center);
}

QORMathTransformation2D::QORMathTransformation2D(const QORMathPoint2D& center, double value, QORMathTransfoType type)
    : QORMathTransformation2D(type == QORMathTransfoRotation ? value * QORDegreeToRadian : value, center, type) {}

QORMathTransformation2D::QORMathTransformation2D(const QORMathLine2D& mirror) {
  QORMathVector2D direction;
  mirror.GetDirection(direction);
  QORMathVector2D normal(-direction.GetY(), direction.GetX());
  matrix = QORMath2x2Matrix() - 2 * normal % normal;
  vector = 2 * (FromOrigin(mirror.GetOrigin()) * normal) * normal;
}

QORMathTransformation2D::QORMathTransformation2D(const QORMathAxis2D& from, const QORMathAxis2D& to) {
  auto turned = [&](const QORMathDirection2D& d) {
    return QORMathVector2D(1 * from.GetFirstDirection() * (1 * d), 1 * from.GetSecondDirection() * (1 * d));
  };
  matrix.SetMatrix(turned(to.GetFirstDirection()), turned(to.GetSecondDirection()));
  vector = FromOrigin(to.GetOrigin()) - matrix * FromOrigin(from.GetOrigin());
}

QORMathTransformation2D::QORMathTransformation2D(const double* p, const double* q) {
  QORMath3x3Matrix inverse = QORMath3x3Matrix(p[0], p[1], 1, p[2], p[3], 1, p[4], p[5], 1).Inverse();
  QORMathVector x = inverse * QORMathVector(q[0], q[2], q[4]), y = inverse * QORMathVector(q[1], q[3], q[5]);
  matrix.SetCoef(x.GetX(), x.GetY(), y.GetX(), y.GetY());
  vector = {x.GetZ(), y.GetZ()};
}

void QORMathTransformation2D::SetCoef(const double* coefs) {
  matrix.SetCoef(coefs[0], coefs[2], coefs[1], coefs[3]);
  vector.SetCoord(coefs + 4);
}

void QORMathTransformation2D::GetCoef(double* coefs) const {
  matrix.GetCoef(coefs[0], coefs[2], coefs[1], coefs[3]);
  vector.GetCoord(coefs + 4);
}

bool QORMathTransformation2D::IsSimilitude(double& ratio) const {
  double determinant = matrix.Determinant();
  if (IsSimilitude()) ratio = std::copysign(std::sqrt(std::abs(determinant)), determinant);
  return IsSimilitude();
}

bool QORMathTransformation2D::IsScaling(QORMathPoint2D& center, double& ratio) const {
  if (!IsSimilitude(ratio)) return false;
  if (std::abs(matrix.Trace() + 2 * ratio) <= QOREpsg) ratio = -ratio;  // a half turn scales by a negative ratio
  if (std::abs(matrix.Trace() - 2 * ratio) > QOREpsg) return false;
  if (ratio == 1 && vector.Norm() > QOREpsg) return false;
  center = ratio == 1 ? QORMathO2D : QORMathO2D + vector / (1 - ratio);
  return true;
}

bool QORMathTransformation2D::IsRotation(double& radians, QORMathPoint2D& center) const {
  if (matrix.GetKind() != QORMath2x2Matrix::Rotation) return false;
  double cosine, sine, unused;
  matrix.GetCoef(cosine, unused, sine, unused);
  double x = vector.GetX(), y = vector.GetY();
  if (std::abs(cosine - 1) < QOREpsg) {
    if (std::abs(x) + std::abs(y) >= QOREpsilon) return false;
    radians = 0;
    center = QORMathO2D;
    return true;
  }
  radians = std::atan2(sine, cosine);
  center = {(x + y * sine / (cosine - 1)) / 2, (x * sine / (1 - cosine) + y) / 2};
  return true;
}

bool QORMathTransformation2D::IsRotation(QORMathPoint2D& center, double& degrees) const {
  double radians = 0;
  if (!IsRotation(radians, center)) return false;
  degrees = radians * QORRadianToDegree;
  return true;
}

int QORMathTransformation2D::Inverse(QORMathTransformation2D& out) const {
  QORMath2x2Matrix inverse;
  if (!matrix.Inverse(inverse)) return 0;
  out = {inverse, -(inverse * vector)};
  return 1;
}

QORMathTransformation2D QORMathTransformation2D::Inverse() const {
  QORMath2x2Matrix inverse = matrix.Inverse();
  return {inverse, -(inverse * vector)};
}

void QORMathTransformation2D::Dump(std::ostream* stream) const {
  std::ostream& out = qor::StreamOrOutput(stream);
  matrix.Dump(&(out << "Matrix    = " << std::endl));
  vector.Dump(&(out << "Vector    = "));
}

QORMathTransformation2D operator*(const QORMathTransformation2D& a, const QORMathTransformation2D& b) {
  return {a.GetMatrix() * b.GetMatrix(), a.GetMatrix() * b.GetVector() + a.GetVector()};
}

QORMathPoint2D operator*(const QORMathTransformation2D& t, const QORMathPoint2D& p) {
  return QORMathO2D + t.GetMatrix() * FromOrigin(p) + t.GetVector();
}

QORMathVector2D operator*(const QORMathTransformation2D& t, const QORMathVector2D& v) { return t.GetMatrix() * v; }

QORMathLine2D operator*(const QORMathTransformation2D& t, const QORMathLine2D& line) {
  return {t * line.GetOrigin(), t * (1 * line.GetDirection())};
}

QORMathAxis2D operator*(const QORMathTransformation2D& t, const QORMathAxis2D& axis) {
  QORMathVector2D first, second;
  axis.GetDirections(first, second);
  return {t * axis.GetOrigin(), t * first, t * second};
}
