#include "NumKit/plane/QORMath2x2Matrix.h"

#include <algorithm>

#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

static QORMath2x2Matrix::Kind KindOfScaling(double ratio) {
  if (ratio == 0) return QORMath2x2Matrix::General;
  return ratio == 1 || ratio == -1 ? QORMath2x2Matrix::Rotation : QORMath2x2Matrix::Similitude;
}

QORMath2x2Matrix::QORMath2x2Matrix(double value, QORMathTransfoType type) {
  if (type == QORMathTransfoScaling) {
    a11 = value;
    a22 = value;
    kind = KindOfScaling(value);
  } else if (type == QORMathTransfoRotation) {
    a22 = std::cos(value);
    a11 = a22;
    a21 = std::sin(value);
    a12 = -a21;
  }
}

QORMath2x2Matrix::QORMath2x2Matrix(double a, double b) : a11(a), a22(b), kind(a == b ? KindOfScaling(a) : General) {}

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
  a21 = 2 * n.GetX() * n.GetY();
  a12 = a21;
  a22 = 1 - 2 * n.GetX() * n.GetX();
  kind = Reflection;
}

// Columns at right angles and of one length make a similitude.
void QORMath2x2Matrix::SetCoef(double c11, double c12, double c21, double c22) {
  a11 = c11;
  a12 = c12;
  a21 = c21;
  a22 = c22;
  kind = General;
  QORMathVector2D u = GetFirstColumn(), v = GetSecondColumn();
  double determinant = Determinant();
  if (std::abs(u * v) > QOREpsg || !(std::abs(determinant) >= QOREpsg)) return;
  auto haveLength = [&](double length, double tolerance) {
    return std::abs(u.Norm() / length - 1) < tolerance && std::abs(v.Norm() / length - 1) < tolerance;
  };
  int size = haveLength(1, QORSqrtEpsilon)                           ? Rotation
             : haveLength(std::sqrt(std::abs(determinant)), QOREpsg) ? Similitude
                                                                     : General;
  kind = determinant > 0 ? size : -size;
}

void QORMath2x2Matrix::SetType(QORMathTransfoType type, double tolerance) {
  if (type != QORMathTransfoScaling) {
    if (type == QORMathTransfoRotation) kind = Rotation;
    if (type == QORMathTransfoSymmetry) kind = Reflection;
    if (type == QORMathTransfoGeneral) kind = General;
    return;
  }
  if (kind) return;
  QORMathVector2D u = GetFirstColumn(), v = GetSecondColumn();
  double unit = std::sqrt(tolerance);
  bool isometry = std::abs(u * v) < tolerance && std::abs(u.Norm() - 1) < unit && std::abs(v.Norm() - 1) < unit;
  kind = (isometry ? Rotation : Similitude) * (Determinant() > 0 ? 1 : -1);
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
  out.a11 *= k;
  out.a12 *= k;
  out.a21 *= k;
  out.a22 *= k;
  if (KindOfScaling(k) != QORMath2x2Matrix::Rotation && m.IsScaling())
    out.kind = k == 0       ? QORMath2x2Matrix::General
               : m.kind > 0 ? QORMath2x2Matrix::Similitude
                            : QORMath2x2Matrix::MirroredSimilitude;
  return out;
}

QORMath2x2Matrix operator/(const QORMath2x2Matrix& m, double k) {
  QORMath2x2Matrix out = k * m;  // of the same kind
  out.a11 = m.a11 / k;
  out.a12 = m.a12 / k;
  out.a21 = m.a21 / k;
  out.a22 = m.a22 / k;
  return out;
}

QORMath2x2Matrix operator*(const QORMath2x2Matrix& a, const QORMath2x2Matrix& b) {
  QORMath2x2Matrix out(a * b.GetFirstColumn(), a * b.GetSecondColumn(), 0);
  out.kind = std::clamp<int>(a.kind * b.kind, QORMath2x2Matrix::MirroredSimilitude, QORMath2x2Matrix::Similitude);
  return out;
}

void QORMath2x2Matrix::Dump(std::ostream* stream) const {
  std::ostream& out = qor::StreamOrOutput(stream);
  qor::DumpRow(out, out.precision() + 8, "| ", "  ", " |", {a11, a12});
  qor::DumpRow(out, out.precision() + 8, "| ", "  ", " |", {a21, a22});
}
