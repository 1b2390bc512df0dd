#pragma once
// A position in the plane.
#include "NumKit/plane/QORMathVector2D.h"

class QORMathPoint2D {
 public:
  constexpr QORMathPoint2D() = default;

  constexpr QORMathPoint2D(double x, double y) : x(x), y(y) {}

  constexpr explicit QORMathPoint2D(const double* coords) { SetCoord(coords); }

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

  constexpr void SetCoord(const double* coords) {  // null: the origin
    *this = coords ? QORMathPoint2D(coords[0], coords[1]) : QORMathPoint2D();
  }

  double DistanceTo(const QORMathPoint2D& other) const { return (other - *this).Norm(); }

  constexpr double SquareDistanceTo(const QORMathPoint2D& other) const { return (other - *this).SquareNorm(); }

  void Dump(std::ostream* stream = nullptr) const { QORMathVector2D(x, y).Dump(stream); }  // null: standard output

  friend constexpr QORMathPoint2D operator+(const QORMathPoint2D& p, const QORMathVector2D& v) {
    return {p.x + v.GetX(), p.y + v.GetY()};
  }

  friend constexpr QORMathPoint2D operator-(const QORMathPoint2D& p, const QORMathVector2D& v) {
    return {p.x - v.GetX(), p.y - v.GetY()};
  }

  friend constexpr QORMathVector2D operator-(const QORMathPoint2D& p, const QORMathPoint2D& q) {
    return {p.x - q.x, p.y - q.y};
  }

  // Sums and multiples make barycentres: (p + q) / 2 is the middle.
  friend constexpr QORMathPoint2D operator+(const QORMathPoint2D& p, const QORMathPoint2D& q) {
    return {p.x + q.x, p.y + q.y};
  }

  friend constexpr QORMathPoint2D operator*(const QORMathPoint2D& p, double k) { return {p.x * k, p.y * k}; }

  friend constexpr QORMathPoint2D operator/(const QORMathPoint2D& p, double k) { return {p.x / k, p.y / k}; }

 private:
  double x = 0, y = 0;
};

inline constexpr QORMathPoint2D QORMathO2D;
