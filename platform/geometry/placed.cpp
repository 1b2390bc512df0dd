#include "geometry/placed.h"

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathPoint.h"
#include "features/QORISpecObject.h"

class QORPlacedPoint : public qor::Answers<qor::Object, QORPoint> {
  QOR_CLASS(QORPlacedPoint, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit QORPlacedPoint(const QORMathPoint& point) : point(point) {}

  QORMathPoint GetPoint() override { return point; }

  using QORPoint::GetPoint;

 private:
  QORMathPoint point;
};
QOR_REGISTER(QORPlacedPoint, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORPlacedPoint, QORPoint)

class QORPlacedLine : public qor::Answers<qor::Object, QORLine> {
  QOR_CLASS(QORPlacedLine, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  QORPlacedLine(const QORMathPoint& origin, const QORMathDirection& direction) : origin(origin), direction(direction) {}

  QORMathPoint GetOrigin() override { return origin; }

  QORMathDirection GetDirection() override { return direction; }

  using QORLine::GetDirection, QORLine::GetOrigin;

 private:
  QORMathPoint origin;
  QORMathDirection direction;
};
QOR_REGISTER(QORPlacedLine, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORPlacedLine, QORLine)

class QORPlacedPlane : public qor::Answers<qor::Object, QORPlane> {
  QOR_CLASS(QORPlacedPlane, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit QORPlacedPlane(const QORMathPlane& plane) : plane(plane) {}

  QORMathPlane GetMathPlane() override { return plane; }

  using QORPlane::GetMathPlane;

 private:
  QORMathPlane plane;
};
QOR_REGISTER(QORPlacedPlane, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORPlacedPlane, QORPlane)

namespace qor {
QORPoint_var PlacedPoint(const QORMathPoint& point) { return Take(Unknown(new QORPlacedPoint(point))); }

QORLine_var PlacedLine(const QORMathPoint& origin, const QORMathDirection& direction) {
  return Take(Unknown(new QORPlacedLine(origin, direction)));
}

QORPlane_var PlacedPlane(const QORMathPlane& plane) { return Take(Unknown(new QORPlacedPlane(plane))); }
}  // namespace qor
