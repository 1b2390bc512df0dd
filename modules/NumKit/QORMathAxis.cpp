#include "NumKit/QORMathAxis.h"

#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

QORMathAxis::QORMathAxis(const QORMathPoint& o, const QORMathVector& u, const QORMathVector& v, const QORMathVector& w)
    : origin(o) {
  if (!SetDirections(u, v, w)) qor::Raise(new QORMathInputError(QORMathInputError::ColinearDirections));
}

bool QORMathAxis::SetDirections(const QORMathVector& u, const QORMathVector& v, const QORMathVector& w) {
  QORMathVector x = u, y = v, z = w;
  x.Normalize();
  y.Normalize();
  z.Normalize();
  QORMathVector normal = x ^ y;
  double side = normal * z;
  if (!(std::abs(side) >= QOREpsilon)) return false;  // tested first: a null vector is orthogonal to all others
  if (!x.IsOrthogonal(y) || !y.IsOrthogonal(z) || !z.IsOrthogonal(x)) {
    y = normal ^ x;
    y.Normalize();
    z = side < 0 ? -normal : normal;
    z.Normalize();
  }
  first = x;
  second = y;
  third = z;
  return true;
}

void QORMathAxis::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  s << "Origin    = ";
  origin.Dump(&s);
  s << "FirstDir  = ";
  first.Dump(&s);
  s << "SecondDir = ";
  second.Dump(&s);
  s << "ThirdDir  = ";
  third.Dump(&s);
}
