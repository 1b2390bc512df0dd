#include "NumKit/plane/QORMathAxis2D.h"

#include "NumKit/dump.h"

QORMathAxis2D::QORMathAxis2D(const QORMathPoint2D& origin, const QORMathVector2D& one, const QORMathVector2D& two)
    : origin(origin) {
  if (!SetDirections(one, two)) {
    first = QORMathVector2D();
    second = QORMathVector2D();
  }
}

int QORMathAxis2D::SetDirections(const QORMathVector2D& one, const QORMathVector2D& two) {
  QORMathVector2D u = one, v = two;
  u.Normalize();
  v.Normalize();
  double side = u ^ v;
  if (std::abs(side) < QOREpsilon) return 0;
  first = u;
  second = side > 0 ? QORMathVector2D(-u.GetY(), u.GetX()) : QORMathVector2D(u.GetY(), -u.GetX());
  return 1;
}

void QORMathAxis2D::Dump(std::ostream* stream) const {
  std::ostream& out = qor::StreamOrOutput(stream);
  origin.Dump(&(out << "Origin    = "));
  first.Dump(&(out << "FirstDir  = "));
  second.Dump(&(out << "SecondDir = "));
}
