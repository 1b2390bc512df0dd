#include "geometry/operators/QORCurveToCanonic.h"

#include <gce_MakeCirc.hxx>
#include <gp_Circ.hxx>
#include <vector>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "geometry/QORCircle.h"
#include "geometry/QORLine.h"
#include "geometry/operators/places.h"

using qor::kernel::Kernel, qor::kernel::Math;

using Points = std::vector<QORMathPoint>;

static QORCurve_var LineThrough(const Points& points, QORGeoFactory& factory) {
  auto &first = points.front(), &last = points.back();
  double length = first.DistanceTo(last);
  if (length < factory.resolution()) return {};
  QORMathVector along = (last - first) * (1 / length);
  for (auto& point : points)
    if (((point - first) ^ along).Norm() > factory.resolution()) return {};
  return factory.createLine(first, last);
}

// The piece of the circle begins at the first point and turns as the points do.
static QORCurve_var CircleThrough(const Points& points, QORGeoFactory& factory) {
  std::size_t third = points.size() / 3;
  gce_MakeCirc made(Kernel(points[0]), Kernel(points[third]), Kernel(points[2 * third]));
  if (!made.IsDone()) return {};
  QORMathPoint centre = Math(made.Value().Location());
  double radius = made.Value().Radius();
  QORMathVector x = (points[0] - centre) * (1 / radius);
  QORMathVector normal = Math(made.Value().Axis().Direction()), y = normal ^ x;
  auto angleOf = [&](const QORMathPoint& point) {
    double angle = std::atan2((point - centre) * y, (point - centre) * x);
    return angle < 0 ? angle + QOR2PI : angle;
  };
  if (angleOf(points[third]) > angleOf(points[2 * third])) y = -y;
  for (auto& point : points) {
    QORMathVector from = point - centre;
    if (std::hypot(from.Norm() - radius, from * normal) > factory.resolution()) return {};
  }
  bool isClosed = points.front().DistanceTo(points.back()) < factory.resolution();
  return factory.createCircle({centre, x, y}, radius, {0, isClosed ? QOR2PI : angleOf(points.back())});
}

void QORCurveToCanonic::perform() {
  constexpr int steps = 96;
  Points points;
  for (int i = 0; i <= steps; ++i) points.push_back(curve->point(limits.low + (limits.high - limits.low) * i / steps));
  result = LineThrough(points, *factory.operator->());
  if (!result) result = CircleThrough(points, *factory.operator->());
}

QORCurveToCanonic* CreateCurveToCanonic(const QORGeoFactory_var& factory, const QORCurve_var& curve,
                                        const QORPoint_var& start, const QORPoint_var& end, const QORCrvLimits* limits,
                                        int) {
  if (!factory || !curve || (!limits && !(start && end))) return nullptr;
  if (limits) return new QORCurveToCanonic(factory, curve, *limits);
  QORCrvLimits whole = qor::kernel::RangeOf(curve);
  bool isClosed = start->GetPoint().DistanceTo(end->GetPoint()) < factory->resolution();
  auto at = [&](const QORPoint_var& point) {
    return qor::kernel::ParameterAt(Kernel(point->GetPoint()), curve, whole);
  };
  return new QORCurveToCanonic(factory, curve, isClosed ? whole : QORCrvLimits(at(start), at(end)));
}
