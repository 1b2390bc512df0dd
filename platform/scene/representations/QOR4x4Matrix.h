#pragma once
// Where a bag stands in what holds it: the images of the three axes, then that of the origin.
#include "NumKit/QORMathPointf.h"
#include "NumKit/QORMathVectorf.h"

class QORMathTransformation;

class QOR4x4Matrix {
 public:
  QOR4x4Matrix() = default;  // the identity

  QOR4x4Matrix(const QORMathVectorf& x, const QORMathVectorf& y, const QORMathVectorf& z, const QORMathPointf& origin)
      : axes{x, y, z}, origin(origin) {}

  explicit QOR4x4Matrix(const QORMathVectorf& translation) : origin(QORMathOf + translation) {}

  // A rotation about the direction of the vector through the centre, by its length in radians.
  QOR4x4Matrix(const QORMathVectorf& rotation, const QORMathPointf& centre);
  explicit QOR4x4Matrix(const float* rows);  // 16 numbers: a row of four for each axis and for the origin
  explicit QOR4x4Matrix(const QORMathTransformation&);

  void GetComponents(QORMathVectorf& x, QORMathVectorf& y, QORMathVectorf& z, QORMathVectorf& translation) const;

  const QORMathVectorf& GetAxis(int axis) const { return axes[axis]; }  // 0 to 2

  const QORMathPointf& GetOrigin() const { return origin; }

  QORMathPointf multiply(const QORMathPointf& p) const { return origin + multiply(p - QORMathOf); }

  QORMathVectorf multiply(const QORMathVectorf& v) const {
    auto sum = [&](auto part) { return axes[0].*part * v.x + axes[1].*part * v.y + axes[2].*part * v.z; };
    return {sum(&QORMathVectorf::x), sum(&QORMathVectorf::y), sum(&QORMathVectorf::z)};
  }

  friend QORMathPointf operator*(const QOR4x4Matrix& m, const QORMathPointf& p) { return m.multiply(p); }

  friend QORMathVectorf operator*(const QOR4x4Matrix& m, const QORMathVectorf& v) { return m.multiply(v); }

  // The second one is applied first.
  friend QOR4x4Matrix operator*(const QOR4x4Matrix& a, const QOR4x4Matrix& b) {
    return {a * b.axes[0], a * b.axes[1], a * b.axes[2], a * b.origin};
  }

 private:
  QORMathVectorf axes[3] = {QORMathVectorIf, QORMathVectorJf, QORMathVectorKf};
  QORMathPointf origin;
};
