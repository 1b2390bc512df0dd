// Dimensions end on the curves of sketches, and show how a curve would go on to where they end.
#include <algorithm>

#include "NumKit/QORMathPlane.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartDesk/dimensions/providing/QORDimElementAdapter.h"
#include "PartKernel/constraints/dimensions/QORDimMath.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/sketch_plane.h"
#include "scene/QOR3DPolylineGP.h"

class QORDimCurveAdapter : public QORDimElementAdapter {
  QOR_CLASS(QORDimCurveAdapter, QORBaseUnknown)
  QORMathPoint AdjustPoint(const QORMathPoint& point, const QORMathPoint& reference) override;
  QORGraphicPrimitive** GetExtensionPrimitives(const QORDimMath& math, int index, int& count) override;

 private:
  QORI2DCurve_var Curve() const { return GetImpl(); }  // empty for points

  QORMathPlane Plane() const;
};
QOR_REGISTER(QORDimCurveAdapter, CodeExtension, "RidadudovaZavuzazUI", "2DCircle", "2DEllipse", "2DParabola",
             "2DHyperbola", "2DSplineCurve", "2DPolynomialCurve", "2DLine", "2DPoint")
QOR_ANSWERS(QORDimCurveAdapter, QORIDimElementExtension)

QORMathPlane QORDimCurveAdapter::Plane() const { return qor::PlaneOf(QORI2DWFGeometry_var(GetImpl())->GetSketch()); }

static double FindParameter(const QORI2DCurve_var& curve, const QORMathPlane& plane, const QORMathPoint& point) {
  double u, v;
  plane.Project(point, u, v);
  return curve->GetParameter(QORMathPoint2D(u, v));
}

static QORMathPoint PointAt(const QORI2DCurve_var& curve, const QORMathPlane& plane, double parameter) {
  QORMathPoint2D there;
  curve->Evaluate(parameter, there);
  return plane.EvalPoint(there.GetX(), there.GetY());
}

QORMathPoint QORDimCurveAdapter::AdjustPoint(const QORMathPoint& point, const QORMathPoint& reference) {
  QORI2DCurve_var curve = Curve();
  if (!curve || curve->IsClosed() || curve->GetPeriod() != 0) return point;
  if (!curve->IsBounded()) return reference;
  QORMathPlane plane = Plane();
  double start, end;
  curve->GetLimits(start, end);
  double place = FindParameter(curve, plane, point);
  return PointAt(curve, plane, std::clamp(place, std::min(start, end), std::max(start, end)));
}

QORGraphicPrimitive** QORDimCurveAdapter::GetExtensionPrimitives(const QORDimMath& math, int index, int& count) {
  constexpr double slack = 1e-6, sag = 0.03;
  count = 0;
  QORI2DCurve_var curve = Curve();
  if (!curve || curve->IsClosed() || index > 1) return nullptr;
  QORMathPlane plane = Plane();
  double start, end, period = curve->GetPeriod();
  curve->GetLimits(start, end);
  if (start > end) std::swap(start, end);
  const QORMathPoint& point = index ? math.secondPoint : math.firstPoint;
  double place = FindParameter(curve, plane, point);
  auto isOnCurve = [&](double parameter) { return parameter >= start - slack && parameter <= end + slack; };
  if (isOnCurve(place) || (period != 0 && isOnCurve(place + period))) return nullptr;
  // Distances count from the centres of arcs, and no continuation leads there.
  if (period != 0 && PointAt(curve, plane, place).DistanceTo(point) > slack) return nullptr;
  // From the end on: what lay over the curve itself would be picked in its place.
  double from = place < start ? place : end, to = place < start ? start : place;
  if (period != 0) {
    from = start >= period ? start : end;
    to = start >= period ? end - period : start + period;
  }
  QORListVal<QORMathPoint2D> drawn;
  curve->Tessellate(from, to, sag, drawn);
  if (drawn.Size() < 2) return nullptr;
  std::vector<QORMathPointf> points;
  for (const QORMathPoint2D& point : drawn)
    points.push_back(QORMathPointf(plane.EvalPoint(point.GetX(), point.GetY())));
  count = 1;
  return new QORGraphicPrimitive* [1] { new QOR3DPolylineGP(points) };
}
