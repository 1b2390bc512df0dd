#pragma once
// An affine map of the plane: a point P becomes M P + t, a vector v becomes M v.
#include "NumKit/plane/QORMath2x2Matrix.h"
#include "NumKit/plane/QORMathAxis2D.h"
#include "NumKit/plane/QORMathLine2D.h"

class QORMathTransformation2D {
 public:
  QORMathTransformation2D() = default;

  QORMathTransformation2D(const QORMath2x2Matrix& matrix, const QORMathVector2D& vector)
      : matrix(matrix), vector(vector) {}

  // A scaling or rotation about a centre. The order tells the unit of an angle.
  QORMathTransformation2D(double radians, const QORMathPoint2D& center, QORMathTransfoType type);
  QORMathTransformation2D(const QORMathPoint2D& center, double degrees, QORMathTransfoType type);

  explicit QORMathTransformation2D(const QORMathVector2D& translation) : vector(translation) {}

  explicit QORMathTransformation2D(const QORMathLine2D& mirror);
  QORMathTransformation2D(const QORMathAxis2D& from, const QORMathAxis2D& to);
  QORMathTransformation2D(const double* threePoints, const double* theirImages);  // an error when they are on a line

  void SetCoef(const double* coefs);  // first column, second column, translation
  void GetCoef(double* coefs) const;

  QORMath2x2Matrix GetMatrix() const { return matrix; }

  QORMathVector2D GetVector() const { return vector; }

  void GetMatrix(QORMath2x2Matrix& out) const { out = matrix; }

  void GetVector(QORMathVector2D& out) const { out = vector; }

  void SetMatrix(const QORMath2x2Matrix& value) { matrix = value; }

  void SetVector(const QORMathVector2D& value) { vector = value; }

  void SetType(QORMathTransfoType type, double tolerance) { matrix.SetType(type, tolerance); }

  bool IsSimilitude() const { return matrix.IsScaling(); }

  bool IsSimilitude(double& ratio) const;  // negative when it turns the plane over
  bool IsScaling(QORMathPoint2D& center, double& ratio) const;

  bool IsIsometry() const { return matrix.IsIsometry(); }

  bool IsDirect() const { return matrix.IsDirect(); }

  bool IsRotation(double& radians, QORMathPoint2D& center) const;
  bool IsRotation(QORMathPoint2D& center, double& degrees) const;

  int Inverse(QORMathTransformation2D& out) const;  // 0: singular, nothing written
  QORMathTransformation2D Inverse() const;          // raises an error when singular
  void Dump(std::ostream* stream = nullptr) const;

 private:
  QORMath2x2Matrix matrix;
  QORMathVector2D vector;
};

QORMathTransformation2D operator*(const QORMathTransformation2D& second, const QORMathTransformation2D& first);
QORMathPoint2D operator*(const QORMathTransformation2D&, const QORMathPoint2D&);
QORMathVector2D operator*(const QORMathTransformation2D&, const QORMathVector2D&);
QORMathLine2D operator*(const QORMathTransformation2D&, const QORMathLine2D&);  // its scale starts anew
QORMathAxis2D operator*(const QORMathTransformation2D&, const QORMathAxis2D&);
