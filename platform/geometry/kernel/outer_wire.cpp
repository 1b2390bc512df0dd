#include "geometry/kernel/outer_wire.h"

#include <BRepTools.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <limits>

namespace qor::kernel {
// Endless unless it is made of lines and circles.
static double LengthOf(const TopoDS_Shape& wire) {
  double length = 0;
  for (TopoDS_Iterator part(wire); part.More(); part.Next()) {
    if (part.Value().ShapeType() != TopAbs_EDGE) return std::numeric_limits<double>::infinity();
    TopLoc_Location place;
    double first, last;
    auto& curve = BRep_Tool::Curve(TopoDS::Edge(part.Value()), place, first, last);
    auto* circle = dynamic_cast<const Geom_Circle*>(curve.get());
    if (!circle && !dynamic_cast<const Geom_Line*>(curve.get())) return std::numeric_limits<double>::infinity();
    length += (last - first) * (circle ? circle->Radius() : 1);
  }
  return length;
}

TopoDS_Wire OuterWireOf(const TopoDS_Face& face) {
  const bool isFlat = BRep_Tool::Surface(face)->DynamicType() == STANDARD_TYPE(Geom_Plane);
  if (!isFlat || face.NbChildren() == 1) return BRepTools::OuterWire(face);
  TopoDS_Wire outer;
  gp_XY low, high;
  for (TopExp_Explorer walk(face, TopAbs_WIRE); walk.More(); walk.Next()) {
    if (!outer.IsNull() && LengthOf(walk.Current()) < (high - low).Modulus()) continue;
    auto& wire = TopoDS::Wire(walk.Current());
    double u1, u2, v1, v2;
    BRepTools::UVBounds(face, wire, u1, u2, v1, v2);
    if (!outer.IsNull() && (u1 > low.X() || u2 < high.X() || v1 > low.Y() || v2 < high.Y())) continue;
    outer = wire;
    low = {u1, v1};
    high = {u2, v2};
  }
  return outer;
}
}  // namespace qor::kernel
