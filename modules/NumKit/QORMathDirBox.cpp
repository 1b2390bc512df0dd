#include "NumKit/QORMathDirBox.h"

#include <algorithm>

#include "NumKit/dump.h"

void QORMathDirBox::SetPosition(const QORMathDirection& d) { *this = QORMathDirBox(d, empty ? 0 : halfAngle); }

void QORMathDirBox::SetSize(double angle) {
  *this = QORMathDirBox(empty ? QORMathK : axis, std::clamp(angle, 0., QORPI));
}

void QORMathDirBox::AddInside(const QORMathDirection& d) {
  if (!IsContaining(d)) SetToUnion(*this, QORMathDirBox(d, 0));
}

void QORMathDirBox::SetToUnion(const QORMathDirBox& a, const QORMathDirBox& b) {
  if (a.empty || b.empty) {
    *this = a.empty ? b : a;
    return;
  }
  QORMathVector normal = a.axis ^ b.axis;
  if (normal.Norm() < QOREpsg) {
    *this = QORMathDirBox(a.axis, a.axis * b.axis > 0 ? std::max(a.halfAngle, b.halfAngle) : QORPI);
    return;
  }
  if (a.IsContaining(b) || b.IsContaining(a)) {
    *this = a.IsContaining(b) ? a : b;
    return;
  }
  // The union spans from the far edge of one to the far edge of the other. This may be more than a full turn.
  double half = (a.halfAngle + a.axis.GetAngleTo(b.axis) + b.halfAngle) / 2, turn = half - a.halfAngle;
  if (half >= QORPI)
    *this = QORMathDirBox(a.axis, QORPI);
  else
    *this = QORMathDirBox(std::cos(turn) * a.axis + std::sin(turn) * QORMathDirection(normal ^ a.axis), half);
}

bool QORMathDirBox::IsIntersecting(const QORMathDirBox& other) const {
  return !empty && !other.empty && axis.GetAngleTo(other.axis) < halfAngle + other.halfAngle + QOREpsg;
}

bool QORMathDirBox::IsContaining(const QORMathDirection& d) const {
  return !empty && d * axis > std::cos(halfAngle) - QOREpsg;
}

bool QORMathDirBox::IsContaining(const QORMathDirBox& other) const {
  double farthest = std::min(axis.GetAngleTo(other.axis) + other.halfAngle, QORPI);
  return !empty && std::cos(farthest) > std::cos(halfAngle) - QOREpsg;
}

void QORMathDirBox::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  if (empty) {
    s << " *** Empty QORMathDirBox *** \n";
    return;
  }
  s << "Direction  = ";
  axis.Dump(&s);
  s << "Half angle = " << halfAngle << " radians\n";
}

std::ostream& operator<<(std::ostream& s, const QORMathDirBox& cone) {
  if (cone.empty) return s << "(QORMathDirBox is empty)";
  return s << "{ QORMathDirection Dir / Dir*" << cone.axis << " > cos(" << cone.halfAngle << ") }";
}
