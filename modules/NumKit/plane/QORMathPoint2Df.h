#pragma once
// A position in the plane in single precision, as displays keep it.
#include "NumKit/plane/QORMathPoint2D.h"
#include "NumKit/plane/QORMathVector2Df.h"

class QORMathPoint2Df {
 public:
  constexpr QORMathPoint2Df(float x = 0, float y = 0) : x(x), y(y) {}

  constexpr explicit QORMathPoint2Df(const QORMathPoint2D& p) : x(float(p.GetX())), y(float(p.GetY())) {}

  constexpr explicit QORMathPoint2Df(const float* coords) : x(coords[0]), y(coords[1]) {}

  float DistanceTo(const QORMathPoint2Df& other) const { return (other - *this).Norm(); }

  float DistanceL1To(const QORMathPoint2Df& other) const {
    return float(std::abs(double(other.x) - x) + std::abs(double(other.y) - y));
  }

  // This point takes the smaller, or the greater, of each two coordinates.
  void GetMinimum(const QORMathPoint2Df& other) { *this = {std::fmin(x, other.x), std::fmin(y, other.y)}; }

  void GetMaximum(const QORMathPoint2Df& other) { *this = {std::fmax(x, other.x), std::fmax(y, other.y)}; }

  void Dump(std::ostream* stream = nullptr) const { QORMathVector2D(x, y).Dump(stream); }  // null: standard output

  friend constexpr QORMathPoint2Df operator+(const QORMathPoint2Df& p, const QORMathVector2Df& v) {
    return {p.x + v.x, p.y + v.y};
  }

  friend constexpr QORMathPoint2Df operator+(const QORMathVector2Df& v, const QORMathPoint2Df& p) { return p + v; }

  friend constexpr QORMathVector2Df operator-(const QORMathPoint2Df& p, const QORMathPoint2Df& q) { return {q, p}; }

  float x, y;
};

constexpr QORMathVector2Df::QORMathVector2Df(const QORMathPoint2Df& from, const QORMathPoint2Df& to)
    : x(to.x - from.x), y(to.y - from.y) {}
