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

// The spot that people hold goes along a line, or stays in a plane, which may lie far from that of the motion.
QORMathPoint QOR3DManipulator::PlaceUnder(const qor::Picked& at) const {
  if (kind == Rotation) return OnPlane(held, line.GetDirection(), at);
  if (kind == PlaneTranslation) {
    QORMathVector normal;
    plane.GetNormal(normal);
    return OnPlane(held, normal, at);
  }
  // Of the planes through the line, the one that faces the viewer.
  QORMathVector facing = direction ^ (at.sight ^ direction);
  return held + (OnPlane(held, facing, at) - held) * direction * direction;
}

std::optional<QORMathPoint> QOR3DManipulator::GetDrawnTo() const {
  return GetPicked().viewpoint ? std::optional(last) : std::nullopt;
}

void QOR3DManipulator::Begin(const qor::Picked& at) {
  held = at.path ? at.point : position.GetOrigin();
  last = PlaceUnder(at);
  step = {};
  QORManipulator::Begin(at);
}

void QOR3DManipulator::MoveTo(const qor::Picked& at) {
  QORMathPoint place = PlaceUnder(at);
  QORMathTransformation motion(place - last);
  if (kind == Rotation) {
    QORMathDirection along = line.GetDirection();
    QORMathPoint centre = line.GetOrigin() + (held - line.GetOrigin()) * along * along;
    motion = QORMathTransformation((last - centre).GetAngleTo(place - centre, along), line);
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

// No mouse is over anything then, wherever it was last.
void QOR3DManipulator::Drag(const QORMathTransformation& motion) {
  const qor::Picked nowhere;
  Begin(nowhere);
  Move(motion);
  End(nowhere);
}

QORBaseUnknown* QOR3DManipulator::SendCommandSpecificObject(const char* className, QORNotification* notification) {
  if (className == std::string(QORTransformationNotification::ClassName()))
    return qor::Unknown(new QORTransformationNotification(step));
  return QORManipulator::SendCommandSpecificObject(className, notification);
}
