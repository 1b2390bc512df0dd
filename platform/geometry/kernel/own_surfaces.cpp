#include "geometry/kernel/own_surfaces.h"

#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Curve.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
bool HasOwnSurface(const TopoDS_Face& face) {
  TopLoc_Location place;
  BRep_Tool::Surface(face, place);
  return place.IsIdentity();
}

// The edge also keeps what it knows of the former surface, on which other faces may lie. In a plane it may know
// nothing.
static void PutEdgeOn(const Handle(Geom_Surface) & surface, const TopoDS_Edge& edge, const TopoDS_Face& face,
                      const gp_Vec2d& way) {
  bool isKnown = false;
  double from, to;
  auto curveOn = [&](TopAbs_Orientation side) {
    const TopoDS_Edge seen = TopoDS::Edge(edge.Oriented(side));
    const Handle(Geom2d_Curve) curve = BRep_Tool::CurveOnSurface(seen, face, from, to, &isKnown);
    return isKnown ? Handle(Geom2d_Curve)::DownCast(curve->Translated(way)) : Handle(Geom2d_Curve)();
  };
  const Handle(Geom2d_Curve) curve = curveOn(TopAbs_FORWARD);
  if (!isKnown) return;
  const BRep_Builder builder;
  const double gap = BRep_Tool::Tolerance(edge);
  if (BRep_Tool::IsClosed(edge, face))
    builder.UpdateEdge(edge, curve, curveOn(TopAbs_REVERSED), surface, {}, gap);
  else
    builder.UpdateEdge(edge, curve, surface, {}, gap);
  builder.Range(edge, surface, {}, from, to);
}

TopoDS_Face PutOn(const Handle(Geom_Surface) & surface, const TopoDS_Face& given, const WayOfBorder& wayOf) {
  const TopoDS_Face face = TopoDS::Face(given.Oriented(TopAbs_FORWARD));
  const BRep_Builder builder;
  TopoDS_Face made;
  builder.MakeFace(made, surface, BRep_Tool::Tolerance(face));
  builder.NaturalRestriction(made, BRep_Tool::NaturalRestriction(face));
  for (TopoDS_Iterator border(face); border.More(); border.Next()) {
    const gp_Vec2d way = wayOf ? wayOf(border.Value()) : gp_Vec2d();
    for (auto& edge : PartsOf(border.Value(), TopAbs_EDGE))
      PutEdgeOn(surface, TopoDS::Edge(edge.Oriented(TopAbs_FORWARD)), face, way);
    builder.Add(made, border.Value());
  }
  return TopoDS::Face(made.Oriented(given.Orientation()));
}
}  // namespace qor::kernel
