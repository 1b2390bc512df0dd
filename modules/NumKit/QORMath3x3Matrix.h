#pragma once
// A 3x3 matrix that remembers what it does to lengths and angles.
#include "NumKit/QORMathVector.h"

class QORMath3x3Matrix {
 public:
  constexpr QORMath3x3Matrix() = default;          // the identity
  explicit QORMath3x3Matrix(double k);             // k times the identity
  QORMath3x3Matrix(double x, double y, double z);  // diagonal

  QORMath3x3Matrix(double a11, double a12, double a13, double a21, double a22, double a23, double a31, double a32,
                   double a33) {
    SetCoef(a11, a12, a13, a21, a22, a23, a31, a32, a33);
  }

  QORMath3x3Matrix(const QORMathVector& column1, const QORMathVector& column2, const QORMathVector& column3) {
    SetMatrix(column1, column2, column3);
  }

  QORMath3x3Matrix(const QORMathVector& u, const QORMathVector& v);  // tensor product
  QORMath3x3Matrix(const QORMathVector& axis, const double& angle);  // rotation, in radians
  explicit QORMath3x3Matrix(const QORMathVector& normal);            // mirror across the plane of this normal

  void SetCoef(double a11, double a12, double a13, double a21, double a22, double a23, double a31, double a32,
               double a33);
  void GetCoef(double& a11, double& a12, double& a13, double& a21, double& a22, double& a23, double& a31, double& a32,
               double& a33) const;
  void SetMatrix(const QORMathVector& column1, const QORMathVector& column2, const QORMathVector& column3);

  QORMathVector GetFirstColumn() const { return Column(0); }

  QORMathVector GetSecondColumn() const { return Column(1); }

  QORMathVector GetThirdColumn() const { return Column(2); }

  void GetFirstColumn(QORMathVector& column) const { column = Column(0); }

  void GetSecondColumn(QORMathVector& column) const { column = Column(1); }

  void GetThirdColumn(QORMathVector& column) const { column = Column(2); }

  void SetFirstColumn(const QORMathVector& column) { SetMatrix(column, Column(1), Column(2)); }

  void SetSecondColumn(const QORMathVector& column) { SetMatrix(Column(0), column, Column(2)); }

  void SetThirdColumn(const QORMathVector& column) { SetMatrix(Column(0), Column(1), column); }

  bool IsScaling() const { return kind != General; }  // angles are kept

  bool IsIsometry() const { return kind == Rotation || kind == Reflection; }

  double Determinant() const;  // exactly 1 or -1 for an isometry

  double Trace() const { return a[0][0] + a[1][1] + a[2][2]; }

  double InfiniteNorm() const;  // the largest absolute coefficient

  QORMath3x3Matrix Transpose() const;

  void Transpose(QORMath3x3Matrix& transpose) const { transpose = Transpose(); }

  QORMath3x3Matrix Inverse() const;               // raises NulDeterminant
  bool Inverse(QORMath3x3Matrix& inverse) const;  // false: singular, and nothing is written

  // Real eigenvalues, one or three of them in increasing order, each with a unit vector; room for three entries.
  // A vector that is parallel to an earlier one is not independent.
  void EigenVectors(int& count, double* values, unsigned char* independent, QORMathVector* vectors,
                    unsigned char& done) const;
  void EigenVectors(long& count, double* values, QORMathVector* vectors) const;

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

  friend QORMath3x3Matrix operator+(const QORMath3x3Matrix&, const QORMath3x3Matrix&);
  friend QORMath3x3Matrix operator-(const QORMath3x3Matrix&, const QORMath3x3Matrix&);
  friend QORMath3x3Matrix operator*(const QORMath3x3Matrix&, const QORMath3x3Matrix&);
  friend QORMath3x3Matrix operator*(double k, const QORMath3x3Matrix&);

  friend QORMath3x3Matrix operator*(const QORMath3x3Matrix& m, double k) { return k * m; }

  friend QORMath3x3Matrix operator/(const QORMath3x3Matrix&, double k);

  friend constexpr QORMathVector operator*(const QORMath3x3Matrix& m, const QORMathVector& v) {
    auto& a = m.a;
    double x = v.GetX(), y = v.GetY(), z = v.GetZ();
    return {a[0][0] * x + a[0][1] * y + a[0][2] * z, a[1][0] * x + a[1][1] * y + a[1][2] * z,
            a[2][0] * x + a[2][1] * y + a[2][2] * z};
  }

 private:
  // Minus stands for a reversed orientation. Products of matrices multiply their kinds.
  enum Kind { MirroredSimilitude = -2, Reflection = -1, General = 0, Rotation = 1, Similitude = 2 };

  QORMathVector Column(int j) const { return {a[0][j], a[1][j], a[2][j]}; }

  QORMathVector Row(int i) const { return QORMathVector(a[i]); }

  double Sarrus() const;
  bool IsDiagonal() const;
  int EigenValues(double* values) const;
  int Classify() const;
  static int ScaledKind(int kind, double k);

  double a[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};  // row after row
  int kind = Rotation;
};

inline QORMath3x3Matrix operator%(const QORMathVector& u, const QORMathVector& v) { return {u, v}; }  // tensor product

// Real roots of a x^3 + b x^2 + c x + d = 0, not sorted, repeated roots listed again; room for three.
void Solver(double a, double b, double c, double d, long& count, double* roots);
