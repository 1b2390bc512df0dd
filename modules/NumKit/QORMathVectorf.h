#pragma once
// A vector in single precision, as displays keep it. Sums and products are made in double precision, then rounded.
#include "NumKit/QORMathVector.h"

class QORMathDirectionf;
class QORMathPointf;

class QORMathVectorf {
 public:
  constexpr QORMathVectorf(float x = 1, float y = 0, float z = 0) : x(x), y(y), z(z) {}  // unlike QORMathVector

  constexpr explicit QORMathVectorf(const QORMathVector& v)
      : x(float(v.GetX())), y(float(v.GetY())), z(float(v.GetZ())) {}

  constexpr explicit QORMathVectorf(const float* coords) : x(coords[0]), y(coords[1]), z(coords[2]) {}

  constexpr QORMathVectorf(const QORMathPointf& from, const QORMathPointf& to);
  constexpr QORMathVectorf(const QORMathDirectionf&);

  constexpr void GetValue(QORMathVector& out) const { out = Wide(); }

  float Norm() const { return float(Wide().Norm()); }

  void Normalize();  // a null vector becomes (1, 0, 0)

  // Radians: in [0, pi], or in (0, 2 pi] when a reference tells the side. 0 when either vector is null.
  double AngleTo(const QORMathVectorf& other) const;
  double AngleTo(const QORMathVectorf& other, const QORMathVectorf& reference) const;
  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  friend constexpr QORMathVectorf operator+(const QORMathVectorf& u, const QORMathVectorf& v) {
    return {u.x + v.x, u.y + v.y, u.z + v.z};
  }

  friend constexpr QORMathVectorf operator-(const QORMathVectorf& u, const QORMathVectorf& v) {
    return {u.x - v.x, u.y - v.y, u.z - v.z};
  }

  friend constexpr QORMathVectorf operator-(const QORMathVectorf& v) { return {-v.x, -v.y, -v.z}; }

  friend constexpr QORMathVectorf operator*(float k, const QORMathVectorf& v) { return {k * v.x, k * v.y, k * v.z}; }

  friend constexpr QORMathVectorf operator*(const QORMathVectorf& v, float k) { return k * v; }

  friend constexpr QORMathVectorf operator/(const QORMathVectorf& v, float k) { return {v.x / k, v.y / k, v.z / k}; }

  friend constexpr float operator*(const QORMathVectorf& u, const QORMathVectorf& v) {  // dot product
    return float(u.Wide() * v.Wide());
  }

  friend constexpr QORMathVectorf operator^(const QORMathVectorf& u, const QORMathVectorf& v) {  // cross product
    return QORMathVectorf(u.Wide() ^ v.Wide());
  }

  float x, y, z;

 private:
  constexpr QORMathVector Wide() const { return {x, y, z}; }
};

inline constexpr QORMathVectorf QORMathNullVectorf(0, 0, 0), QORMathVectorIf(1, 0, 0), QORMathVectorJf(0, 1, 0),
    QORMathVectorKf(0, 0, 1);
