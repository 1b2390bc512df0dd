#pragma once
// A unit direction of the plane in single precision, as displays keep it.
#include "NumKit/plane/QORMathDirection2D.h"
#include "NumKit/plane/QORMathPoint2Df.h"
#include "NumKit/plane/QORMathVector2Df.h"

class QORMathDirection2Df {
 public:
  QORMathDirection2Df(float x = 1, float y = 0) : x(x), y(y) { Normalize(); }

  explicit QORMathDirection2Df(const float* coords) : QORMathDirection2Df(coords[0], coords[1]) {}

  QORMathDirection2Df(const QORMathPoint2Df& from, const QORMathPoint2Df& to) : QORMathDirection2Df(to - from) {}

  QORMathDirection2Df(const QORMathVector2Df& v) : QORMathDirection2Df(v.x, v.y) {}

  // Only rounded, whereas a copy is normalised again.
  explicit QORMathDirection2Df(const QORMathDirection2D& d) {
    double coords[2];
    d.GetCoord(coords);
    x = float(coords[0]);
    y = float(coords[1]);
  }

  QORMathDirection2Df(const QORMathDirection2Df& other) : QORMathDirection2Df(other.x, other.y) {}

  QORMathDirection2Df& operator=(const QORMathDirection2Df&) = default;

  void Normalize() {
    QORMathVector2Df v(x, y);
    v.Normalize();
    x = v.x;
    y = v.y;
  }

  void Dump(std::ostream* stream = nullptr) const { QORMathVector2D(x, y).Dump(stream); }  // null: standard output

  friend float operator*(const QORMathDirection2Df& d, const QORMathVector2Df& v) { return QORMathVector2Df(d) * v; }

  friend float operator^(const QORMathDirection2Df& d, const QORMathVector2Df& v) { return QORMathVector2Df(d) ^ v; }

  float x, y;
};

constexpr QORMathVector2Df::QORMathVector2Df(const QORMathDirection2Df& d) : x(d.x), y(d.y) {}
