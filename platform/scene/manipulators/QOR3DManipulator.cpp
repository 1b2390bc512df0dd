#include "scene/manipulators/QOR3DManipulator.h"

#include "scene/QORTransformationNotification.h"

QOR_REGISTER(QOR3DManipulator, Implementation, "Visualization")
QOR_REGISTER(QORTransformationNotification, Implementation, "Visualization")

QOR3DManipulator::QOR3DManipulator(QORCommand* father, const QORString& name, int kind, int)
    : QORManipulator(father, name), kind(kind) {}

void QOR3DManipulator::SetTranslationDirection(const QORMathDirection& d) {
  kind = Translation;
  direction = d;
}

void QOR3DManipulator::SetTranslationPlane(const QORMathPlane& p) {
  kind = PlaneTranslation;
  plane = p;
}

void QOR3DManipulator::SetRotationLine(const QORMathLine& l) {
  kind = Rotation;
  line = l;
}

static QORMathPoint OnPlane(const QORMathPoint& origin, const QORMathVector& normal, const qor::Picked& at) {
  double slant = normal * at.sight;
  return std::abs(slant) < 1e-9 ? at.eye : at.eye + normal * (origin - at.eye) / slant * at.sight;
}

// The point lies on the line through the position, on the plane, or on the plane around the line.
QORMathPoint QOR3DManipulator::PlaceUnder(const qor::Picked& at) const {
  if (kind == Rotation) return OnPlane(line.GetOrigin(), line.GetDirection(), at);
  if (kind == PlaneTranslation) {
    QORMathVector normal;
    plane.GetNormal(normal);
    return OnPlane(plane.GetOrigin(), normal, at);
  }
  // Of the planes through the line, the one that faces the viewer.
  QORMathVector facing = direction ^ (at.sight ^ direction);
  QORMathPoint there = OnPlane(position.GetOrigin(), facing, at);
  return position.GetOrigin() + (there - position.GetOrigin()) * direction * direction;
}

void QOR3DManipulator::Begin(const qor::Picked& at) {
  last = PlaceUnder(at);
  step = {};
  QORManipulator::Begin(at);
}

void QOR3DManipulator::MoveTo(const qor::Picked& at) {
  QORMathPoint place = PlaceUnder(at);
  QORMathTransformation motion(place - last);
  if (kind == Rotation) {
    QORMathVector from = last - line.GetOrigin(), to = place - line.GetOrigin();
    motion = QORMathTransformation(from.GetAngleTo(to, line.GetDirection()), line);
  }
  last = place;
  SetPicked(at);
  Move(motion);
}

void QOR3DManipulator::Move(const QORMathTransformation& motion) {
  step = motion;
  position = motion * position;
  Tell<QORManipulate>(GetPicked());
}

void QOR3DManipulator::Drag(const QORMathTransformation& motion) {
  Begin(GetPicked());
  Move(motion);
  End(GetPicked());
}

QORBaseUnknown* QOR3DManipulator::SendCommandSpecificObject(const char* className, QORNotification* notification) {
  if (className == std::string(QORTransformationNotification::ClassName()))
    return qor::Unknown(new QORTransformationNotification(step));
  return QORManipulator::SendCommandSpecificObject(className, notification);
}
