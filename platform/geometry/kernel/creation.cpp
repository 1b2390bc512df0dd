// What callers make in a container by hand.
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepLib.hxx>
#include <Geom2dAPI_Interpolate.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom2d_Line.hxx>
#include <GeomAPI_Interpolate.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <TColStd_HArray1OfReal.hxx>
#include <TColgp_HArray1OfPnt.hxx>
#include <TColgp_HArray1OfPnt2d.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Face.hxx>

#include "geometry/QORMathSetOfPointsNDTwoTangents.h"
#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/following.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

// The object kept is the geometry itself, never the selection that it was asked from.
template <class I>
static qor::Var<I> Bare(const qor::Var<I>& handle) {
  if (!handle) RaiseInput("No geometry to stand on");
  return handle.Get();
}

// Geometry that the caller asked for by itself.
template <class I, class T>
static qor::Var<I> Kept(const qor::Var<T>& made) {
  Behind<QORZRKObject>(made)->kept = true;
  return qor::Var<I>(made);
}

double QORZRKContainer::resolution(int) { return Resolution; }

double QORZRKContainer::modelSize() { return ModelSize; }

QORCartesianPoint_var QORZRKContainer::createPoint(const QORMathPoint& point) {
  RequireInModel(point);
  return Kept<QORCartesianPoint>(HandleOf<QORCartesianPoint>(Add(new QORZRKPoint(point))));
}

QORPointOnCurve_var QORZRKContainer::createPointOnCurve(const QORCurve_var& curve, const QORCrvParam& parameter) {
  return Kept<QORPointOnCurve>(HandleOf<QORPointOnCurve>(Add(new QORZRKPointOnCurve(Bare(curve), parameter))));
}

QORPointOnSurface_var QORZRKContainer::createPointOnSurface(const QORSurface_var& surface,
                                                            const QORSurParam& parameter) {
  return Kept<QORPointOnSurface>(HandleOf<QORPointOnSurface>(Add(new QORZRKPointOnSurface(Bare(surface), parameter))));
}

QORPointOnSurface_var QORZRKContainer::createPointOnSurface(const QORPointOnSurface_var& copied) {
  return createPointOnSurface(Bare(copied)->surface(), copied->parameter());
}

QORLine_var QORZRKContainer::createLine(const QORMathPoint& origin, const QORMathDirection& direction) {
  RequireInModel(origin);
  return Run([&] {
    Handle(Geom_Line) line = new Geom_Line(Kernel(origin), gp_Dir(Kernel(QORMathVector(direction))));
    return Kept<QORLine>(MakeCurve(HandleOf<QORGeoFactory>(this), line));
  });
}

QORLine_var QORZRKContainer::createLine(const QORMathPoint& from, const QORMathPoint& to) {
  RequireInModel(from);
  RequireInModel(to);
  if (from.DistanceTo(to) < Resolution) RaiseInput("A line between equal points");
  Handle(Geom_Line) line = new Geom_Line(Kernel(from), gp_Dir(Kernel(to - from)));
  return Kept<QORLine>(MakeCurve(HandleOf<QORGeoFactory>(this), line, {0, from.DistanceTo(to)}));
}

QORCircle_var QORZRKContainer::createCircle(const QORMathPlane& plane, double radius, const QORCrvLimits& angles) {
  RequireInModel(plane.GetOrigin());
  RequireLength(radius);
  Handle(Geom_Circle) circle = new Geom_Circle(Kernel(plane).Ax2(), radius);
  return Kept<QORCircle>(MakeCurve(HandleOf<QORGeoFactory>(this), circle, angles));
}

QORCurve_var QORZRKContainer::createSpline(const QORListVal<QORMathPoint>& points) {
  QORMathSetOfPointsNDTwoTangents set(3);
  for (auto& point : points) set.points.push_back({point.GetX(), point.GetY(), point.GetZ()});
  return createSpline(set, {});
}

// Tangents only count when there are both, and then only their directions.
static void CheckPoints(const QORMathSetOfPointsNDTwoTangents& set, std::size_t dimension) {
  auto fits = [&](auto& coordinates) { return coordinates.size() == dimension; };
  if (set.points.size() < 2 || !std::all_of(set.points.begin(), set.points.end(), fits))
    RaiseInput("No points for a spline");
  if (set.firstTangent.size() != set.lastTangent.size() || (!set.firstTangent.empty() && !fits(set.firstTangent)))
    RaiseInput("No tangents for a spline");
}

// The lengths of the chords, stretched to the limits.
template <class Points>
static Handle(TColStd_HArray1OfReal) ParametersOf(const Points& points, const QORCrvLimits& limits = {}) {
  int count = int(points.size());
  Handle(TColStd_HArray1OfReal) parameters = new TColStd_HArray1OfReal(1, count);
  parameters->SetValue(1, 0);
  for (int i = 1; i < count; ++i) parameters->SetValue(i + 1, parameters->Value(i) + points[i].Distance(points[i - 1]));
  if (limits.IsEmpty()) return parameters;
  double length = parameters->Value(count);
  for (auto& parameter : parameters->ChangeArray1())
    parameter = limits.low + (limits.high - limits.low) * parameter / length;
  return parameters;
}

QORCurve_var QORZRKContainer::createSpline(const QORMathSetOfPointsNDTwoTangents& set, const QORCrvLimits& limits) {
  CheckPoints(set, 3);
  return Run([&] {
    std::vector<gp_Pnt> points;
    for (auto& at : set.points) {
      RequireInModel({at[0], at[1], at[2]});
      points.emplace_back(at[0], at[1], at[2]);
    }
    Handle(TColgp_HArray1OfPnt) through = new TColgp_HArray1OfPnt(1, int(points.size()));
    for (int i = 1; i <= through->Upper(); ++i) through->SetValue(i, points[std::size_t(i - 1)]);
    Handle(TColStd_HArray1OfReal) parameters = ParametersOf(points, limits);
    double speed = points[0].Distance(points[1]) / (parameters->Value(2) - parameters->Value(1));
    GeomAPI_Interpolate spline(through, parameters, false, Precision::Confusion());
    if (!set.firstTangent.empty()) {
      auto directed = [&](auto& tangent) { return gp_Vec(gp_Dir(tangent[0], tangent[1], tangent[2])) * speed; };
      spline.Load(directed(set.firstTangent), directed(set.lastTangent), false);
    }
    spline.Perform();
    return Kept<QORCurve>(MakeCurve(HandleOf<QORGeoFactory>(this), spline.Curve()));
  });
}

QORPlane_var QORZRKContainer::createPlane(const QORMathPlane& plane) {
  RequireInModel(plane.GetOrigin());
  return Run([&] { return Kept<QORPlane>(MakeSurface(HandleOf<QORGeoFactory>(this), new Geom_Plane(Kernel(plane)))); });
}

QORPLine_var QORZRKContainer::createPLine(const QORSurface_var& surface, const QORSurParam& from,
                                          const QORSurParam& to) {
  gp_Pnt2d start(from.u, from.v), end(to.u, to.v);
  if (start.Distance(end) < Precision::PConfusion()) RaiseInput("A line between equal points");
  Handle(Geom2d_Line) line = new Geom2d_Line(start, gp_Dir2d(gp_Vec2d(start, end)));
  return Kept<QORPLine>(HandleOf<QORPCurve>(Add(NewPCurve(Bare(surface), line, {0, start.Distance(end)}))));
}

// Its parameters are lengths in space, as one parameter of the surface may be an angle and the other a length.
QORPSpline_var QORZRKContainer::createPSpline(const QORSurface_var& surface,
                                              const QORMathSetOfPointsNDTwoTangents& set) {
  CheckPoints(set, 2);
  return Run([&] {
    Handle(TColgp_HArray1OfPnt2d) through = new TColgp_HArray1OfPnt2d(1, int(set.points.size()));
    std::vector<gp_Pnt> points;
    for (auto& at : set.points) {
      points.push_back(Kernel(Bare(surface)->point({at[0], at[1]})));
      through->SetValue(int(points.size()), {at[0], at[1]});
    }
    Geom2dAPI_Interpolate spline(through, ParametersOf(points), false, Precision::PConfusion());
    if (!set.firstTangent.empty()) {
      auto directed = [&](auto& at, auto& tangent) {
        QORMathVector u, v;
        surface->derivatives({at[0], at[1]}, u, v);
        return gp_Vec2d(tangent[0], tangent[1]) / (u * tangent[0] + v * tangent[1]).Norm();
      };
      spline.Load(directed(set.points.front(), set.firstTangent), directed(set.points.back(), set.lastTangent), false);
    }
    spline.Perform();
    Handle(Geom2d_BSplineCurve) curve = spline.Curve();
    QORCrvLimits range(curve->FirstParameter(), curve->LastParameter());
    return Kept<QORPSpline>(HandleOf<QORPCurve>(Add(NewPCurve(Bare(surface), curve, range))));
  });
}

QORNonLinearTransfoPCurve_var QORZRKContainer::createNonLinearTransfoPCurve(
    const QORPCurve_var& source, double, double, const QORMathNonLinearTransformation2D& deformation,
    const QORSurface_var& surface) {
  if (!source) RaiseInput("No p-curve to bend");
  return Run([&] {
    // That of an edge goes with its edge, so the image stands on one of its own.
    auto* base = Add(NewPCurve(source->surface(), CurveOf(source), source->limits()));
    auto at = [&](double t) {
      QORSurParam from = base->pointUV(t);
      double coordinates[] = {from.u, from.v}, image[2];
      deformation.Eval(coordinates, image);
      return gp_Pnt2d(image[0], image[1]);
    };
    auto* bent = new QORZRKNonLinearTransfoPCurve(Bare(surface), FollowCurve2d(at, base->range), base, deformation);
    return Kept<QORNonLinearTransfoPCurve>(HandleOf<QORPCurve>(static_cast<QORZRKPCurve*>(Add(bent))));
  });
}

static TopoDS_Vertex EndAt(const QORVertex_var& given, const QORMathPoint& point) {
  if (!given) return BRepBuilderAPI_MakeVertex(Kernel(point));
  return TopoDS::Vertex(ShapeOf(QORGeometry_var(given)));
}

// Takes the curve as the kernel's edge builder wants it: on its own, or a p-curve with its surface.
template <class Curve, class... Carrier>
static TopoDS_Edge EdgeOn(const Curve& curve, const QORVertex_var& first, const QORVertex_var& last,
                          const Carrier&... carrier) {
  QORCrvLimits range = curve->limits();
  QORMathPoint from = curve->point(range.low), to = curve->point(range.high);
  TopoDS_Vertex start = EndAt(first, from);
  bool closed = !first && !last && from.DistanceTo(to) < Precision::Confusion();
  BRepBuilderAPI_MakeEdge edge(carrier..., start, closed ? start : EndAt(last, to), range.low, range.high);
  if (!edge.IsDone()) RaiseOperator("The edge does not reach its ends");
  return edge.Edge();
}

QOREdge_var QORZRKContainer::createEdge(const QORCurve_var& curve, const QORVertex_var& first,
                                        const QORVertex_var& last) {
  return Run([&] {
    TopoDS_Edge edge = EdgeOn(Bare(curve), first, last, CurveOf(curve));
    return HandleOf<QOREdge>(static_cast<QORZRKEdge*>(CellOn(edge)));
  });
}

QOREdge_var QORZRKContainer::createEdge(const QORPCurve_var& curve, const QORVertex_var& first,
                                        const QORVertex_var& last) {
  return Run([&] {
    TopoDS_Edge edge = EdgeOn(Bare(curve), first, last, CurveOf(curve), qor::kernel::SurfaceOf(curve->surface()));
    BRepLib::BuildCurve3d(edge);
    return HandleOf<QOREdge>(static_cast<QORZRKEdge*>(CellOn(edge)));
  });
}

QORBody_var QORZRKContainer::createBody() { return HandleOf<QORBody>(Add(new QORZRKBody)); }

QORDomain_var QORZRKContainer::createDomain(int dimension, int) {
  if (dimension < 0 || dimension > 3) RaiseInput("No dimension of a domain");
  auto* domain = new QORZRKDomain(dimension, {});
  domain->open = true;
  return HandleOf<QORDomain>(Add(domain));
}

QORBody_var QORZRKContainer::createInfinitePlane(int, int, const QORBody_var& skin, double, int, int) {
  QORPlane_var plane = skin && skin->cells(2).Size() == 1 ? skin->cells(2).Next()->geometry() : QORGeometry_var();
  if (!plane) RaiseInput("No skin on a plane");
  return Run([&] {
    BRepBuilderAPI_MakeFace face(qor::kernel::SurfaceOf(plane), -ModelSize, ModelSize, -ModelSize, ModelSize,
                                 Precision::Confusion());
    return HandleOf<QORBody>(BodyOn(face.Face()));
  });
}
