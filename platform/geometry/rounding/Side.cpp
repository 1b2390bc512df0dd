#include "geometry/rounding/Side.h"

#include <BRepAdaptor_Surface.hxx>
#include <BRepGProp_Face.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <TopoDS.hxx>
#include <algorithm>

namespace qor::kernel {
Side::Side(const TopoDS_Shape& given, const TopoDS_Shape& edge) : face(TopoDS::Face(given)) {
  const TopoDS_Face forward = TopoDS::Face(face.Oriented(TopAbs_FORWARD));
  for (auto& wire : PartsOf(forward, TopAbs_WIRE)) {
    const Shapes all = PartsOf(wire, TopAbs_EDGE);
    const auto own = std::ranges::find_if(all, [&](auto& one) { return one.IsSame(edge); });
    if (own == all.end()) {
      others.push_back(wire);
      continue;
    }
    border = TopoDS::Edge(*own);
    around = all;
    if (!wire.IsSame(BRepTools::OuterWire(forward))) continue;
    within = TopoDS::Face(forward.EmptyCopied());
    BRep_Builder().Add(within, wire);
  }
}

// Then whatever runs along the edge at some distance from it keeps that.
bool Side::IsStraightAcross(const BRepAdaptor_Curve& edge) const {
  const BRepAdaptor_Surface surface(face);
  if (edge.GetType() == GeomAbs_Line) return surface.GetType() == GeomAbs_Plane;
  const gp_Ax1 axis = edge.Circle().Axis();
  auto isAbout = [&](const gp_Ax1& own) {
    return own.IsCoaxial(axis, Precision::Angular(), Precision::Confusion()) ||
           own.IsCoaxial(axis.Reversed(), Precision::Angular(), Precision::Confusion());
  };
  switch (surface.GetType()) {
    case GeomAbs_Plane:
      return surface.Plane().Axis().IsParallel(axis, Precision::Angular());
    case GeomAbs_Cylinder:
      return isAbout(surface.Cylinder().Axis());
    case GeomAbs_Cone:
      return isAbout(surface.Cone().Axis());
    default:
      return false;
  }
}

gp_Dir Side::NormalAt(double parameter) const {
  double first, last;
  const gp_Pnt2d at = BRep_Tool::CurveOnSurface(border, face, first, last)->Value(parameter);
  gp_Pnt place;
  gp_Vec normal;
  BRepGProp_Face(face).Normal(at.X(), at.Y(), place, normal);
  return normal;
}

// From the edge into the face.
gp_Dir Side::InwardsAt(const BRepAdaptor_Curve& edge, double parameter) const {
  gp_Pnt place;
  gp_Vec along;
  edge.D1(parameter, place, along);
  const bool isBack = (border.Orientation() == TopAbs_REVERSED) != (face.Orientation() == TopAbs_REVERSED);
  return NormalAt(parameter) ^ gp_Dir(isBack ? -along : along);
}
}  // namespace qor::kernel
