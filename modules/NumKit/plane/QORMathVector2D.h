#pragma once
// A free vector of the plane.
#include <cmath>
#include <iosfwd>

#include "NumKit/QORMathConstants.h"

class QORMathVector2D {
 public:
  constexpr QORMathVector2D() = default;

  constexpr QORMathVector2D(double x, double y) : x(x), y(y) {}

  constexpr explicit QORMathVector2D(const double* coords) { SetCoord(coords); }

  constexpr double GetX() const { return x; }

  constexpr double GetY() const { return y; }

  constexpr void GetCoord(double& first, double& second) const {
    first = x;
    second = y;
  }

  constexpr void GetCoord(double* coords) const { GetCoord(coords[0], coords[1]); }

  constexpr void SetX(double value) { x = value; }

  constexpr void SetY(double value) { y = value; }

  constexpr void SetCoord(double first, double second) {
    x = first;
    y = second;
  }

  constexpr void SetCoord(const double* coords) { SetCoord(coords[0], coords[1]); }

  constexpr double SquareNorm() const { return x * x + y * y; }

  double Norm() const { return std::sqrt(SquareNorm()); }

  constexpr void Normalize() {  // a null vector stays null
    double square = SquareNorm();
    if (std::abs(square - 1) >= QOREpsilon && square != 0) *this = *this * (1 / std::sqrt(square));
  }

  // Counter-clockwise to the other vector, in (-pi, pi]; 0 when either is null.
  double GetAngleTo(const QORMathVector2D& other) const;

  double AngleTo(const QORMathVector2D& other) const { return GetAngleTo(other) * QORRadianToDegree; }

  // A null vector is parallel and orthogonal to every other.
  bool IsParallel(const QORMathVector2D& other) const;
  bool IsOrthogonal(const QORMathVector2D& other) const;
  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  friend constexpr QORMathVector2D operator+(const QORMathVector2D& u, const QORMathVector2D& v) {
    return {u.x + v.x, u.y + v.y};
  }

  friend constexpr QORMathVector2D operator-(const QORMathVector2D& u, const QORMathVector2D& v) {
    return {u.x - v.x, u.y - v.y};
  }

  friend constexpr QORMathVector2D operator-(const QORMathVector2D& v) { return {-v.x, -v.y}; }

  friend constexpr QORMathVector2D operator*(double k, const QORMathVector2D& v) { return {k * v.x, k * v.y}; }

  friend constexpr QORMathVector2D operator*(const QORMathVector2D& v, double k) { return k * v; }

  friend constexpr QORMathVector2D operator/(const QORMathVector2D& v, double k) { return {v.x / k, v.y / k}; }

  friend constexpr double operator*(const QORMathVector2D& u, const QORMathVector2D& v) {  // dot product
    return u.x * v.x + u.y * v.y;
  }

  friend constexpr double operator^(const QORMathVector2D& u, const QORMathVector2D& v) {  // cross product
    return u.x * v.y - u.y * v.x;
  }

 private:
  double x = 0, y = 0;
};

std::ostream& operator<<(std::ostream&, const QORMathVector2D&);
