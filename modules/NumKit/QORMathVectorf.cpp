#include "NumKit/QORMathVectorf.h"

#include "NumKit/QORMathDirectionf.h"
#include "NumKit/QORMathPointf.h"
#include "NumKit/dump.h"

void QORMathVectorf::Normalize() {
  double square = Wide().SquareNorm();
  *this = square > 1e-14f ? QORMathVectorf(1 / std::sqrt(square) * Wide()) : QORMathVectorf();
}

double QORMathVectorf::AngleTo(const QORMathVectorf& other) const {
  if (Wide().Norm() <= 1e-14 || other.Wide().Norm() <= 1e-14) return 0;
  return Wide().GetAngleTo(other.Wide());
}

double QORMathVectorf::AngleTo(const QORMathVectorf& other, const QORMathVectorf& reference) const {
  if (Wide().Norm() <= 1e-14 || other.Wide().Norm() <= 1e-14) return 0;
  bool ahead = (Wide() ^ other.Wide()) * reference.Wide() > 0;  // equal directions are a whole turn apart here
  return ahead ? AngleTo(other) : QOR2PI - AngleTo(other);
}

void QORMathVectorf::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  qor::DumpRow(s, s.precision() + 8, "( ", " , ", " )", {x, y, z});
}
