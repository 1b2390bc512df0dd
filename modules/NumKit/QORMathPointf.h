#pragma once
// A position in single precision, as displays keep it.
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathVectorf.h"

class QORMathPointf {
 public:
  constexpr QORMathPointf(float x = 0, float y = 0, float z = 0) : x(x), y(y), z(z) {}

  constexpr explicit QORMathPointf(const QORMathPoint& p)
      : x(float(p.GetX())), y(float(p.GetY())), z(float(p.GetZ())) {}

  constexpr explicit QORMathPointf(const float* coords) : x(coords[0]), y(coords[1]), z(coords[2]) {}

  constexpr void GetValue(QORMathPoint& out) const { out.SetCoord(x, y, z); }

  float DistanceTo(const QORMathPointf& other) const { return (other - *this).Norm(); }

  float DistanceL1To(const QORMathPointf& other) const;
  // This point takes the smaller, or the greater, of each two coordinates.
  void GetMinimum(const QORMathPointf& other);
  void GetMaximum(const QORMathPointf& other);
  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  friend constexpr QORMathPointf operator+(const QORMathPointf& p, const QORMathVectorf& v) {
    return {p.x + v.x, p.y + v.y, p.z + v.z};
  }

  friend constexpr QORMathPointf operator+(const QORMathVectorf& v, const QORMathPointf& p) { return p + v; }

  friend constexpr QORMathPointf operator-(const QORMathPointf& p, const QORMathVectorf& v) {
    return {p.x - v.x, p.y - v.y, p.z - v.z};
  }

  friend constexpr QORMathVectorf operator-(const QORMathPointf& p, const QORMathPointf& q) { return {q, p}; }

  float x, y, z;
};

constexpr QORMathVectorf::QORMathVectorf(const QORMathPointf& from, const QORMathPointf& to)
    : x(to.x - from.x), y(to.y - from.y), z(to.z - from.z) {}

inline constexpr QORMathPointf QORMathOf;
