#pragma once
// A position in space.
#include "NumKit/QORMathVector.h"

class QORMathPoint {
 public:
  constexpr QORMathPoint() = default;

  constexpr QORMathPoint(double x, double y, double z) : x(x), y(y), z(z) {}

  constexpr explicit QORMathPoint(const double* coords) {
    if (coords) SetCoord(coords);
  }

  constexpr double GetX() const { return x; }

  constexpr double GetY() const { return y; }

  constexpr double GetZ() const { return z; }

  void GetCoord(double& first, double& second, double& third) const {
    first = x;
    second = y;
    third = z;
  }

  void GetCoord(double* coords) const { GetCoord(coords[0], coords[1], coords[2]); }

  constexpr void SetX(double value) { x = value; }

  constexpr void SetY(double value) { y = value; }

  constexpr void SetZ(double value) { z = value; }

  constexpr void SetCoord(double first, double second, double third) {
    x = first;
    y = second;
    z = third;
  }

  constexpr void SetCoord(const double* coords) { SetCoord(coords[0], coords[1], coords[2]); }

  // Spherical: distance to the origin, angle in the plane z = 0, height above it. Cylindrical: about the z axis.
  void GetSphericalCoord(double& rho, double& theta, double& phi) const;
  void SetSphericalCoord(double rho, double theta, double phi);
  void GetCylindricalCoord(double& r, double& theta, double& height) const;
  void SetCylindricalCoord(double r, double theta, double height);

  double DistanceTo(const QORMathPoint& other) const { return (other - *this).Norm(); }

  constexpr double SquareDistanceTo(const QORMathPoint& other) const { return (other - *this).SquareNorm(); }

  // Measures to the nearest of at least one point, and tells its index from 0: the first of equally near ones.
  double DistanceTo(const QORMathPoint* points, int count, int& index) const;
  double DistanceTo(const QORMathPoint* points, long count, long& index) const;

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  friend constexpr QORMathPoint operator+(const QORMathPoint& p, const QORMathVector& v) {
    return {p.x + v.GetX(), p.y + v.GetY(), p.z + v.GetZ()};
  }

  friend constexpr QORMathPoint operator-(const QORMathPoint& p, const QORMathVector& v) {
    return {p.x - v.GetX(), p.y - v.GetY(), p.z - v.GetZ()};
  }

  friend constexpr QORMathVector operator-(const QORMathPoint& p, const QORMathPoint& q) {
    return {p.x - q.x, p.y - q.y, p.z - q.z};
  }

  // Sums and multiples make barycentres: (p + q) / 2 is the middle.
  friend constexpr QORMathPoint operator+(const QORMathPoint& p, const QORMathPoint& q) {
    return {p.x + q.x, p.y + q.y, p.z + q.z};
  }

  friend constexpr QORMathPoint operator*(double k, const QORMathPoint& p) { return {k * p.x, k * p.y, k * p.z}; }

  friend constexpr QORMathPoint operator/(const QORMathPoint& p, double k) { return {p.x / k, p.y / k, p.z / k}; }

  // Equal within the numerical zero, on the scale of the first point's coordinates.
  friend bool operator==(const QORMathPoint& p, const QORMathPoint& q);

 private:
  double x = 0, y = 0, z = 0;
};

inline constexpr QORMathPoint QORMathO;

// Smallest distance between two arrays of at least one point each, and the indices of the first such pair.
double QORMathDistancePtsPts(const QORMathPoint* p, long np, const QORMathPoint* q, long nq, long& ip, long& iq);

std::ostream& operator<<(std::ostream&, const QORMathPoint&);
