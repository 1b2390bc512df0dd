#include "NumKit/QORMathPlane.h"

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathErrors.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/dump.h"

QORMathPlane::QORMathPlane(const QORMathPoint& o, const QORMathVector& normal) : origin(o) {
  QORMathVector n = normal;
  n.Normalize();
  second = n ^ QORMathI;
  if (second.SquareNorm() < QORSquareEpsilon) second = n ^ QORMathJ;
  second.Normalize();
  first = second ^ n;
  first.Normalize();
}

QORMathPlane::QORMathPlane(const QORMathPoint& p1, const QORMathPoint& p2, const QORMathPoint& p3) : origin(p1) {
  SetDirections(QORMathDirection(p2 - p1), QORMathDirection(p3 - p1));
}

bool QORMathPlane::SetDirections(const QORMathVector& u, const QORMathVector& v) {
  QORMathVector along = u, across = v;
  along.Normalize();
  across.Normalize();
  QORMathVector normal = along ^ across;
  if (normal.SquareNorm() < QORSquareEpsilon) qor::Raise(new QORMathInputError(QORMathInputError::ColinearDirections));
  first = along;
  second = normal ^ along;
  second.Normalize();
  return true;
}

int QORMathPlane::Intersect(const QORMathLine& line, double& t, double& u, double& v) const {
  QORMathVector direction, normal = first ^ second, between = line.GetOrigin() - origin;
  line.GetDirection(direction);
  t = 0;
  u = 0;
  v = 0;
  double slope = normal * direction, height = normal * between;
  if (!(std::abs(slope) >= QOREpsilon)) return std::abs(height) >= QOREpsg ? 0 : 2;
  t = -height / slope / line.GetScale();
  u = (second ^ direction) * between / slope;
  v = (direction ^ first) * between / slope;
  return 1;
}

int QORMathPlane::Intersect(const QORMathPlane& other, QORMathLine& line) const {
  QORMathVector n1 = GetNormal(), n2 = other.GetNormal();
  line = QORMathLine();
  if (n1.IsParallel(n2)) return std::abs((origin - other.origin) * n1) >= QOREpsg ? 0 : 2;

  // The origin is the point of both planes that is nearest to the origin of space.
  QORMathVector along = n1 ^ n2;
  double h1 = (origin - QORMathO) * n1, h2 = (other.origin - QORMathO) * n2;
  QORMathVector nearest = (h1 * (n2 ^ along) + h2 * (along ^ n1)) / along.SquareNorm();
  line.SetOrigin(QORMathO + nearest);
  line.SetDirection(QORMathDirection(along));
  return 1;
}

int QORMathPlane::Cross(const QORMathBox& box) const { return box.IsIntersecting(*this); }

void QORMathPlane::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  s << "Origin    = ";
  origin.Dump(&s);
  s << "FirstDir  = ";
  first.Dump(&s);
  s << "SecondDir = ";
  second.Dump(&s);
}

std::ostream& operator<<(std::ostream& s, const QORMathPlane& plane) {
  QORMathVector first, second;
  plane.GetDirections(first, second);
  return s << "(Origin=" << plane.GetOrigin() << ", FirstDir=" << first << ", SecondDir=" << second << ")";
}

double Distance(const QORMathPoint& p, const QORMathPlane& plane) { return plane.DistanceTo(p); }

QORMathPoint Projection(const QORMathPoint& p, const QORMathPlane& plane) {
  QORMathPoint projection;
  plane.Project(p, projection);
  return projection;
}

void Projection(const QORMathPoint& p, const QORMathPlane& plane, double& u, double& v) { plane.Project(p, u, v); }

int Intersect(const QORMathLine& line, const QORMathPlane& plane, double& t, double& u, double& v) {
  return plane.Intersect(line, t, u, v);
}

int Intersect(const QORMathPlane& plane, const QORMathLine& line, double& u, double& v, double& t) {
  return plane.Intersect(line, t, u, v);
}

int Intersect(const QORMathPlane& p1, const QORMathPlane& p2, QORMathLine& line) { return p1.Intersect(p2, line); }
