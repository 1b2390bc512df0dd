#include "NumKit/QORMathCircle.h"

#include <algorithm>

#include "NumKit/QORMathLine.h"
#include "NumKit/dump.h"

QORMathCircle::QORMathCircle(const QORMathPoint& c, const QORMathVector& first, const QORMathVector& second, double r,
                             double scale, double shift)
    : u(first), v(second), centre(c), radius(r), scale(scale), shift(shift) {
  u.Normalize();
  v.Normalize();
  if (u.SquareNorm() == 0 || v.SquareNorm() == 0 || !u.IsOrthogonal(v)) {
    u = {};
    v = {};
    centre = {};
    radius = 0;
  }
}

QORMathPoint QORMathCircle::PointAt(double angle) const {
  return centre + radius * (std::cos(angle) * u + std::sin(angle) * v);
}

// The parameter moved by whole turns to the first turn of a range. At once: a range may begin at "infinity".
static double Fold(double t, double min, double turn) {
  if (t > min + turn) t -= turn * std::ceil((t - min) / turn - 1);
  if (t < min) t = std::max(min, t + turn * std::ceil((min - t) / turn));
  return t;
}

double QORMathCircle::ParamFrom(double min, const QORMathPoint& p) const {
  double angle = std::atan2((p - centre) * v, (p - centre) * u);
  return Fold((angle - shift) / scale, min, std::abs(QOR2PI / scale));
}

bool QORMathCircle::Project(const QORMathPoint& p, double& t) const {
  double x = (p - centre) * u, y = (p - centre) * v;
  if (x == 0 && y == 0) return false;
  double angle = std::atan2(y, x);
  t = ((angle < 0 ? angle + QOR2PI : angle) - shift) / scale;
  return true;
}

bool QORMathCircle::Project(const QORMathPoint& p, QORMathPoint& projection) const {
  double x = (p - centre) * u, y = (p - centre) * v, zero = QOREpsilon * p.DistanceTo(centre);
  if (std::abs(x) <= zero && std::abs(y) <= zero) return false;
  projection = PointAt(std::atan2(y, x));
  return true;
}

int QORMathCircle::GetParam(const QORMathPoint& p, double* t, double tolerance, double tmin, double tmax) const {
  // How far p lies ahead of a point of the circle, in the sense of growing parameters.
  auto ahead = [&](const QORMathPoint& q) { return ((q - centre) ^ (p - centre)) * (u ^ v) * scale; };
  auto near = [&](const QORMathPoint& q) { return p.SquareDistanceTo(q) < tolerance * tolerance; };
  QORMathPoint start = EvalPoint(tmin), end = EvalPoint(tmax);
  int found = 0;
  if (near(start) && ahead(start) <= QOREpsg) t[found++] = tmin;
  if (near(end) && ahead(end) >= -QOREpsg) t[found++] = tmax;
  if (found) return found;

  double x = (p - centre) * u, y = (p - centre) * v;
  if (std::abs(x) < QOREpsg && std::abs(y) < QOREpsg) return 0;
  double param = ParamFrom(tmin, p);
  if (!(param >= tmin && param <= tmax)) return 0;
  t[0] = param;
  return near(EvalPoint(param));
}

int QORMathCircle::Intersect(const QORMathLine& line, double lineMin, double lineMax, double thisMin, double thisMax,
                             double tolerance, double* lineParams, double* thisParams) const {
  QORMathVector d, normal = u ^ v;
  line.GetDirection(d);
  double foot = (centre - line.GetOrigin()) * d;  // all lengths along the line count from the foot of the centre
  QORMathPoint nearest = line.GetOrigin() + foot * d;
  QORMathVector toCentre = centre - nearest;
  double slope = normal * d, height = toCentre * normal;

  double candidates[2] = {};
  int count = 1;
  if ((d ^ normal).SquareNorm() >= QORSquareEpsg) {
    if (std::abs(slope) >= (toCentre.Norm() + 1) * QOREpsg) {
      candidates[0] = height / slope;
    } else if (double square = radius * radius + height * height - toCentre.SquareNorm(); square > 0) {
      candidates[0] = std::sqrt(square);
      candidates[1] = -candidates[0];
      count = 2;
    }
  }

  int found = 0;
  for (int i = 0; i < count; ++i) {
    double along =
        std::max(line.GetScale() * lineMin - foot, std::min(candidates[i], line.GetScale() * lineMax - foot));
    QORMathPoint p = nearest + along * d;
    double t = std::min(thisMax, ParamFrom(thisMin, p));
    if (!(p.SquareDistanceTo(EvalPoint(t)) < tolerance * tolerance)) continue;
    lineParams[found] = (foot + along) / line.GetScale();
    thisParams[found++] = t;
  }
  return found;
}

int QORMathCircle::Intersect(const QORMathCircle& other, double otherMin, double otherMax, double thisMin,
                             double thisMax, double tolerance, double* otherParams, double* thisParams) const {
  QORMathVector n1 = other.u ^ other.v, n2 = u ^ v, between = centre - other.centre, common = n1 ^ n2;
  double distance = between.Norm(), square = common.SquareNorm(), r1 = other.radius, r2 = radius;

  // Where the circles can meet: a point, and half of the chord between two of them.
  QORMathPoint middle = other.centre;
  QORMathVector chord;
  int count = 2;
  if (square >= QOREpsg) {  // on the common line of their planes
    double height = between * n2, half = (r1 * r1 - height * height * n2.SquareNorm() / square) / square;
    if (half < 0) return 0;
    middle = middle - height / square * (n1 ^ common);
    chord = std::sqrt(half) * common;
    if (std::sqrt(half) < QOREpsg) count = 1;
  } else if (distance <= QOREpsg) {
    return 0;
  } else if (std::abs(distance - r1 - r2) < tolerance) {  // they touch from outside
    middle = middle + r1 / distance * between;
    count = 1;
  } else {
    double share = ((r1 * r1 - r2 * r2) / (distance * distance) + 1) / 2;
    double half = r1 * r1 - share * share * distance * distance;
    middle = middle + share * between;
    if (half >= QOREpsg) chord = std::sqrt(half) / distance * (n1 ^ between);
  }

  int found = 0;
  for (int i = 0; i < count; ++i) {
    QORMathPoint p = i == 0 ? middle + chord : middle - chord;
    double o = std::min(otherMax, other.ParamFrom(otherMin, p)), t = std::min(thisMax, ParamFrom(thisMin, p));
    if (!(other.EvalPoint(o).SquareDistanceTo(EvalPoint(t)) < tolerance * tolerance)) continue;
    otherParams[found] = o;
    thisParams[found++] = t;
  }
  return found;
}

void QORMathCircle::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  s << "Center    = ";
  centre.Dump(&s);
  s << "Radius    = " << radius << '\n';
  s << "FirstDir  = ";
  u.Dump(&s);
  s << "SecondDir = ";
  v.Dump(&s);
}

int Intersect(const QORMathLine& line, const QORMathCircle& circle, double lineMin, double lineMax, double circleMin,
              double circleMax, double tolerance, double* lineParams, double* circleParams) {
  return circle.Intersect(line, lineMin, lineMax, circleMin, circleMax, tolerance, lineParams, circleParams);
}

int Intersect(const QORMathCircle& c1, const QORMathCircle& c2, double c1Min, double c1Max, double c2Min, double c2Max,
              double tolerance, double* c1Params, double* c2Params) {
  return c2.Intersect(c1, c1Min, c1Max, c2Min, c2Max, tolerance, c1Params, c2Params);
}
