#pragma once
// A quaternion: a scalar and a vector part. At unit length it is a rotation.
#include "NumKit/QORMathPoint.h"

class QORMath3x3Matrix;

class QORMathQuaternion {
 public:
  constexpr QORMathQuaternion() = default;

  constexpr QORMathQuaternion(const double& w, const double& x, const double& y, const double& z) : w(w), v(x, y, z) {}

  constexpr QORMathQuaternion(const double& w, QORMathVector v) : w(w), v(v) {}

  constexpr explicit QORMathQuaternion(const double* wxyz) {
    if (wxyz) SetCoord(wxyz);
  }

  void GetCoord(double& scalar, double& x, double& y, double& z) const {
    scalar = w;
    v.GetCoord(x, y, z);
  }

  void GetCoord(double& scalar, QORMathVector& vector) const {
    scalar = w;
    vector = v;
  }

  void GetCoord(double* wxyz) const {
    wxyz[0] = w;
    v.GetCoord(wxyz + 1);
  }

  void GetScalar(double& scalar) const { scalar = w; }

  void GetVector(QORMathVector& vector) const { vector = v; }

  void GetVector(double* xyz) const { v.GetCoord(xyz); }

  constexpr void SetCoord(const double& scalar, const double& x, const double& y, const double& z) {
    *this = {scalar, x, y, z};
  }

  constexpr void SetCoord(const double& scalar, const QORMathVector& vector) { *this = {scalar, vector}; }

  constexpr void SetCoord(const double* wxyz) {  // null: all four become 0
    *this = wxyz ? QORMathQuaternion(wxyz[0], QORMathVector(wxyz + 1)) : QORMathQuaternion(0, 0, 0, 0);
  }

  constexpr void SetScalar(const double& scalar) { w = scalar; }

  constexpr void SetVector(const QORMathVector& vector) { v = vector; }

  constexpr void SetVector(const double* xyz) { v = QORMathVector(xyz); }  // null: the null vector

  constexpr double SquareNorm() const { return w * w + v.SquareNorm(); }

  double Norm() const { return std::sqrt(SquareNorm()); }

  void Normalize();  // a null quaternion becomes (1, 0, 0, 0)

  constexpr QORMathQuaternion& Conjugate() {
    v = -v;
    return *this;
  }

  constexpr void Inverse() { *this = 1 / SquareNorm() * Conjugate(); }

  void QuaternionToRotMatrix(QORMath3x3Matrix& matrix) const;
  void Rotate(const QORMathPoint& point, QORMathPoint& image) const;
  void Print() const;  // on the standard output

  constexpr QORMathQuaternion operator+(const QORMathQuaternion& q) const { return {w + q.w, v + q.v}; }

  constexpr QORMathQuaternion operator-(const QORMathQuaternion& q) const { return {w - q.w, v - q.v}; }

  constexpr QORMathQuaternion operator*(const QORMathQuaternion& q) const {
    return {w * q.w - v * q.v, w * q.v + q.w * v + (v ^ q.v)};
  }

  constexpr QORMathQuaternion operator/(QORMathQuaternion q) const {
    q.Inverse();
    return *this * q;
  }

  constexpr QORMathQuaternion& operator+=(const QORMathQuaternion& q) { return *this = *this + q; }

  constexpr QORMathQuaternion& operator-=(const QORMathQuaternion& q) { return *this = *this - q; }

  constexpr QORMathQuaternion& operator*=(const QORMathQuaternion& q) { return *this = *this * q; }

  constexpr QORMathQuaternion& operator/=(const QORMathQuaternion& q) { return *this = *this / q; }

  constexpr QORMathQuaternion& operator*=(const double& k) { return *this = k * *this; }

  friend constexpr QORMathQuaternion operator*(double k, const QORMathQuaternion& q) { return {k * q.w, k * q.v}; }

 private:
  double w = 1;
  QORMathVector v;
};
