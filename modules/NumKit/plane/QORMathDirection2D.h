#pragma once
// A direction of the plane, kept at unit length; out of nothing it becomes (1, 0).
#include "NumKit/plane/QORMathVector2D.h"

class QORMathDirection2D {
 public:
  constexpr QORMathDirection2D() = default;

  constexpr QORMathDirection2D(double x, double y) { SetCoord(x, y); }

  constexpr explicit QORMathDirection2D(const QORMathVector2D& v) { SetCoord(v.GetX(), v.GetY()); }

  constexpr void GetCoord(double& first, double& second) const {
    first = x;
    second = y;
  }

  constexpr void GetCoord(double* coords) const { GetCoord(coords[0], coords[1]); }

  constexpr void SetCoord(double first, double second) {
    double square = first * first + second * second, length = square == 1 ? 1 : std::sqrt(square);
    x = length == 0 ? 1 : first / length;
    y = length == 0 ? 0 : second / length;
  }

  constexpr void SetCoord(const double* coords) { SetCoord(coords[0], coords[1]); }

  constexpr void SetX(double value) { SetCoord(value, y); }

  constexpr void SetY(double value) { SetCoord(x, value); }

  friend constexpr QORMathDirection2D operator-(const QORMathDirection2D& d) { return {-d.x, -d.y}; }

  friend constexpr QORMathVector2D operator*(double k, const QORMathDirection2D& d) { return {k * d.x, k * d.y}; }

 private:
  double x = 1, y = 0;
};

inline constexpr QORMathDirection2D QORMathI2D(1, 0), QORMathJ2D(0, 1);
