#include "NumKit/sets/QORMathSetOf3DObjects.h"

#include "NumKit/QORMath3x3Matrix.h"
#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

void QORMathSetOf3DObjects::SetNumberOfElements(long number) {
  SetSize(3 * number);
  count = number;
}

void QORMathSetOf3DObjects::Dump(int detail, std::ostream* stream) const {
  std::ostream& out = qor::StreamOrOutput(stream);
  out << " Number of objects : " << count << std::endl;
  for (long i = 0; detail > 0 && i < count; ++i) {
    out << " Object " << i << " \t : ";
    Elements<QORMathPoint>()[i].Dump(&out);
  }
}

double numkit::SquareDistanceToNearest(const QORMathPoint* points, long count, const QORMathPoint& point, long& index) {
  if (!count) return 0;
  const QORMathPoint* nearest = std::min_element(
      points, points + count, [&](auto& a, auto& b) { return a.SquareDistanceTo(point) < b.SquareDistanceTo(point); });
  index = nearest - points;
  return nearest->SquareDistanceTo(point);
}

double numkit::SquareDistanceToNearest(const QORMathPoint* points, long count, const QORMathPoint* others,
                                       long otherCount, long& index, long& otherIndex) {
  double least = -1;
  for (long i = 0, found = 0; i < count && otherCount; ++i) {
    double distance = SquareDistanceToNearest(others, otherCount, points[i], found);
    if (least >= 0 && distance >= least) continue;
    least = distance;
    index = i;
    otherIndex = found;
  }
  return std::max(least, 0.);
}

double QORMathSetOfPoints::SquareDistanceTo(const QORMathPoint& point, long& index) const {
  return numkit::SquareDistanceToNearest(GetPoints(), GetNumberOfPoints(), point, index);
}

double QORMathSetOfPoints::SquareDistanceTo(const QORMathSetOfPoints& other, long& index, long& otherIndex) const {
  return numkit::SquareDistanceToNearest(GetPoints(), GetNumberOfPoints(), other.GetPoints(), other.GetNumberOfPoints(),
                                         index, otherIndex);
}

[[noreturn]] static void RaiseSpreads(QORMathInternalError::Number number, const double (&spreads)[3]) {
  auto* error = new QORMathInternalError(number);
  QORUnicodeString texts[3];
  for (int i = 0; i < 3; ++i) texts[i].BuildFromNum(spreads[2 - i]);
  error->SetParameters(3, &texts[0], &texts[1], &texts[2]);
  qor::Raise(error);
}

QORMathSetOfPoints::AffineSpace QORMathSetOfPoints::GetAffineSpace(QORMathPoint& origin, QORMathVector& v1,
                                                                   QORMathVector& v2, QORMathVector& v3) const {
  long count = GetNumberOfPoints();
  if (!count) qor::Raise(new QORMathInputError(QORMathInputError::NulValue));
  QORMathVector sum;
  for (long i = 0; i < count; ++i) sum = sum + (GetPoint(i) - QORMathO);
  origin = QORMathO + 1. / count * sum;

  double xx = 0, xy = 0, xz = 0, yy = 0, yz = 0, zz = 0;
  for (long i = 0; i < count; ++i) {
    double x, y, z;
    (GetPoint(i) - origin).GetCoord(x, y, z);
    xx += x * x;
    xy += x * y;
    xz += x * z;
    yy += y * y;
    yz += y * z;
    zz += z * z;
  }
  QORMath3x3Matrix moments(xx, xy, xz, xy, yy, yz, xz, yz, zz);
  double greatest = moments.InfiniteNorm();
  if (greatest < QOREpsg) return AffinePoint;

  double value[3];
  QORMathVector axis[3];
  int values = 0;
  unsigned char independent[3], done = 0;
  (1 / greatest * moments).EigenVectors(values, value, independent, axis, done);
  if (!done || values != 3) qor::Raise(new QORMathInternalError(QORMathInternalError::EigenVectors));
  v1 = axis[2];
  v2 = axis[1];
  v3 = axis[0];
  double spread[] = {std::abs(value[0]), std::abs(value[1]), std::abs(value[2])};
  if (spread[2] < spread[1] && spread[1] < spread[0]) RaiseSpreads(QORMathInternalError::EigenVectors, value);
  if (spread[2] > QOREpsg && spread[1] <= QOREpsg && spread[0] <= QOREpsg) return AffineLine;
  if (spread[2] - spread[0] < QOREpsg && spread[2] - spread[1] < QOREpsg && spread[1] - spread[0] < QOREpsg)
    return AffineVolume;
  if (spread[0] <= spread[1] && spread[1] <= spread[2]) return AffinePlane;
  RaiseSpreads(QORMathInternalError::GetAffineSpace, value);
}
