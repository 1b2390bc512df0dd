#include "geometry/rounding/inner_corners.h"

#include <BRepAlgoAPI_Cut.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakeHalfSpace.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <GC_MakeArcOfCircle.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <TopoDS_Edge.hxx>
#include <cmath>
#include <gp_Circ.hxx>
#include <gp_Lin.hxx>

#include "geometry/kernel/kernel.h"
#include "geometry/rounding/arcs.h"

namespace qor::kernel {
static constexpr double MostWidths = 1000;

TopoDS_Shape HalfSpace(const gp_Pnt& from, const gp_Vec& way) {
  const TopoDS_Face border = BRepBuilderAPI_MakeFace(gp_Pln(from, way));
  return BRepPrimAPI_MakeHalfSpace(border, from.Translated(way)).Solid();
}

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
  if (radius == 0) return gp_Vec(end, place) * gp_Vec(inwards);
  return radius - std::copysign(gp_Lin(middle, upwards).Distance(place), radius);
}

double Border::WayInto(const Border& other, double width) const {
  auto depthAt = [&](double way) { return std::min(other.DepthAt(At(way, 0)), other.DepthAt(At(way, width))); };
  double way = width;
  while (way < MostWidths * width && other.DepthAt(At(way, 0)) > 0 && depthAt(way) < 1.1 * width) way *= 1.1;
  return way;
}

double Border::WayBehind(const Border& other, double width) const {
  const double way = WayInto(other, width);
  return radius == 0 && other.radius > 0 ? std::max(way, 2 * WayToMiddle(other)) : way;
}

bool Border::MeetsWithin(const Border& arc, const Border& other) const {
  if (radius != 0 || other.radius != 0 || onwards.IsNormal(other.inwards, Precision::Angular())) return false;
  const double way = -other.DepthAt(end) / (onwards * other.inwards);
  return way > 0 && way < 2 * WayToMiddle(arc);
}

bool Border::IsJustReached(const Border& arc, double width) const {
  return radius == 0 && arc.radius > 0 && DepthAt(arc.middle) > 0 &&
         std::abs(arc.DepthAt(At(WayToMiddle(arc), 0)) - width) < Resolution;
}

TopoDS_Shape Border::Room(double behind, double width, const gp_Dir& down, const Slope& wall) const {
  const double before = -Back * width, deep = 3 * width;
  const double top = std::min(0., DepthAt(wall.foot));  // where the wall would end without its slope
  auto parallel = [&](double from, double to, double depth) -> TopoDS_Edge {
    const gp_Pnt first = At(from, depth), last = At(to, depth);
    if (radius == 0) return BRepBuilderAPI_MakeEdge(first, last);
    return BRepBuilderAPI_MakeEdge(GC_MakeArcOfCircle(first, At((from + to) / 2, depth), last).Value());
  };
  BRepBuilderAPI_MakeWire outline;
  if (radius > 0) {
    // Its axis runs as that of the wall, so that what is cut there continues it. Where its seam lay on that of the
    // wall, too, the kernel would often find nothing later.
    outline.Add(BRepBuilderAPI_MakeEdge(gp_Circ({middle, circle.Axis().Direction()}, radius - top)));
  } else {
    outline.Add(parallel(before, behind, top));
    outline.Add(BRepBuilderAPI_MakeEdge(At(behind, top), At(behind, deep)));
    outline.Add(parallel(behind, before, deep));
    outline.Add(BRepBuilderAPI_MakeEdge(At(before, deep), At(before, top)));
  }
  const TopoDS_Shape room =
      BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire(), true), 2 * width * gp_Vec(down), true).Shape();
  if (top > -Resolution) return room;
  return BRepAlgoAPI_Cut(room, Above(wall, down, before, behind)).Shape();
}

// What the slope has taken from an upright wall, or all round.
TopoDS_Shape Border::Above(const Slope& wall, const gp_Dir& down, double from, double to) const {
  auto moved = [&](const gp_Pnt& place) {
    return At(from, DepthAt(place)).Translated(gp_Vec(end, place) * gp_Vec(down) * gp_Vec(down));
  };
  const gp_Pnt first = At(from, 0), corner = At(from, DepthAt(wall.foot)), foot = moved(wall.foot);
  const gp_Ax1 along = radius == 0 ? gp_Ax1(end, onwards) : gp_Ax1(middle, upwards);
  BRepBuilderAPI_MakeWire outline(ArcToSweep(first, moved(wall.middle), foot, along));
  outline.Add(BRepBuilderAPI_MakeEdge(foot, corner));
  outline.Add(BRepBuilderAPI_MakeEdge(corner, first));
  const TopoDS_Face profile = BRepBuilderAPI_MakeFace(outline.Wire(), true);
  if (radius != 0) return BRepPrimAPI_MakeRevol(profile, along).Shape();
  return BRepPrimAPI_MakePrism(profile, (to - from) * gp_Vec(onwards), true).Shape();
}
}  // namespace qor::kernel
