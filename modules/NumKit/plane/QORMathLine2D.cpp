#include "NumKit/plane/QORMathLine2D.h"

#include <algorithm>

#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

QORMathLine2D::QORMathLine2D(const QORMathPoint2D& origin, const QORMathDirection2D& unit)
    : direction(1 * unit), origin(origin) {}

QORMathLine2D::QORMathLine2D(const QORMathPoint2D& origin, const QORMathVector2D& vector) : origin(origin) {
  SetDirection(vector);
}

QORMathLine2D::QORMathLine2D(const QORMathPoint2D& from, const QORMathPoint2D& to) : QORMathLine2D(from, to - from) {}

int QORMathLine2D::SetDirection(const QORMathVector2D& vector) {
  double length = vector.Norm();
  if (!(length > QOREpsilon)) qor::Raise(new QORMathInputError(QORMathInputError::NulValue));
  direction = vector / length;
  scale = length;
  return 1;
}

int QORMathLine2D::SetScale(double value) {
  if (!(std::abs(value) > QOREpsilon)) return 0;
  if (value < 0) direction = -direction;
  scale = std::abs(value);
  return 1;
}

int QORMathLine2D::SetLength(double value) {
  if (!SetScale(value)) qor::Raise(new QORMathInputError(QORMathInputError::NulValue));
  return 1;
}

int QORMathLine2D::Intersect(const QORMathLine2D& other, double& onOther, double& onThis) const {
  onOther = 0;
  onThis = 0;
  QORMathVector2D between = origin - other.origin;
  double scales = scale * other.scale,
         height = scales * (direction.GetY() * other.direction.GetX() - direction.GetX() * other.direction.GetY());
  if (scales * QOREpsg > std::abs(height)) {
    double far = std::hypot((origin - QORMathO2D).Norm(), (other.origin - QORMathO2D).Norm());
    return std::abs(between ^ direction) < (scale + other.scale) * std::max(1., far) * QOREpsilon ? 2 : 0;
  }
  onOther = (between ^ direction) * scale / height;
  onThis = (between ^ other.direction) * other.scale / height;
  return 1;
}

int Intersect(const QORMathLine2D& first, const QORMathLine2D& second, double& onFirst, double& onSecond) {
  return second.Intersect(first, onFirst, onSecond);
}

QORMathPoint2D Projection(const QORMathPoint2D& point, const QORMathLine2D& line) {
  double t = 0;
  line.Project(point, t);
  return line.EvalPoint(t);
}

void QORMathLine2D::Dump(std::ostream* stream) const {
  std::ostream& out = qor::StreamOrOutput(stream);
  origin.Dump(&(out << "Origin    = "));
  direction.Dump(&(out << "Direction = "));
}
