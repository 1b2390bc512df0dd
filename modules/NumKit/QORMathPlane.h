#pragma once
// A plane with parameters: P(u, v) = origin + u * first + v * second, two orthonormal directions.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"

class QORMathBox;
class QORMathLine;

class QORMathPlane {
 public:
  constexpr QORMathPlane() = default;  // the plane z = 0

  // Orthogonal directions are kept, otherwise the second one is turned. Raises ColinearDirections.
  constexpr QORMathPlane(const QORMathPoint& o, const QORMathVector& u, const QORMathVector& v)
      : first(u), second(v), origin(o) {
    first.Normalize();
    second.Normalize();
    if (!(std::abs(first * second) < QOREpsilon)) SetDirections(u, v);
  }

  QORMathPlane(const QORMathPoint& o, const QORMathVector& normal);
  QORMathPlane(const QORMathPoint& p1, const QORMathPoint& p2, const QORMathPoint& p3);  // raises ColinearDirections

  QORMathPoint GetOrigin() const { return origin; }

  void GetOrigin(QORMathPoint& out) const { out = origin; }

  void SetOrigin(const QORMathPoint& value) { origin = value; }

  QORMathDirection GetFirstDirection() const { return first; }

  QORMathDirection GetSecondDirection() const { return second; }

  void GetFirstDirection(QORMathVector& out) const { out = first; }

  void GetSecondDirection(QORMathVector& out) const { out = second; }

  void GetDirections(QORMathVector& u, QORMathVector& v) const {
    u = first;
    v = second;
  }

  bool SetDirections(const QORMathVector& u, const QORMathVector& v);  // raises ColinearDirections, else true

  QORMathDirection GetNormal() const { return first ^ second; }

  void GetNormal(QORMathVector& out) const { out = first ^ second; }

  QORMathPoint EvalPoint(double u, double v) const { return origin + (u * first + v * second); }

  void EvalPoint(double u, double v, QORMathPoint& out) const { out = EvalPoint(u, v); }

  double DistanceTo(const QORMathPoint& p) const { return std::abs((p - origin) * (first ^ second)); }

  void Project(const QORMathPoint& p, double& u, double& v) const {
    u = (p - origin) * first;
    v = (p - origin) * second;
  }

  void Project(const QORMathPoint& p, QORMathPoint& projection) const {
    projection = EvalPoint((p - origin) * first, (p - origin) * second);
  }

  // 1 when they meet, 0 when they are parallel and apart, 2 when one lies in the other.
  int Intersect(const QORMathLine& line, double& t, double& u, double& v) const;
  int Intersect(const QORMathPlane& other, QORMathLine& line) const;
  int Cross(const QORMathBox&) const;

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

 private:
  QORMathVector first{1, 0, 0}, second{0, 1, 0};
  QORMathPoint origin;
};

inline constexpr QORMathPlane QORMathOIJ, QORMathOJK(QORMathO, QORMathJ, QORMathK),
    QORMathOKI(QORMathO, QORMathK, QORMathI);

double Distance(const QORMathPoint&, const QORMathPlane&);
QORMathPoint Projection(const QORMathPoint&, const QORMathPlane&);
void Projection(const QORMathPoint&, const QORMathPlane&, double& u, double& v);
int Intersect(const QORMathLine&, const QORMathPlane&, double& t, double& u, double& v);
int Intersect(const QORMathPlane&, const QORMathLine&, double& u, double& v, double& t);
int Intersect(const QORMathPlane&, const QORMathPlane&, QORMathLine& line);

std::ostream& operator<<(std::ostream&, const QORMathPlane&);
