#include "NumKit/QORMathTransformation.h"

#include <algorithm>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathErrors.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/dump.h"

// A linear map made to leave a point where it is.
static QORMathTransformation Around(const QORMathPoint& fixed, const QORMath3x3Matrix& matrix) {
  QORMathVector place = fixed - QORMathO;
  return {matrix, place - matrix * place};
}

// Distances to the plane through the point are multiplied; the normal has unit length.
static QORMathTransformation Stretch(const QORMathPoint& point, const QORMathVector& normal, double ratio) {
  return {QORMath3x3Matrix() + (ratio - 1) * (normal % normal), (1 - ratio) * ((point - QORMathO) * normal) * normal};
}

static QORMathVector Unit(QORMathVector v) {
  v.Normalize();
  return v;
}

QORMathTransformation::QORMathTransformation(const QORMathPoint& centre, double ratio)
    : matrix(ratio), vector((1 - ratio) * (centre - QORMathO)) {}

QORMathTransformation::QORMathTransformation(const QORMathPoint& point, const QORMathVector& normal)
    : QORMathTransformation(Stretch(point, Unit(normal), -1)) {}

QORMathTransformation::QORMathTransformation(const QORMathPlane& mirror) : QORMathTransformation(mirror, -1) {}

QORMathTransformation::QORMathTransformation(const QORMathPlane& plane, double ratio)
    : QORMathTransformation(Stretch(plane.GetOrigin(), plane.GetNormal(), ratio)) {}

QORMathTransformation::QORMathTransformation(const double& radians, const QORMathLine& axis)
    : QORMathTransformation(Around(axis.GetOrigin(), QORMath3x3Matrix(axis.GetDirection(), radians))) {}

QORMathTransformation::QORMathTransformation(const QORMathLine& axis, const double& degrees)
    : QORMathTransformation(degrees * QORDegreeToRadian, axis) {}

QORMathTransformation::QORMathTransformation(const QORMathAxis& axis, const double* ratios) {
  QORMathVector u, v, w;
  axis.GetDirections(u, v, w);
  QORMath3x3Matrix frame(u, v, w);
  *this = Around(axis.GetOrigin(), frame * QORMath3x3Matrix(ratios[0], ratios[1], ratios[2]) * frame.Transpose());
}

QORMathTransformation::QORMathTransformation(const QORMathAxis& from, const QORMathAxis& to) {
  QORMathDirection u = from.GetFirstDirection(), v = from.GetSecondDirection(), w = from.GetThirdDirection();
  auto column = [&](const QORMathDirection& d) { return QORMathVector(u * d, v * d, w * d); };
  matrix.SetMatrix(column(to.GetFirstDirection()), column(to.GetSecondDirection()), column(to.GetThirdDirection()));
  vector = (to.GetOrigin() - QORMathO) - matrix * (from.GetOrigin() - QORMathO);
}

// A unit vector orthogonal to a direction, far enough from the axis that it is made with.
static QORMathVector Across(const QORMathVector& direction) {
  QORMathVector v = direction ^ QORMathI;
  return Unit(v.Norm() > 0.1 ? v : direction ^ QORMathJ);
}

// The rotation that does a share of the given one.
static QORMath3x3Matrix ShareOfRotation(double share, const QORMath3x3Matrix& rotation) {
  long count;
  double values[3];
  QORMathVector vectors[3];
  rotation.EigenVectors(count, values, vectors);
  if (count == 3 && std::all_of(values, values + 3, [](double value) { return value == 1; })) return {};
  long axis = std::find_if(values, values + count, [](double v) { return std::abs(v - 1) <= QOREpsg; }) - values;
  if (axis == count) return {};  // opposite orientations: no rotation leads from one to the other
  QORMathVector u = Across(vectors[axis]);
  double angle = u.GetAngleTo(rotation * u, vectors[axis]);
  return {vectors[axis], share * (angle > QORPI ? angle - QOR2PI : angle)};
}

QORMathTransformation::QORMathTransformation(double s, const QORMathTransformation& first,
                                             const QORMathTransformation& second) {
  if (!first.IsIsometry() || !second.IsIsometry())
    qor::Raise(new QORMathInputError(QORMathInputError::BadTransformationType));
  QORMathTransformation motion = second * first.Inverse();
  QORMath3x3Matrix rotation = ShareOfRotation(s, motion.matrix);
  matrix = rotation * first.matrix;
  vector = rotation * first.vector + s * motion.vector;
}

// How far apart the columns of the matrix and the translation stand in an array of coefficients.
static long Stride(long count) {
  if (count != 12 && count != 16) {
    auto* error = new QORMathInputError(QORMathInputError::InvalidDimension);
    error->SetParameters(3, "the double array", "12 or 16", "QORMathTransformation::QORMathTransformation");
    qor::Raise(error);
  }
  return count / 4;
}

void QORMathTransformation::GetCoef(double* coefs, long count) const {
  long stride = Stride(count);
  QORMathVector columns[4] = {matrix.GetFirstColumn(), matrix.GetSecondColumn(), matrix.GetThirdColumn(), vector};
  for (int i = 0; i < 4; ++i) {
    columns[i].GetCoord(coefs + i * stride);
    if (stride == 4) coefs[i * stride + 3] = i == 3;
  }
}

void QORMathTransformation::SetCoef(const double* coefs, long count) {
  long stride = Stride(count);
  auto column = [=](int i) { return QORMathVector(coefs + i * stride); };
  matrix.SetMatrix(column(0), column(1), column(2));
  vector = column(3);
}

bool QORMathTransformation::IsIdentity() const {
  double x = std::abs(vector.GetX()), y = std::abs(vector.GetY()), z = std::abs(vector.GetZ());
  return (matrix - QORMath3x3Matrix()).InfiniteNorm() <= (matrix.InfiniteNorm() + 1) * QOREpsg &&
         std::max({x, y, z}) <= (vector.Norm() + 1) * QOREpsg;
}

bool QORMathTransformation::IsSimilitude(double& ratio) const {
  if (IsSimilitude()) ratio = std::cbrt(matrix.Determinant());
  return IsSimilitude();
}

bool QORMathTransformation::IsScaling(QORMathPoint& centre, double& ratio) const {
  if (!IsSimilitude(ratio)) return false;
  if (std::abs(matrix.Trace() - 3 * ratio) > QOREpsg * std::max(1., std::abs(ratio))) return false;
  if (ratio == 1 && vector.Norm() > QOREpsg) return false;
  centre = ratio == 1 ? QORMathO : QORMathO + vector / (1 - ratio);
  return true;
}

bool QORMathTransformation::IsReflection(QORMathPlane& plane) const {
  auto near = [](double value, double expected) { return std::abs(value - expected) <= QOREpsg; };
  long count;
  double values[3];
  QORMathVector vectors[3];
  if (!IsIsometry()) return false;
  matrix.EigenVectors(count, values, vectors);
  if (count != 3 || !near(values[0], -1) || !near(values[1], 1) || !near(values[2], 1)) return false;
  plane.SetDirections(vectors[1], vectors[2]);
  plane.SetOrigin(QORMathO + vector * vectors[0] / 2 * vectors[0]);
  return true;
}

bool QORMathTransformation::IsRotation(double& radians, QORMathLine& axis, double tolerance) const {
  auto near = [=](double value, double expected) { return std::abs(value - expected) <= std::max(tolerance, QOREpsg); };
  long count;
  double values[3];
  QORMathVector vectors[3];
  if (!IsIsometry()) return false;
  matrix.EigenVectors(count, values, vectors);
  if (count == 3 && near(values[0], -1) && near(values[1], -1) && near(values[2], 1)) {
    radians = QORPI;
    axis = QORMathLine(QORMathO + vector / 2, vectors[2]);
    return true;
  }
  if (count != 1 || !near(values[0], 1)) return false;
  QORMathVector direction = vectors[0], u = Across(direction), w = Unit(direction ^ u), turned = Unit(matrix * u);
  radians = std::atan2((u ^ turned) * direction, turned * u);
  // The point of the plane through the origin that the rotation leaves in place.
  double h = vector * u, g = vector * w, cotangent = 1 / std::tan(radians / 2);
  axis = QORMathLine(QORMathO + (h - cotangent * g) / 2 * u + (g + cotangent * h) / 2 * w, direction);
  return true;
}

bool QORMathTransformation::IsRotation(QORMathLine& axis, double& degrees) const {
  double radians;
  if (!IsRotation(radians, axis, QOREpsg)) return false;
  degrees = radians * QORRadianToDegree;
  return true;
}

bool QORMathTransformation::Inverse(QORMathTransformation& inverse) const {
  QORMath3x3Matrix back;
  if (!matrix.Inverse(back)) return false;
  inverse = {back, -(back * vector)};
  return true;
}

QORMathTransformation QORMathTransformation::Inverse() const {
  QORMath3x3Matrix back = matrix.Inverse();
  return {back, -(back * vector)};
}

void QORMathTransformation::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  s << "Matrix    = \n";
  matrix.Dump(&s);
  s << "Vector    = ";
  vector.Dump(&s);
}

QORMathLine operator*(const QORMathTransformation& t, const QORMathLine& line) {
  return {t * line.GetOrigin(), t * line.GetDirection()};
}

QORMathPlane operator*(const QORMathTransformation& t, const QORMathPlane& plane) {
  QORMathVector first, second;
  plane.GetDirections(first, second);
  return {t * plane.GetOrigin(), t * first, t * second};
}

QORMathAxis operator*(const QORMathTransformation& t, const QORMathAxis& axis) {
  QORMathVector u, v, w;
  axis.GetDirections(u, v, w);
  return {t * axis.GetOrigin(), t * u, t * v, t * w};
}
