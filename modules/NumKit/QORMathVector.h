#pragma once
// A free vector of space.
#include <cmath>
#include <iosfwd>

#include "NumKit/QORMathConstants.h"

class QORMathVector {
 public:
  constexpr QORMathVector() = default;

  constexpr QORMathVector(double x, double y, double z) : x(x), y(y), z(z) {}

  constexpr explicit QORMathVector(const double* coords) {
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

  // Spherical: length, angle in the plane z = 0, height above it. Cylindrical: distance to the z axis, angle, height.
  void GetSphericalCoord(double& rho, double& theta, double& phi) const;
  void SetSphericalCoord(double rho, double theta, double phi);
  void GetCylindricalCoord(double& r, double& theta, double& height) const;
  void SetCylindricalCoord(double r, double theta, double height);

  constexpr double SquareNorm() const { return x * x + y * y + z * z; }

  double Norm() const { return std::sqrt(SquareNorm()); }

  // A null vector stays null, and one that is already of unit length keeps every bit.
  constexpr void Normalize() {
    double square = SquareNorm();
    if (std::abs(square - 1) >= QOREpsilon && square != 0) *this = *this * (1 / std::sqrt(square));
  }

  // Radians: in [0, pi], or in [0, 2 pi) when a reference tells the side. 0 when either vector is null.
  double GetAngleTo(const QORMathVector& other) const;
  double GetAngleTo(const QORMathVector& other, const QORMathVector& reference) const;

  // The same in degrees.
  double AngleTo(const QORMathVector& other) const { return GetAngleTo(other) * QORRadianToDegree; }

  double AngleTo(const QORMathVector& other, const QORMathVector& reference) const {
    return GetAngleTo(other, reference) * QORRadianToDegree;
  }

  // A null or negligible vector is parallel and orthogonal to every other.
  bool IsParallel(const QORMathVector& other) const;
  bool IsOrthogonal(const QORMathVector& other) const;

  void OrthoComponents(const QORMathVector& reference, QORMathVector& along, QORMathVector& across) const;
  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  friend constexpr QORMathVector operator+(const QORMathVector& u, const QORMathVector& v) {
    return {u.x + v.x, u.y + v.y, u.z + v.z};
  }

  friend constexpr QORMathVector operator-(const QORMathVector& u, const QORMathVector& v) {
    return {u.x - v.x, u.y - v.y, u.z - v.z};
  }

  friend constexpr QORMathVector operator-(const QORMathVector& v) { return {-v.x, -v.y, -v.z}; }

  friend constexpr QORMathVector operator*(double k, const QORMathVector& v) { return {k * v.x, k * v.y, k * v.z}; }

  friend constexpr QORMathVector operator*(const QORMathVector& v, double k) { return k * v; }

  friend constexpr QORMathVector operator/(const QORMathVector& v, double k) { return 1 / k * v; }

  friend constexpr double operator*(const QORMathVector& u, const QORMathVector& v) {  // dot product
    return u.x * v.x + u.y * v.y + u.z * v.z;
  }

  friend constexpr QORMathVector operator^(const QORMathVector& u, const QORMathVector& v) {  // cross product
    return {u.y * v.z - u.z * v.y, u.z * v.x - u.x * v.z, u.x * v.y - u.y * v.x};
  }

 private:
  double x = 0, y = 0, z = 0;
};

std::ostream& operator<<(std::ostream&, const QORMathVector&);
