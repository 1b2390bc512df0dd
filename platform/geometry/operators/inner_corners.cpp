#include "geometry/operators/inner_corners.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <GC_MakeArcOfCircle.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TopoDS_Edge.hxx>
#include <cmath>
#include <gp_Circ.hxx>

#include "geometry/kernel/kernel.h"

namespace qor::kernel {
static constexpr double MostWidths = 1000;

Border::Border(const BRepAdaptor_Curve& curve, const gp_Pnt& end, const gp_Dir& onwards, const gp_Dir& intoFace)
    : end(end), onwards(onwards), inwards(intoFace), upwards(inwards ^ onwards) {
  if (curve.GetType() != GeomAbs_Circle) return;
  circle = curve.Circle();
  middle = circle.Location();
  radius = std::copysign(circle.Radius(), gp_Vec(end, middle) * gp_Vec(inwards));
}

bool Border::TurnsInto(const Border& other) const {
  return onwards * other.inwards > std::sin(SmoothAngle) && (radius != 0 || other.radius != 0);
}

gp_Pnt Border::At(double way, double depth) const {
  const gp_Pnt place = end.Translated(depth * gp_Vec(inwards));
  return radius == 0 ? place.Translated(way * gp_Vec(onwards)) : place.Rotated({middle, upwards}, -way / radius);
}

double Border::DepthAt(const gp_Pnt& place) const {
  return radius == 0 ? gp_Vec(end, place) * gp_Vec(inwards) : radius - std::copysign(middle.Distance(place), radius);
}

double Border::WayInto(const Border& other, double width) const {
  auto depthAt = [&](double way) { return std::min(other.DepthAt(At(way, 0)), other.DepthAt(At(way, width))); };
  double way = width;
  while (way < MostWidths * width && other.DepthAt(At(way, 0)) > 0 && depthAt(way) < 1.1 * width) way *= 1.1;
  return way;
}

TopoDS_Shape Border::Room(const Border& other, double width, const gp_Dir& down) const {
  auto parallel = [&](double from, double to, double depth) -> TopoDS_Edge {
    const gp_Pnt first = At(from, depth), last = At(to, depth);
    if (radius == 0) return BRepBuilderAPI_MakeEdge(first, last);
    return BRepBuilderAPI_MakeEdge(GC_MakeArcOfCircle(first, At((from + to) / 2, depth), last).Value());
  };
  BRepBuilderAPI_MakeWire outline;
  if (radius > 0) {
    outline.Add(BRepBuilderAPI_MakeEdge(circle));  // as it is, so that what is cut there continues the wall
  } else {
    const double before = -3 * width, behind = WayInto(other, width), deep = 3 * width;
    outline.Add(parallel(before, behind, 0));
    outline.Add(BRepBuilderAPI_MakeEdge(At(behind, 0), At(behind, deep)));
    outline.Add(parallel(behind, before, deep));
    outline.Add(BRepBuilderAPI_MakeEdge(At(before, deep), At(before, 0)));
  }
  return BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire(), true), 2 * width * gp_Vec(down)).Shape();
}
}  // namespace qor::kernel
