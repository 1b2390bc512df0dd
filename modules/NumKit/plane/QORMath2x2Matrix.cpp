#include "NumKit/plane/QORMath2x2Matrix.h"

#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

static int KindOfScaling(double ratio) { return ratio == 0 ? 0 : ratio == 1 || ratio == -1 ? 1 : 2; }

QORMath2x2Matrix::QORMath2x2Matrix(double value, QORMathTransfoType type) {
  if (type == QORMathTransfoScaling) {
    a11 = a22 = value;
    kind = KindOfScaling(value);
  } else if (type == QORMathTransfoRotation) {
    a11 = a22 = std::cos(value);
    a12 = -(a21 = std::sin(value));
  }
}

QORMath2x2Matrix::QORMath2x2Matrix(double a, double b) : a11(a), a22(b), kind(a == b ? KindOfScaling(a) : 0) {}

QORMath2x2Matrix::QORMath2x2Matrix(const QORMathVector2D& u, const QORMathVector2D& v, short outer) {
  if (outer) {
    SetMatrix(u * v.GetX(), u * v.GetY());
  } else {
    SetMatrix(u, v);
  }
}

QORMath2x2Matrix::QORMath2x2Matrix(const QORMathVector2D& axis) {
  QORMathVector2D n = axis;
  n.Normalize();
  a11 = 1 - 2 * n.GetY() * n.GetY();
  a12 = a21 = 2 * n.GetX() * n.GetY();
  a22 = 1 - 2 * n.GetX() * n.GetX();
  kind = -1;
}

// Columns at right angles and of one length make a similitude.
void QORMath2x2Matrix::SetCoef(double c11, double c12, double c21, double c22) {
  a11 = c11, a12 = c12, a21 = c21, a22 = c22, kind = 0;
  QORMathVector2D u = GetFirstColumn(), v = GetSecondColumn();
  double determinant = Determinant();
  if (std::abs(u * v) > QOREpsg || !(std::abs(determinant) >= QOREpsg)) return;
  auto haveLength = [&](double length, double tolerance) {
    return std::abs(u.Norm() / length - 1) < tolerance && std::abs(v.Norm() / length - 1) < tolerance;
  };
  int size = haveLength(1, QORSqrtEpsilon) ? 1 : haveLength(std::sqrt(std::abs(determinant)), QOREpsg) ? 2 : 0;
  kind = determinant > 0 ? size : -size;
}

void QORMath2x2Matrix::SetType(QORMathTransfoType type, double tolerance) {
  if (type != QORMathTransfoScaling) {
    if (type == QORMathTransfoRotation) kind = 1;
    if (type == QORMathTransfoSymmetry) kind = -1;
    if (type == QORMathTransfoGeneral) kind = 0;
    return;
  }
  if (kind) return;
  QORMathVector2D u = GetFirstColumn(), v = GetSecondColumn();
  double unit = std::sqrt(tolerance);
  bool isometry = std::abs(u * v) < tolerance && std::abs(u.Norm() - 1) < unit && std::abs(v.Norm() - 1) < unit;
  kind = (isometry ? 1 : 2) * (Determinant() > 0 ? 1 : -1);
}

int QORMath2x2Matrix::Inverse(QORMath2x2Matrix& out) const {
  double d = Determinant();
  if (!(std::abs(d) > QOREpsilon)) return 0;
  out = {a22 / d, -a12 / d, -a21 / d, a11 / d};
  return 1;
}

QORMath2x2Matrix QORMath2x2Matrix::Inverse() const {
  QORMath2x2Matrix inverse;
  if (!Inverse(inverse)) qor::Raise(new QORMathInputError(QORMathInputError::NulDeterminant));
  return inverse;
}

// A factor never turns the plane over.
QORMath2x2Matrix operator*(double k, const QORMath2x2Matrix& m) {
  QORMath2x2Matrix out = m;
  out.a11 *= k, out.a12 *= k, out.a21 *= k, out.a22 *= k;
  if (KindOfScaling(k) != 1 && m.kind) out.kind = k == 0 ? 0 : m.kind > 0 ? 2 : -2;
  return out;
}

QORMath2x2Matrix operator*(const QORMath2x2Matrix& a, const QORMath2x2Matrix& b) {
  QORMath2x2Matrix out(a * b.GetFirstColumn(), a * b.GetSecondColumn(), 0);
  int kind = a.kind * b.kind;
  out.kind = kind == 4 ? 2 : kind == -4 ? -2 : kind;
  return out;
}

void QORMath2x2Matrix::Dump(std::ostream* stream) const {
  std::ostream& out = qor::StreamOrOutput(stream);
  qor::DumpRow(out, out.precision() + 8, "| ", "  ", " |", {a11, a12});
  qor::DumpRow(out, out.precision() + 8, "| ", "  ", " |", {a21, a22});
}
