#include "neighbours/sketch/feature/Profile.h"
#include "neighbours/sketch/feature/elements.h"

#include "geometry/QORCircle.h"
#include "geometry/QOREdge.h"
#include "geometry/QORLine.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/QORVertex.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "neighbours/sketch/feature/settle_sketch.h"
#include "neighbours/sketch/settling/join_ends.h"

namespace neighbours {
namespace {
// Edges that share the vertices where they meet.
class Edges {
 public:
  Edges(const QORMathPlane& plane, const QORGeoFactory_var& factory) : plane(plane), factory(factory) {}

  QOREdge_var Make(const Drawn& drawn) {
    QORCrvLimits limits = drawn.Limits();
    QORMathPoint ends[] = {InSpace(drawn.Evaluate(limits.low)), InSpace(drawn.Evaluate(limits.high))};
    if (drawn.shape == Drawn::Line) return Between(factory->createLine(ends[0], ends[1]), ends);
    QORMathPlane round(InSpace(drawn.At(0)), plane.GetFirstDirection(), plane.GetSecondDirection());
    if (drawn.shape == Drawn::Arc) return Between(factory->createCircle(round, drawn.Radius(), limits), ends);
    QORCurve_var circle = factory->createCircle(round, drawn.Radius());
    QOREdge_var edge = factory->createEdge(circle);
    circle->remove();  // the edge has its own
    return edge;
  }

 private:
  QORMathPoint InSpace(const QORMathPoint2D& point) const { return plane.EvalPoint(point.GetX(), point.GetY()); }

  QOREdge_var Between(const QORCurve_var& curve, const QORMathPoint (&ends)[2]) {
    QOREdge_var edge = factory->createEdge(curve, Find(ends[0]), Find(ends[1]));
    curve->remove();
    for (int i : {0, 1})
      if (!Find(ends[i])) vertices.emplace_back(ends[i], edge->vertex(i + 1));
    return edge;
  }

  QORVertex_var Find(const QORMathPoint& point) const {
    for (auto& [place, vertex] : vertices)
      if (place.DistanceTo(point) < Joined) return vertex;
    return nullptr;
  }

  const QORMathPlane& plane;
  QORGeoFactory_var factory;
  std::vector<std::pair<QORMathPoint, QORVertex_var>> vertices;
};
}  // namespace

bool IsInProfile(const QORISpecObject_var& element) {
  int construction = 1;
  QORI2DProperties_var properties = element;
  if (properties) properties->GetConstruction(construction);
  Drawn drawn = ReadDrawn(element);
  return drawn && drawn.shape != Drawn::Point && !construction;
}

Profile MakeProfile(const QORListValQORISpecObject_var& elements, const QORMathPlane& plane,
                    const QORGeoFactory_var& factory) {
  Profile profile;
  std::vector<Drawn> drawn;
  for (const QORISpecObject_var& element : elements) {
    if (!IsInProfile(element)) continue;
    drawn.push_back(ReadDrawn(element));
    profile.names.Append(QORUnicodeString(QORI2DGeomReport_var(element)->GetReportName().Characters()));
  }
  JoinEnds(drawn, Joined);  // the kernel wants them closer
  Edges edges(plane, factory);
  QORListPtrQORCell list;
  for (const Drawn& element : drawn) {
    QORCell_var edge = edges.Make(element);
    list.Append(edge);
    profile.cells.Append(edge);
  }
  if (!list.Size()) return profile;

  QORTopBodyTools::BuildBody(factory, list, {}, profile.body);
  for (const QORCell_var& end : QORTopBodyTools::GetDomainBoundingCells(profile.body, 0)) {
    QORBoundedCell use = end->bounded(profile.body)[1];
    QORUnicodeString edge = profile.names[profile.cells.Locate(use.cell)];
    profile.cells.Append(end);
    profile.names.Append(edge + (use.side > 0 ? ".1" : ".2"));
  }
  return profile;
}
}  // namespace neighbours
