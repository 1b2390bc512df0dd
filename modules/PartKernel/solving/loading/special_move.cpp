// The least motion that brings a plane or a line where a computed one brings it: planes and lines are unbounded, so a
// slide within themselves would only carry off what they are drawn with.
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"

static QORMathTransformation HalfTurn(const QORMathPoint& point, const QORMathVector& axis) {
  const double degrees = 180;
  return {QORMathLine(point, axis), degrees};
}

static QORMathTransformation LeastMove(const QORMathPlane& plane, const QORMathTransformation& motion) {
  QORMathPoint origin = plane.GetOrigin(), newOrigin = motion * origin;
  QORMathVector normal = plane.GetNormal(), newNormal = motion * normal, axis = normal ^ newNormal;
  QORMathLine common;  // none where they turn so little that they count as parallel
  if (axis.Norm() > QOREpsg && Intersect(plane, QORMathPlane(newOrigin, newNormal), common) == 1) {
    double angle = normal.AngleTo(newNormal);
    if (common.GetDirection() * axis < 0) angle = -angle;
    return {common, angle};
  }
  double height = normal * (newOrigin - origin);
  QORMathTransformation lift =
      std::abs(height) > QOREpsg ? QORMathTransformation(height * normal) : QORMathTransformation();
  return normal * newNormal > 0 ? lift : lift * HalfTurn(origin, plane.GetFirstDirection());
}

static QORMathTransformation LeastMove(const QORMathLine& line, const QORMathTransformation& motion) {
  enum Position { Parallel = 0, Apart = 1, Same = 2 };

  QORMathVector before = line.GetDirection(), after = motion * before;
  QORMathLine moved(motion * line.GetOrigin(), after);
  double here, there;
  long position;
  double distance = Distance(line, moved, here, there, position);
  bool turned = before * after < 0;
  if (position == Same) {
    QORMathVector across(-before.GetY(), before.GetX(), 0);
    if (std::abs(before.GetX()) < QOREpsg && std::abs(before.GetY()) < QOREpsg) across = {1, 0, 0};
    return turned ? HalfTurn(line.GetOrigin(), across) : QORMathTransformation();
  }
  QORMathPoint from = line.EvalPoint(here);
  if (position == Parallel) {
    QORMathVector way = Projection(from, moved) - from;
    QORMathTransformation shift(way);
    return turned ? shift * HalfTurn(from, way) : shift;
  }
  if (position != Apart) return {};
  QORMathVector way = moved.EvalPoint(there) - from, axis = before ^ after;
  const double angle = before.AngleTo(after, axis);
  QORMathTransformation turn(QORMathLine(from, axis), angle);
  return way.Norm() > QOREpsg && distance > QOREpsg ? QORMathTransformation(way) * turn : turn;
}

QORMathTransformation QORFSpecialMove(QORBaseUnknown_var feature, QORMathTransformation computed) {
  TracedCall call("QORFSpecialMove", feature);
  if (!feature) return computed;
  QORPlane_var plane = feature->GetImpl()->IsAKindOf("Plane") ? feature : nullptr;
  if (plane) return LeastMove(plane->GetMathPlane(), computed);
  if (QORLine_var line = feature) return LeastMove(QORMathLine(line->GetOrigin(), line->GetDirection()), computed);
  return computed;
}
