#pragma once

// An affine map of the real line, as curves use it to change their parameter.

class QORMathTransformation1D {
 public:
  constexpr QORMathTransformation1D() = default;

  constexpr QORMathTransformation1D(double factor, double offset) : matrix1D(factor), vector1D(offset) {}

  constexpr explicit QORMathTransformation1D(const double* coefs) { SetCoef(coefs); }

  QORMathTransformation1D(double x1, double y1, double x2, double y2);  // sends x1 to y1 and x2 to y2

  constexpr void GetCoef(double* coefs) const {
    coefs[0] = matrix1D;
    coefs[1] = vector1D;
  }

  constexpr void SetCoef(const double* coefs) {
    matrix1D = coefs[0];
    vector1D = coefs[1];
  }

  constexpr double GetMatrix1D() const { return matrix1D; }

  constexpr double GetVector1D() const { return vector1D; }

  constexpr double Apply(double x) const { return matrix1D * x + vector1D; }

  // The second one is applied first.
  friend constexpr QORMathTransformation1D operator*(const QORMathTransformation1D& a,
                                                     const QORMathTransformation1D& b) {
    return {a.matrix1D * b.matrix1D, a.matrix1D * b.vector1D + a.vector1D};
  }

 private:
  double matrix1D = 1, vector1D = 0;
};
