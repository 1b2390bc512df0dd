#include "NumKit/QORMath3x3Matrix.h"

#include <algorithm>
#include <utility>

#include "NumKit/QORMathErrors.h"
#include "NumKit/dump.h"

QORMath3x3Matrix::QORMath3x3Matrix(double k) { *this = k * QORMath3x3Matrix(); }

QORMath3x3Matrix::QORMath3x3Matrix(double x, double y, double z) {
  a[0][0] = x;
  a[1][1] = y;
  a[2][2] = z;
  kind = x == y && y == z ? ScaledKind(Rotation, x) : General;
}

QORMath3x3Matrix::QORMath3x3Matrix(const QORMathVector& u, const QORMathVector& v) {
  SetMatrix(v.GetX() * u, v.GetY() * u, v.GetZ() * u);
}

QORMath3x3Matrix::QORMath3x3Matrix(const QORMathVector& axis, const double& angle) {
  QORMathVector unit = axis;
  unit.Normalize();
  double x = unit.GetX(), y = unit.GetY(), z = unit.GetZ(), c = std::cos(angle), s = std::sin(angle);
  double rows[3][3] = {{x * x + c * (y * y + z * z), (1 - c) * x * y - s * z, (1 - c) * x * z + s * y},
                       {(1 - c) * x * y + s * z, y * y + c * (x * x + z * z), (1 - c) * y * z - s * x},
                       {(1 - c) * x * z - s * y, (1 - c) * y * z + s * x, z * z + c * (x * x + y * y)}};
  std::copy_n(&rows[0][0], 9, &a[0][0]);
}

QORMath3x3Matrix::QORMath3x3Matrix(const QORMathVector& normal) {
  QORMathVector unit = normal;
  unit.Normalize();
  *this = *this - 2 * (unit % unit);
  kind = Reflection;
}

void QORMath3x3Matrix::SetCoef(double a11, double a12, double a13, double a21, double a22, double a23, double a31,
                               double a32, double a33) {
  double rows[9] = {a11, a12, a13, a21, a22, a23, a31, a32, a33};
  std::copy_n(rows, 9, &a[0][0]);
  kind = Classify();
}

void QORMath3x3Matrix::GetCoef(double& a11, double& a12, double& a13, double& a21, double& a22, double& a23,
                               double& a31, double& a32, double& a33) const {
  a11 = a[0][0];
  a12 = a[0][1];
  a13 = a[0][2];
  a21 = a[1][0];
  a22 = a[1][1];
  a23 = a[1][2];
  a31 = a[2][0];
  a32 = a[2][1];
  a33 = a[2][2];
}

void QORMath3x3Matrix::SetMatrix(const QORMathVector& c1, const QORMathVector& c2, const QORMathVector& c3) {
  SetCoef(c1.GetX(), c2.GetX(), c3.GetX(), c1.GetY(), c2.GetY(), c3.GetY(), c1.GetZ(), c2.GetZ(), c3.GetZ());
}

int QORMath3x3Matrix::Classify() const {
  QORMathVector c[3] = {Column(0), Column(1), Column(2)};
  if (std::abs(c[0] * c[1]) > QOREpsg || std::abs(c[0] * c[2]) > QOREpsg || std::abs(c[1] * c[2]) > QOREpsg)
    return General;
  double determinant = Sarrus();
  if (!(std::abs(determinant) >= QOREpsg)) return General;
  int sign = determinant > 0 ? 1 : -1;
  if (std::all_of(c, c + 3, [](auto& v) { return std::abs(v.Norm() - 1) < QOREpsg; })) return sign * Rotation;
  double ratio = std::cbrt(std::abs(determinant));
  if (std::all_of(c, c + 3, [=](auto& v) { return std::abs(v.Norm() / ratio - 1) <= QOREpsg; }))
    return sign * Similitude;
  return General;
}

int QORMath3x3Matrix::ScaledKind(int kind, double k) {
  if (k == 1 || kind == General) return kind;
  if (k == -1) return -kind;
  if (k == 0) return General;
  return (k > 0) == (kind > 0) ? Similitude : MirroredSimilitude;
}

double QORMath3x3Matrix::Sarrus() const {
  return a[0][0] * a[1][1] * a[2][2] + a[0][1] * a[1][2] * a[2][0] + a[0][2] * a[1][0] * a[2][1] -
         a[0][2] * a[1][1] * a[2][0] - a[0][1] * a[1][0] * a[2][2] - a[0][0] * a[1][2] * a[2][1];
}

double QORMath3x3Matrix::Determinant() const { return IsIsometry() ? kind : Sarrus(); }

double QORMath3x3Matrix::InfiniteNorm() const {
  double norm = 0;
  for (auto& row : a)
    for (double coefficient : row) norm = std::max(norm, std::abs(coefficient));
  return norm;
}

QORMath3x3Matrix QORMath3x3Matrix::Transpose() const { return {Row(0), Row(1), Row(2)}; }

bool QORMath3x3Matrix::Inverse(QORMath3x3Matrix& inverse) const {
  if (IsIsometry()) {
    inverse = Transpose();
    return true;
  }
  double determinant = Determinant();
  if (!(std::abs(determinant) > QOREpsilon)) return false;
  if (IsScaling()) {  // ratio * orthogonal, the ratio being the cube root of the determinant
    inverse = std::pow(std::abs(determinant), -2. / 3) * Transpose();
  } else {
    QORMathVector r1 = Row(0), r2 = Row(1), r3 = Row(2);
    inverse.SetMatrix((r2 ^ r3) / determinant, (r3 ^ r1) / determinant, (r1 ^ r2) / determinant);
  }
  return true;
}

QORMath3x3Matrix QORMath3x3Matrix::Inverse() const {
  QORMath3x3Matrix inverse;
  if (!Inverse(inverse)) qor::Raise(new QORMathInputError(QORMathInputError::NulDeterminant));
  return inverse;
}

QORMath3x3Matrix operator+(const QORMath3x3Matrix& m, const QORMath3x3Matrix& n) {
  return {m.Column(0) + n.Column(0), m.Column(1) + n.Column(1), m.Column(2) + n.Column(2)};
}

QORMath3x3Matrix operator-(const QORMath3x3Matrix& m, const QORMath3x3Matrix& n) {
  return {m.Column(0) - n.Column(0), m.Column(1) - n.Column(1), m.Column(2) - n.Column(2)};
}

QORMath3x3Matrix operator*(const QORMath3x3Matrix& m, const QORMath3x3Matrix& n) {
  QORMath3x3Matrix product;
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j) product.a[i][j] = m.a[i][0] * n.a[0][j] + m.a[i][1] * n.a[1][j] + m.a[i][2] * n.a[2][j];
  product.kind = std::clamp(m.kind * n.kind, -2, 2);
  return product;
}

QORMath3x3Matrix operator*(double k, const QORMath3x3Matrix& m) {
  QORMath3x3Matrix product = m;
  for (auto& row : product.a)
    for (double& coefficient : row) coefficient *= k;
  product.kind = QORMath3x3Matrix::ScaledKind(m.kind, k);
  return product;
}

QORMath3x3Matrix operator/(const QORMath3x3Matrix& m, double k) {
  QORMath3x3Matrix quotient = m;
  for (auto& row : quotient.a)
    for (double& coefficient : row) coefficient /= k;
  quotient.kind = QORMath3x3Matrix::ScaledKind(m.kind, k);
  return quotient;
}

void QORMath3x3Matrix::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  auto field = s.width() + 8;
  for (auto& row : a) qor::DumpRow(s, field, "| ", "  ", " |", {row[0], row[1], row[2]});
}

// Real eigenvalues in increasing order. Those of an isometry are 1 and -1, and its trace tells which.
int QORMath3x3Matrix::EigenValues(double* values) const {
  if (IsIsometry()) {
    values[0] = kind;
    if (std::abs(Trace() + kind) >= QOREpsg) return 1;
    values[0] = -1;
    values[1] = -kind;
    values[2] = 1;  // half turn or mirror
    return 3;
  }
  double minors = a[1][2] * a[2][1] - a[1][1] * a[2][2] + a[0][2] * a[2][0] - a[0][0] * a[2][2] + a[0][1] * a[1][0] -
                  a[0][0] * a[1][1];
  long count;
  Solver(-1, Trace(), minors, Sarrus(), count, values);
  std::sort(values, values + count);
  return int(count);
}

// Vectors that the matrix with these rows sends to nothing: the given number, the last one again where they run out.
static void Kernel(const QORMathVector (&rows)[3], int number, QORMathVector* vectors) {
  QORMathVector row, line;  // the longest row, and the longest product of two
  auto keep = [](QORMathVector& best, const QORMathVector& v) {
    if (v.SquareNorm() > std::max(best.SquareNorm(), QORSquareEpsilon)) best = v;
  };
  for (int i = 0; i < 3; ++i) {
    keep(row, rows[i]);
    keep(line, rows[i] ^ rows[(i + 1) % 3]);
  }
  std::fill_n(vectors, number, line);

  // Solver takes roots for one that differ by less than 1e-6. Such rows are parallel but for what remains of that.
  if (number > 1 && line.Norm() < 1e-5 * row.Norm()) {
    double x = row.GetX(), y = row.GetY(), z = row.GetZ();
    vectors[0] = x * x + z * z > QORSquareEpsilon ? QORMathVector(z, 0, -x) : QORMathVector(0, z, -y);
    std::fill_n(vectors + 1, number - 1, row ^ vectors[0]);
  }
}

bool QORMath3x3Matrix::IsDiagonal() const {
  double noise = QOREpsilon * InfiniteNorm();
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      if (i != j && std::abs(a[i][j]) > noise) return false;
  return true;
}

void QORMath3x3Matrix::EigenVectors(int& count, double* values, unsigned char* independent, QORMathVector* vectors,
                                    unsigned char& done) const {
  static constexpr QORMathVector axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  done = true;
  count = 3;
  std::fill_n(independent, 3, 1);
  std::copy_n(axes, 3, vectors);
  if (IsDiagonal()) {
    int order[3] = {0, 1, 2};
    std::stable_sort(order, order + 3, [&](int i, int j) { return a[i][i] < a[j][j]; });
    for (int i = 0; i < 3; ++i) {
      values[i] = a[order[i]][order[i]];
      vectors[i] = axes[order[i]];
    }
    return;
  }
  if (IsIsometry() && std::abs(Trace() - 3 * kind) < QOREpsg) {  // turns by next to nothing
    std::fill_n(values, 3, kind);
    return;
  }

  // Without the mean of the eigenvalues, and at the scale of what remains, those that are near each other stay apart.
  double mean = 0, scale = 1;
  QORMath3x3Matrix rest = *this;
  if (!IsIsometry()) {
    mean = Trace() / 3;
    rest = rest - QORMath3x3Matrix(mean);
    scale = rest.InfiniteNorm();
    rest = rest / scale;
  }
  count = rest.EigenValues(values);
  for (int k = 0, next; k < count; k = next) {
    for (next = k + 1; next < count && std::abs(values[next] - values[k]) <= std::abs(values[k]) * QOREpsg; ++next)
      values[next] = values[k];
    QORMathVector rows[3];
    for (int i = 0; i < 3; ++i) rows[i] = rest.Row(i) - values[k] * axes[i];
    Kernel(rows, next - k, vectors + k);
  }

  double noise = QOREpsilon * std::max(InfiniteNorm(), 1.);
  std::fill(independent + count, independent + 3, 0);
  for (int i = 0; i < count; ++i) {
    values[i] = mean + scale * values[i];
    if (std::abs(values[i]) < noise) values[i] = 0;
    vectors[i].Normalize();
    for (int j = 0; j < i; ++j) independent[i] &= (vectors[i] ^ vectors[j]).Norm() >= QOREpsilon;
  }
}

void QORMath3x3Matrix::EigenVectors(long& count, double* values, QORMathVector* vectors) const {
  int found;
  unsigned char independent[3], done;
  EigenVectors(found, values, independent, vectors, done);
  count = found;
}
