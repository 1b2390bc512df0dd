#include "NumKit/QORMathPoint.h"

#include "NumKit/dump.h"

void QORMathPoint::GetSphericalCoord(double& rho, double& theta, double& phi) const {
  double r, height;
  GetCylindricalCoord(r, theta, height);
  rho = DistanceTo(QORMathO);
  phi = r == 0 && z == 0 ? 0 : std::atan2(z, r);
}

void QORMathPoint::SetSphericalCoord(double rho, double theta, double phi) {
  QORMathVector v;
  v.SetSphericalCoord(rho, theta, phi);
  *this = QORMathO + v;
}

void QORMathPoint::GetCylindricalCoord(double& r, double& theta, double& height) const {
  r = std::sqrt(x * x + y * y);
  theta = x == 0 && y == 0 ? 0 : std::atan2(y, x);
  height = z;
}

void QORMathPoint::SetCylindricalCoord(double r, double theta, double height) {
  QORMathVector v;
  v.SetCylindricalCoord(r, theta, height);
  *this = QORMathO + v;
}

double QORMathDistancePtsPts(const QORMathPoint* p, long np, const QORMathPoint* q, long nq, long& ip, long& iq) {
  double best = p[0].SquareDistanceTo(q[0]);
  ip = 0;
  iq = 0;
  for (long i = 0; i < np; ++i)
    for (long j = 0; j < nq; ++j)
      if (double square = p[i].SquareDistanceTo(q[j]); square < best) {
        best = square;
        ip = i;
        iq = j;
      }
  return std::sqrt(best);
}

double QORMathPoint::DistanceTo(const QORMathPoint* points, long count, long& index) const {
  long self;
  return QORMathDistancePtsPts(this, 1, points, count, self, index);
}

double QORMathPoint::DistanceTo(const QORMathPoint* points, int count, int& index) const {
  long found;
  double distance = DistanceTo(points, long(count), found);
  index = int(found);
  return distance;
}

bool operator==(const QORMathPoint& p, const QORMathPoint& q) {
  auto equal = [](double a, double b) { return std::abs(a - b) < (std::abs(a) + 1) * QOREpsilon; };
  return equal(p.x, q.x) && equal(p.y, q.y) && equal(p.z, q.z);
}

void QORMathPoint::Dump(std::ostream* stream) const { (*this - QORMathO).Dump(stream); }

std::ostream& operator<<(std::ostream& s, const QORMathPoint& p) {
  return s << "( x=" << p.GetX() << ", y=" << p.GetY() << ", z=" << p.GetZ() << " )";
}
