// Points, lines and planes of components, as the product worked in sees them: agents give what was picked at the place
// where people picked it.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathTransformation.h"
#include "commands/agents/QORSelectPathAgent.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "products/services.h"
#include "system/at_load.h"

class QORPlacedPoint : public qor::Answers<qor::Object, QORPoint> {
  QOR_CLASS(QORPlacedPoint, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  explicit QORPlacedPoint(const QORMathPoint& point) : point(point) {}

  QORMathPoint GetPoint() override { return point; }

  using QORPoint::GetPoint;

 private:
  QORMathPoint point;
};
QOR_REGISTER(QORPlacedPoint, Implementation, "Visualization")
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
QOR_REGISTER(QORPlacedLine, Implementation, "Visualization")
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
QOR_REGISTER(QORPlacedPlane, Implementation, "Visualization")
QOR_ANSWERS(QORPlacedPlane, QORPlane)

static QORBaseUnknown_var Placed(const QORBaseUnknown_var& geometry, const QORPathElement* path) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORMathTransformation active = editor ? ComputeTransfo(editor->GetUIActiveObject()) : QORMathTransformation(),
                        place = active.Inverse() * ComputeTransfo(path);
  if (place.IsIdentity()) return geometry;
  if (QORPoint_var point = geometry) return qor::Take<qor::Object>(new QORPlacedPoint(place * point->GetPoint()));
  if (QORLine_var line = geometry)
    return qor::Take<qor::Object>(
        new QORPlacedLine(place * line->GetOrigin(), QORMathDirection(place * QORMathVector(line->GetDirection()))));
  if (QORPlane_var plane = geometry) return qor::Take<qor::Object>(new QORPlacedPlane(place * plane->GetMathPlane()));
  return geometry;
}

QOR_AT_LOAD { QORSelectPathAgent::SetGeometryPlacer(Placed); };
