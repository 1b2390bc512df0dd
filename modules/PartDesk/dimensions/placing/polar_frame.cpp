#include "PartDesk/dimensions/placing/polar_frame.h"

#include <cmath>

#include "PartKernel/constraints/dimensions/QORDimMath.h"

namespace qor {
static constexpr SectorRecord sectorRecords[] = {
    {1, 1, 1, 0, 1},    {1, -1, 1, 1, 3},  {-1, -1, 1, 2, 1}, {-1, 1, 1, 3, 3},
    {-1, -1, -1, 4, 4}, {-1, 1, -1, 5, 2}, {1, 1, -1, 6, 4},  {1, -1, -1, 7, 2},
};

const SectorRecord& GetSectorRecord(int code) { return sectorRecords[code & 7]; }

const SectorRecord& GetFirstSectorRecord(int sector) {
  static constexpr int first[] = {0, 5, 1, 4};
  return sectorRecords[first[(sector - 1) & 3]];
}

const SectorRecord& ChooseSectorRecord(double rayAngle, double textAngle, int code) {
  bool ahead = rayAngle >= 0, isFar;
  if (code & 1)
    isFar = (textAngle < 0 || textAngle > 180) != !ahead;
  else
    isFar = textAngle < -90 || textAngle > 90;
  code = (code & ~2) | (isFar ? 2 : 0);
  return GetSectorRecord(ahead ? code : code ^ 4);
}

// Bent constraints can have an axis that runs along the middle: any plane across the axis will do for them.
static QORMathPlane PlaneOf(const QORDimMath& geometry, const QORMathDirection& middle) {
  QORMathVector second = QORMathVector(middle) ^ geometry.axis;
  return second.SquareNorm() < 1e-14 ? QORMathPlane(geometry.centre, geometry.axis)
                                     : QORMathPlane(geometry.centre, geometry.axis ^ second, second);
}

PolarFrame::PolarFrame(const QORDimMath& geometry, const QORMathDirection& a, const QORMathDirection& b,
                       const QORMathDirection& middle)
    : a(a), b(b), plane(PlaneOf(geometry, middle)), firstWitness(geometry.firstWitness) {
  auto reach = [&](const QORMathPoint& point) {
    double u, v;
    plane.Project(point, u, v);
    return QORMathVector(u, v, 0);
  };
  QORMathVector first = reach(geometry.firstPoint), sum = first + reach(geometry.secondPoint);
  radius = (sum.SquareNorm() < 1e-8 ? first : sum).Norm() / 2;
}

PolarFrame PolarFrame::ByWitnesses(const QORDimMath& geometry) {
  const QORMathDirection &a = geometry.firstWitness, &b = geometry.secondWitness;
  QORMathVector sum = QORMathVector(a) + b;
  QORMathDirection middle = sum.SquareNorm() >= 1e-7 ? QORMathDirection(sum) : QORMathDirection(-a ^ geometry.axis);
  if (sum.SquareNorm() >= 1e-7 && !geometry.layout.keepsBisector && (a ^ b) * geometry.axis < 0) middle = -middle;
  return {geometry, a, b, middle};
}

PolarFrame PolarFrame::BySector(const QORDimMath& geometry, int code) {
  const SectorRecord& record = GetSectorRecord(code);
  QORMathDirection a = double(record.a) * geometry.firstWitness, b = double(record.b) * geometry.secondWitness;
  QORMathVector sum = QORMathVector(a) + b;
  QORMathDirection middle = sum.SquareNorm() >= 1e-7 ? QORMathDirection(sum) : a;
  return {geometry, a, b, double(record.bisector) * middle};
}

QORMathPoint PolarFrame::At(double distance, double angle) const {
  double radians = angle * QORDegreeToRadian;
  return plane.EvalPoint(distance * std::cos(radians), distance * std::sin(radians));
}

PolarFrame::Place PolarFrame::Locate(const QORMathPoint& point) const {
  double u, v;
  plane.Project(point, u, v);
  return {std::hypot(u, v) - radius, std::atan2(v, u) * QORRadianToDegree};
}

int PolarFrame::SectorOf(const QORMathPoint& point) const {
  double angle = std::abs(AngleOf(point)), ray = std::abs(AngleOf(plane.GetOrigin() + firstWitness));
  return angle >= ray && angle <= 180 - ray;
}
}  // namespace qor
