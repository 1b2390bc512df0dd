#pragma once
// A unit direction in single precision, as displays keep it.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPointf.h"
#include "NumKit/QORMathVectorf.h"

class QORMathDirectionf {
 public:
  QORMathDirectionf(float x = 1, float y = 0, float z = 0) : x(x), y(y), z(z) { Normalize(); }

  explicit QORMathDirectionf(const float* coords) : QORMathDirectionf(coords[0], coords[1], coords[2]) {}

  QORMathDirectionf(const QORMathPointf& from, const QORMathPointf& to) : QORMathDirectionf(to - from) {}

  QORMathDirectionf(const QORMathVectorf& v) : QORMathDirectionf(v.x, v.y, v.z) {}

  // Only rounded, whereas a copy is normalised again.
  explicit QORMathDirectionf(const QORMathDirection& d) : x(float(d.GetX())), y(float(d.GetY())), z(float(d.GetZ())) {}

  QORMathDirectionf(const QORMathDirectionf& other) : QORMathDirectionf(other.x, other.y, other.z) {}

  QORMathDirectionf& operator=(const QORMathDirectionf&) = default;

  void GetValue(QORMathDirection& out) const { out.SetCoord(x, y, z); }

  void Normalize();
  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  friend QORMathDirectionf operator-(const QORMathDirectionf& d) { return {-d.x, -d.y, -d.z}; }

  friend QORMathVectorf operator*(float k, const QORMathDirectionf& d) { return k * QORMathVectorf(d); }

  friend QORMathVectorf operator*(const QORMathDirectionf& d, float k) { return k * d; }

  friend QORMathVectorf operator^(const QORMathDirectionf& d, const QORMathDirectionf& e) {
    return QORMathVectorf(d) ^ QORMathVectorf(e);
  }

  friend QORMathVectorf operator^(const QORMathDirectionf& d, const QORMathVectorf& v) { return QORMathVectorf(d) ^ v; }

  float x, y, z;
};

constexpr QORMathVectorf::QORMathVectorf(const QORMathDirectionf& d) : x(d.x), y(d.y), z(d.z) {}

// In double precision, whatever their names say.
inline constexpr QORMathDirection QORMathIf = QORMathI, QORMathJf = QORMathJ, QORMathKf = QORMathK;
