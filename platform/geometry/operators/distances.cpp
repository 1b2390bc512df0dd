// Shortest ways and projections.
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <GeomAPI_IntCS.hxx>
#include <GeomAPI_ProjectPointOnSurf.hxx>
#include <Geom_Line.hxx>
#include <ShapeAnalysis_Surface.hxx>
#include <TopExp_Explorer.hxx>

#include "geometry/QORDistanceMinTopo.h"
#include "geometry/QORProjection.h"
#include "geometry/kernel/bodies.h"
#include "geometry/operators/places.h"

using namespace qor::kernel;

// Lone geometry becomes a vertex, an edge or a face, so that everything is measured alike.
static TopoDS_Shape MeasuredShapeOf(const QORGeometry_var& geometry, const QORCrvLimits& range) {
  if (QORPoint_var point = geometry) return BRepBuilderAPI_MakeVertex(Kernel(point->GetPoint()));
  if (QORCurve_var curve = geometry) return BRepBuilderAPI_MakeEdge(CurveOf(curve), range.low, range.high);
  if (QORSurface_var surface = geometry) return FaceOn(surface);
  return ShapeOf(geometry);
}

// The smallest cell of the body that holds what the kernel reached: that may be a seam or its end.
static QORCell_var CellAround(const QORZRKBody& body, const TopoDS_Shape& reached) {
  for (auto& cells : body.Table())
    for (auto& cell : cells)
      for (TopExp_Explorer part(cell->shape, reached.ShapeType()); part.More(); part.Next())
        if (part.Current().IsSame(reached)) return HandleOf<QORCell>(+cell);
  return {};
}

void QORDistanceMin::perform() {
  TopoDS_Shape shapes[2];
  for (int i : {0, 1}) {
    auto& side = sides[i];
    if (QORCurve_var curve = side.geometry; curve && side.limits.IsEmpty()) side.limits = RangeOf(curve);
    shapes[i] = MeasuredShapeOf(side.geometry, side.limits);
  }
  auto search = MakeAlgorithm<BRepExtrema_DistShapeShape>();
  Shielded([&] {
    search->LoadS1(shapes[0]);
    search->LoadS2(shapes[1]);
    search->Perform();
  });
  if (!search->IsDone() || !search->NbSolution()) RaiseOperator("No shortest way");
  nearest = search->Value();

  for (int i : {0, 1}) {
    auto& side = sides[i];
    const gp_Pnt point = i ? search->PointOnShape2(1) : search->PointOnShape1(1);
    side.point = Math(point);
    side.cell = side.geometry;
    if (auto* body = Behind<QORZRKBody>(side.geometry))
      side.cell = CellAround(*body, i ? search->SupportOnShape2(1) : search->SupportOnShape1(1));
    QORGeometry_var carrier = side.cell ? side.cell->geometry() : side.geometry;
    if (QORCurve_var curve = carrier) {
      side.onCurve = ParameterAt(point, curve, side.limits.IsEmpty() ? RangeOf(curve) : side.limits);
    } else if (QORSurface_var surface = carrier) {
      gp_Pnt2d place = ShapeAnalysis_Surface(qor::kernel::SurfaceOf(surface)).ValueOfUV(point, Precision::Confusion());
      side.onSurface = {place.X(), place.Y()};
    }
  }
}

double DistanceTo(const QORMathPoint& point, const QORGeometry_var& geometry) {
  if (!geometry) return std::numeric_limits<double>::infinity();
  return Run([&] {
    return BRepExtrema_DistShapeShape(BRepBuilderAPI_MakeVertex(Kernel(point)), MeasuredShapeOf(geometry, {})).Value();
  });
}

template <class Operator>
static Operator* Between(const QORGeometry_var& first, const QORGeometry_var& second) {
  return first && second ? new Operator(first, second) : nullptr;
}

QORDistanceMin* CreateDistanceMin(const QORGeoFactory_var&, const QORGeometry_var& first, const QORGeometry_var& second,
                                  int, int) {
  return Between<QORDistanceMin>(first, second);
}

QORDistanceMin* QORDynCreateDistanceMin(const QORGeoFactory_var&, const QORGeometry_var& first,
                                        const QORGeometry_var& second, int) {
  return Between<QORDistanceMin>(first, second);
}

QORDistanceMinTopo* CreateDistanceMinTopo(const QORGeoFactory_var&, const QORBody_var& first, const QORBody_var& second,
                                          int) {
  return Between<QORDistanceMinTopo>(first, second);
}

QORProjection::QORProjection(const QORPoint_var& point, const QORSurface_var& surface,
                             const QORMathDirection* direction)
    : point(point), surface(surface), direction(direction ? std::optional(*direction) : std::nullopt) {}

void QORProjection::perform() {
  const gp_Pnt from = Kernel(point->GetPoint());
  Handle(Geom_Surface) onto = qor::kernel::SurfaceOf(surface);
  std::vector<Solution> all;
  auto add = [&](const gp_Pnt& place, double u, double v) {
    all.push_back({Math(place), {u, v}, place.Distance(from)});
  };
  double u, v, w;
  if (direction) {
    GeomAPI_IntCS cut(new Geom_Line(from, gp_Dir(Kernel(QORMathVector(*direction)))), onto);
    for (int i = 1; cut.IsDone() && i <= cut.NbPoints(); ++i) {
      cut.Parameters(i, u, v, w);
      add(cut.Point(i), u, v);
    }
  } else {
    GeomAPI_ProjectPointOnSurf feet(from, onto);
    for (int i = 1; i <= feet.NbPoints(); ++i) {
      feet.Parameters(i, u, v);
      add(feet.Point(i), u, v);
    }
  }
  if (all.empty()) RaiseOperator("The point has no projection on the surface");
  std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
  for (auto& solution : all) found.Append(solution);
}

QORProjection* QORDynCreateProjection(const QORGeoFactory_var&, const QORPoint_var& point,
                                      const QORSurface_var& surface, const QORMathDirection* direction, int) {
  return point && surface ? new QORProjection(point, surface, direction) : nullptr;
}
