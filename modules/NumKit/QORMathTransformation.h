#pragma once
// An affine map of space: a linear part, then a translation.
#include "NumKit/QORMath3x3Matrix.h"
#include "NumKit/QORMathPoint.h"

class QORMathAxis;
class QORMathLine;
class QORMathPlane;

class QORMathTransformation {
 public:
  constexpr QORMathTransformation() = default;  // the identity

  constexpr QORMathTransformation(const QORMath3x3Matrix& matrix, const QORMathVector& vector)
      : matrix(matrix), vector(vector) {}

  constexpr explicit QORMathTransformation(const QORMathVector& translation) : vector(translation) {}

  QORMathTransformation(const QORMathPoint& centre, double ratio);                // homothety
  QORMathTransformation(const QORMathPoint& point, const QORMathVector& normal);  // mirror in the plane through point
  explicit QORMathTransformation(const QORMathPlane& mirror);                     // mirror
  QORMathTransformation(const QORMathPlane& plane, double ratio);                 // stretches along the normal
  QORMathTransformation(const double& radians, const QORMathLine& axis);          // rotation
  QORMathTransformation(const QORMathLine& axis, const double& degrees);          // rotation
  QORMathTransformation(const QORMathAxis& axis, const double* ratios);           // stretches along three directions
  // Changes coordinates: carries the canonical frame onto `to`, or `from` onto it, when the other one is canonical.
  QORMathTransformation(const QORMathAxis& from, const QORMathAxis& to);
  // Between two isometries: the first at s = 0, the second at s = 1. Raises BadTransformationType.
  QORMathTransformation(double s, const QORMathTransformation& first, const QORMathTransformation& second);

  QORMathTransformation(const double* coefs, long count) { SetCoef(coefs, count); }

  QORMath3x3Matrix GetMatrix() const { return matrix; }

  void GetMatrix(QORMath3x3Matrix& out) const { out = matrix; }

  void SetMatrix(const QORMath3x3Matrix& value) { matrix = value; }

  QORMathVector GetVector() const { return vector; }

  void GetVector(QORMathVector& out) const { out = vector; }

  void SetVector(const QORMathVector& value) { vector = value; }

  // 12 coefficients: the columns of the matrix, then the translation. 16: the same as a 4x4 matrix, column by column.
  // Any other count raises InvalidDimension.
  void GetCoef(double* coefs, long count) const;
  void SetCoef(const double* coefs, long count);

  bool IsIdentity() const;

  bool IsIsometry() const { return matrix.IsIsometry(); }

  bool IsSimilitude() const { return matrix.IsScaling(); }

  bool IsSimilitude(double& ratio) const;                     // a negative ratio reverses the orientation
  bool IsScaling(QORMathPoint& centre, double& ratio) const;  // a homothety
  bool IsReflection(QORMathPlane& plane) const;               // a mirror
  bool IsRotation(double& radians, QORMathLine& axis, double tolerance) const;
  bool IsRotation(QORMathLine& axis, double& degrees) const;

  QORMathTransformation Inverse() const;               // raises NulDeterminant
  bool Inverse(QORMathTransformation& inverse) const;  // false: singular, and nothing is written

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  friend constexpr QORMathPoint operator*(const QORMathTransformation& t, const QORMathPoint& p) {
    return QORMathO + (t.matrix * (p - QORMathO) + t.vector);
  }

  friend constexpr QORMathVector operator*(const QORMathTransformation& t, const QORMathVector& v) {
    return t.matrix * v;
  }

  // The second one is applied first.
  friend QORMathTransformation operator*(const QORMathTransformation& a, const QORMathTransformation& b) {
    return {a.matrix * b.matrix, a.matrix * b.vector + a.vector};
  }

 private:
  QORMath3x3Matrix matrix;
  QORMathVector vector;
};

QORMathLine operator*(const QORMathTransformation&, const QORMathLine&);
QORMathPlane operator*(const QORMathTransformation&, const QORMathPlane&);
QORMathAxis operator*(const QORMathTransformation&, const QORMathAxis&);  // raises ColinearDirections
