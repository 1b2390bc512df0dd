#include "NumKit/plane/QORMathCircleArc2D.h"

#include <algorithm>
#include <ostream>

#include "NumKit/QORMathErrors.h"

// The angle from the first axis lies in [0, 2 pi).
static double AngleOf(const QORMathVector2D& v) {
  double angle = std::atan2(v.GetY(), v.GetX());
  return angle < 0 ? angle + QOR2PI : angle;
}

QORMathCircleArc2D::QORMathCircleArc2D(const QORMathPoint2D& p1, const QORMathPoint2D& p2, const QORMathPoint2D& p3) {
  double length = (p2 - p1).Norm();
  if (length < QOREpsilon) qor::Raise(new QORMathInputError(QORMathInputError::IdenticalPoints));
  empty = 0;
  QORMathVector2D u = (p2 - p1) / length, normal(-u.GetY(), u.GetX()), w = p3 - p1;
  double along = w * u, beside = w * normal;
  if (w.SquareNorm() < length * length * QORSquareEpsg) {
    center = (p1 + p2 * 2 + p3) / 4;
    radius = (p2 - center).Norm();
    startAngle = std::atan2(u.GetY(), u.GetX()) + QORPI;
    endAngle = startAngle + QOR2PI;
    return;
  }
  if (!(std::abs(beside) > w.Norm() * QOREpsg))
    qor::Raise(new QORMathInputError(QORMathInputError::ColinearDirections));
  double half = length / 2, height = (w.SquareNorm() - along * length) / (2 * beside);
  center = p1 + half * u + height * normal;
  radius = std::hypot(half, height);
  double a1 = AngleOf(p1 - center), a2 = AngleOf(p2 - center), a3 = AngleOf(p3 - center);
  auto [low, high] = std::minmax({a1, a3});
  bool between = low <= a2 && a2 <= high;
  startAngle = between ? low : high;
  endAngle = between ? high : low + QOR2PI;
}

std::ostream& operator<<(std::ostream& out, const QORMathCircleArc2D& arc) {
  if (arc.IsEmpty()) return out << "(QORMathCircleArc2D is empty)";
  return out << "QORMathCircleArc2D = { Center=[" << arc.GetCenter().GetX() << "," << arc.GetCenter().GetY() << "]"
             << ", Radius=" << arc.GetRadius() << ", Start Angle=" << arc.GetStartAngle()
             << ", End Angle=" << arc.GetEndAngle() << " }" << std::endl;
}

long QORMathVectorsToAngles(const QORMathVector2D& first, const QORMathVector2D& second, const QORMathVector2D& third,
                            double& start, double& end, short& sense) {
  double a1 = AngleOf(first), a2 = AngleOf(second), a3 = AngleOf(third);
  if (a2 < a1) a2 += QOR2PI;
  if (a3 < a1) a3 += QOR2PI;
  start = a1;
  end = a3;
  sense = 1;
  if (std::abs(a1 - a3) < QOREpsilon) {
    end = a1 + QOR2PI;
    return 1;
  }
  if (std::abs(a1 - a2) < QOREpsilon || std::abs(a3 - a2) < QOREpsilon) {
    sense = 0;
    return 2;
  }
  if (a2 < a3) return 0;
  sense = -1;
  start = a3 >= QOR2PI ? a3 - QOR2PI : a3;
  end = a1 < start ? a1 + QOR2PI : a1;
  return 0;
}
