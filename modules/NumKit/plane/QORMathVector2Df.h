#pragma once
// A vector of the plane in single precision, as displays keep it.
#include "NumKit/plane/QORMathVector2D.h"

class QORMathDirection2Df;
class QORMathPoint2Df;

class QORMathVector2Df {
 public:
  constexpr QORMathVector2Df(float x = 1, float y = 0) : x(x), y(y) {}  // unlike QORMathVector2D

  constexpr explicit QORMathVector2Df(const QORMathVector2D& v) : x(float(v.GetX())), y(float(v.GetY())) {}

  constexpr explicit QORMathVector2Df(const float* coords) : x(coords[0]), y(coords[1]) {}

  constexpr QORMathVector2Df(const QORMathPoint2Df& from, const QORMathPoint2Df& to);
  constexpr QORMathVector2Df(const QORMathDirection2Df&);

  float Norm() const { return float(Wide().Norm()); }

  void Normalize();                                     // a null vector becomes (1, 0)
  double AngleTo(const QORMathVector2Df& other) const;  // counter-clockwise, radians in (-pi, pi]

  void Dump(std::ostream* stream = nullptr) const { Wide().Dump(stream); }  // null: the standard output

  friend constexpr QORMathVector2Df operator+(const QORMathVector2Df& u, const QORMathVector2Df& v) {
    return {u.x + v.x, u.y + v.y};
  }

  friend constexpr QORMathVector2Df operator-(const QORMathVector2Df& u, const QORMathVector2Df& v) {
    return {u.x - v.x, u.y - v.y};
  }

  friend constexpr QORMathVector2Df operator*(float k, const QORMathVector2Df& v) { return {k * v.x, k * v.y}; }

  friend constexpr QORMathVector2Df operator*(const QORMathVector2Df& v, float k) { return k * v; }

  friend constexpr QORMathVector2Df operator/(const QORMathVector2Df& v, float k) { return {v.x / k, v.y / k}; }

  friend constexpr float operator*(const QORMathVector2Df& u, const QORMathVector2Df& v) {  // dot product
    return float(u.Wide() * v.Wide());
  }

  friend constexpr float operator^(const QORMathVector2Df& u, const QORMathVector2Df& v) {  // cross product
    return float(u.Wide() ^ v.Wide());
  }

  float x, y;

 private:
  constexpr QORMathVector2D Wide() const { return {x, y}; }
};

inline constexpr QORMathVector2Df QORMathNullVector2Df(0, 0), QORMathVectorX(1, 0), QORMathVectorY(0, 1);
