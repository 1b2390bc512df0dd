#include "geometry/operators/flat_faces.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepGProp_Face.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Curve.hxx>
#include <Geom_Plane.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Edge.hxx>
#include <gp.hxx>
#include <gp_Circ.hxx>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"

namespace qor::kernel {
// Twice what lies between the origin and the border, seen against the normal; empty without a formula.
static std::optional<double> AreaBeside(const TopoDS_Edge& border, const gp_Vec& normal) {
  TopLoc_Location location;
  double first, last;
  if (BRep_Tool::Curve(border, location, first, last).IsNull()) return {};
  BRepAdaptor_Curve curve(border);
  gp_Vec from(gp::Origin(), curve.Value(first)), to(gp::Origin(), curve.Value(last));
  if (curve.GetType() == GeomAbs_Line) return normal.Dot(from.Crossed(to));
  if (curve.GetType() != GeomAbs_Circle) return {};
  gp_Circ circle = curve.Circle();
  gp_Vec center(gp::Origin(), circle.Location()), axis = circle.XAxis().Direction().Crossed(circle.YAxis().Direction());
  return normal.Dot(center.Crossed(to - from)) + circle.Radius() * circle.Radius() * axis.Dot(normal) * (last - first);
}

std::optional<FlatFace> FlatFaceOf(const TopoDS_Face& face) {
  TopLoc_Location location;
  Handle(Geom_Plane) plane = Handle(Geom_Plane)::DownCast(BRep_Tool::Surface(face, location));
  if (plane.IsNull()) return {};
  gp_Pln place = plane->Pln().Transformed(location.Transformation());
  gp_Vec normal = place.XAxis().Direction().Crossed(place.YAxis().Direction());
  if (face.Orientation() == TopAbs_REVERSED) normal.Reverse();
  double twice = 0;
  for (TopExp_Explorer border(face, TopAbs_EDGE); border.More(); border.Next()) {
    TopAbs_Orientation way = border.Current().Orientation();
    if (way != TopAbs_FORWARD && way != TopAbs_REVERSED) continue;  // bounds nothing
    std::optional<double> beside = AreaBeside(TopoDS::Edge(border.Current()), normal);
    if (!beside) return {};
    twice += way == TopAbs_FORWARD ? *beside : -*beside;
  }
  return FlatFace{twice / 2, normal.Dot(gp_Vec(gp::Origin(), place.Location()))};
}

gp_Dir OutwardsOf(const TopoDS_Face& face) {
  gp_Pnt place;
  gp_Vec normal;
  BRepGProp_Face(face).Normal(0, 0, place, normal);
  return normal;
}

void PlaceFlatFace(const TopoDS_Face& face, const QORMathPlane& given) {
  TopLoc_Location location;
  Handle(Geom_Plane) plane = Handle(Geom_Plane)::DownCast(BRep_Tool::Surface(face, location));
  if (plane.IsNull()) return;
  gp_Ax3 about = Kernel(given), place = plane->Position().Transformed(location);
  gp_Dir normal = place.XDirection().Crossed(place.YDirection());
  gp_Dir up = normal.IsParallel(about.Direction(), 1e-6) ? about.YDirection() : about.Direction();
  gp_Vec away(about.Location(), place.Location());
  gp_Ax3 wanted(about.Location().Translated(away.Dot(normal) * gp_Vec(normal)), normal,
                face.Orientation() == TopAbs_FORWARD ? up.Crossed(normal) : up);

  for (auto& edge : PartsOf(face, TopAbs_EDGE))  // their curves in the plane are made anew with the result
    BRep_Builder().UpdateEdge(TopoDS::Edge(edge), Handle(Geom2d_Curve)(), face, Precision::Confusion());
  plane->SetPosition(wanted.Transformed(location.Inverted()));
}
}  // namespace qor::kernel
