#include "NumKit/QORMathLine.h"

#include <algorithm>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

// Not std::clamp: a caller's range may be empty.
static double Clamp(double value, double min, double max) { return std::max(min, std::min(value, max)); }

QORMathLine::QORMathLine(const QORMathPoint& p, const QORMathVector& v) : origin(p) { SetDirection(v); }

bool QORMathLine::SetDirection(const QORMathVector& value) {
  double length = value.Norm();
  if (!(length > QOREpsilon)) qor::Raise(new QORMathInputError(QORMathInputError::NulValue));
  direction = value;
  direction.Normalize();
  scale = length;
  return true;
}

bool QORMathLine::SetScale(double value) {
  if (!(std::abs(value) > QOREpsilon)) qor::Raise(new QORMathInputError(QORMathInputError::NulValue));
  if (value < 0) direction = -direction;
  scale = std::abs(value);
  return true;
}

void QORMathLine::ReverseDirection() {
  origin = EvalPoint(1);
  direction = -direction;
}

int QORMathLine::GetParam(const QORMathPoint& p, double* t, double tolerance, double tmin, double tmax) const {
  Project(p, t[0]);
  t[0] = Clamp(t[0], tmin, tmax);
  return EvalPoint(t[0]).SquareDistanceTo(p) < tolerance * tolerance;
}

namespace {
// Where two lines that are not parallel come closest, as lengths along them. With products of the directions instead
// of 1 - cos^2, since nearly parallel lines would leave nothing of that difference.
struct Closest {
  Closest(const QORMathPoint& o1, const QORMathVector& d1, const QORMathPoint& o2, const QORMathVector& d2)
      : normal(d1 ^ d2), between(o2 - o1), square(normal.SquareNorm()) {
    on1 = (between ^ d2) * normal / square;
    on2 = (between ^ d1) * normal / square;
  }

  QORMathVector normal, between;
  double square, on1, on2;
};
}  // namespace

double QORMathLine::DistanceTo(const QORMathLine& other, double& tOther, double& tThis, int& diagnostic) const {
  tOther = 0;
  tThis = 0;
  if (std::abs(std::abs(direction * other.direction) - 1) < QOREpsilon) {
    double distance = other.DistanceTo(origin);
    diagnostic = distance < QOREpsilon ? 2 : 0;
    return distance;
  }
  Closest closest(other.origin, other.direction, origin, direction);
  tOther = closest.on1 / other.scale;
  tThis = closest.on2 / scale;
  diagnostic = 1;
  return std::abs(closest.normal * closest.between) / std::sqrt(closest.square);
}

int QORMathLine::Intersect(const QORMathLine& other, double otherMin, double otherMax, double thisMin, double thisMax,
                           double tolerance, double& tOther, double& tThis) const {
  Closest closest(other.origin, other.direction, origin, direction);
  if (closest.square <= QORSquareEpsg) return 0;
  double o = Clamp(closest.on1 / other.scale, otherMin, otherMax), t = Clamp(closest.on2 / scale, thisMin, thisMax);
  if (!(other.EvalPoint(o).SquareDistanceTo(EvalPoint(t)) < tolerance * tolerance)) return 0;
  tOther = o;
  tThis = t;
  return 1;
}

int QORMathLine::Cross(const QORMathBox& box) const { return box.IsIntersecting(*this); }

void QORMathLine::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  s << "Origin    = ";
  origin.Dump(&s);
  s << "Direction = ";
  direction.Dump(&s);
}

double Distance(const QORMathPoint& p, const QORMathLine& line) { return line.DistanceTo(p); }

double Distance(const QORMathLine& l1, const QORMathLine& l2, double& t1, double& t2, long& diagnostic) {
  int found;
  double distance = l2.DistanceTo(l1, t1, t2, found);
  diagnostic = found;
  return distance;
}

QORMathPoint Projection(const QORMathPoint& p, const QORMathLine& line) {
  QORMathPoint projection;
  line.Project(p, projection);
  return projection;
}

void Projection(const QORMathPoint& p, const QORMathLine& line, double& t) { line.Project(p, t); }

int Intersect(const QORMathLine& l1, const QORMathLine& l2, double l1Min, double l1Max, double l2Min, double l2Max,
              double tolerance, double& t1, double& t2) {
  return l2.Intersect(l1, l1Min, l1Max, l2Min, l2Max, tolerance, t1, t2);
}
