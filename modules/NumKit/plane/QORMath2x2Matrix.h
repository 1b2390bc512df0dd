#pragma once
// A linear map of the plane that knows what kind it is.
#include "NumKit/plane/QORMathVector2D.h"

enum QORMathTransfoType {
  QORMathTransfoScaling = 1,
  QORMathTransfoRotation,
  QORMathTransfoSymmetry,
  QORMathTransfoGeneral
};

class QORMath2x2Matrix {
 public:
  // Minus stands for a reversed orientation.
  enum Kind { MirroredSimilitude = -2, Reflection = -1, General = 0, Rotation = 1, Similitude = 2 };

  QORMath2x2Matrix() = default;
  QORMath2x2Matrix(double value, QORMathTransfoType type);  // a ratio or an angle; other types: the identity
  QORMath2x2Matrix(double a, double b);                     // diagonal; general unless both are equal

  QORMath2x2Matrix(double a11, double a12, double a21, double a22) { SetCoef(a11, a12, a21, a22); }

  QORMath2x2Matrix(const QORMathVector2D& u, const QORMathVector2D& v, short outer);  // outer product, or the columns
  explicit QORMath2x2Matrix(const QORMathVector2D& axis);                             // symmetry about that line

  void GetCoef(double& c11, double& c12, double& c21, double& c22) const {
    c11 = a11;
    c12 = a12;
    c21 = a21;
    c22 = a22;
  }

  QORMathVector2D GetFirstColumn() const { return {a11, a21}; }

  QORMathVector2D GetSecondColumn() const { return {a12, a22}; }

  void GetFirstColumn(QORMathVector2D& out) const { out = GetFirstColumn(); }

  void GetSecondColumn(QORMathVector2D& out) const { out = GetSecondColumn(); }

  void SetCoef(double c11, double c12, double c21, double c22);

  void SetMatrix(const QORMathVector2D& first, const QORMathVector2D& second) {
    SetCoef(first.GetX(), second.GetX(), first.GetY(), second.GetY());
  }

  void SetFirstColumn(const QORMathVector2D& column) { SetMatrix(column, GetSecondColumn()); }

  void SetSecondColumn(const QORMathVector2D& column) { SetMatrix(GetFirstColumn(), column); }

  int GetKind() const { return kind; }

  bool IsScaling() const { return kind != General; }

  bool IsIsometry() const { return kind == Rotation || kind == Reflection; }

  bool IsDirect() const { return kind >= 0; }  // a general map counts as direct

  void SetType(QORMathTransfoType type, double tolerance);  // what the caller knows of it

  double Determinant() const { return IsIsometry() ? kind : a11 * a22 - a21 * a12; }

  double Trace() const { return a11 + a22; }

  QORMath2x2Matrix Transpose() const { return {a11, a21, a12, a22}; }

  void Transpose(QORMath2x2Matrix& out) const { out = Transpose(); }

  int Inverse(QORMath2x2Matrix& out) const;  // 0: singular, nothing written
  QORMath2x2Matrix Inverse() const;          // raises an error when singular
  void Dump(std::ostream* stream = nullptr) const;

  friend QORMath2x2Matrix operator+(const QORMath2x2Matrix& a, const QORMath2x2Matrix& b) {
    return {a.a11 + b.a11, a.a12 + b.a12, a.a21 + b.a21, a.a22 + b.a22};
  }

  friend QORMath2x2Matrix operator-(const QORMath2x2Matrix& a, const QORMath2x2Matrix& b) {
    return {a.a11 - b.a11, a.a12 - b.a12, a.a21 - b.a21, a.a22 - b.a22};
  }

  friend QORMath2x2Matrix operator*(double k, const QORMath2x2Matrix& m);

  friend QORMath2x2Matrix operator*(const QORMath2x2Matrix& m, double k) { return k * m; }

  friend QORMath2x2Matrix operator/(const QORMath2x2Matrix& m, double k);

  friend QORMath2x2Matrix operator*(const QORMath2x2Matrix& a, const QORMath2x2Matrix& b);

  friend QORMathVector2D operator*(const QORMath2x2Matrix& m, const QORMathVector2D& v) {
    return {m.a11 * v.GetX() + m.a12 * v.GetY(), m.a21 * v.GetX() + m.a22 * v.GetY()};
  }

 private:
  double a11 = 1, a12 = 0, a21 = 0, a22 = 1;
  int kind = Rotation;
};

inline QORMath2x2Matrix operator%(const QORMathVector2D& u, const QORMathVector2D& v) { return {u, v, 1}; }
