#pragma once
// What meets at the edges and corners of a solid, and how it lies there.
#include <BRepAdaptor_Curve.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Plane.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Vertex.hxx>
#include <algorithm>
#include <cmath>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
struct Neighbours {
  explicit Neighbours(const TopoDS_Shape& solid) : solid(solid) {
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_FACE, facesAt);
    TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_EDGE, TopAbs_FACE, facesOf);
  }

  // The faces at that corner that are not beside the edge.
  Shapes EndsAt(const TopoDS_Shape& edge, const TopoDS_Shape& corner) const {
    const TopTools_ListOfShape &faces = facesAt.FindFromKey(corner), &sides = facesOf.FindFromKey(edge);
    Shapes ends;
    for (auto& face : faces)
      if (std::ranges::none_of(sides, [&](auto& side) { return side.IsSame(face); })) ends.push_back(face);
    return ends;
  }

  const TopoDS_Shape solid;
  TopTools_IndexedDataMapOfShapeListOfShape edgesAt, facesAt, facesOf;
};

inline Handle(Geom_Surface) SurfaceOf(const TopoDS_Shape& face) { return BRep_Tool::Surface(TopoDS::Face(face)); }

inline bool IsFlat(const TopoDS_Shape& face) { return SurfaceOf(face)->IsKind(STANDARD_TYPE(Geom_Plane)); }

inline double MiddleOf(const BRepAdaptor_Curve& curve) { return (curve.FirstParameter() + curve.LastParameter()) / 2; }

inline gp_Pnt PointOf(const TopoDS_Shape& corner) { return BRep_Tool::Pnt(TopoDS::Vertex(corner)); }

// From the corner into the edge.
inline gp_Dir Along(const TopoDS_Shape& edge, const TopoDS_Shape& corner) {
  const BRepAdaptor_Curve curve(TopoDS::Edge(edge));
  const bool isFirst = corner.IsSame(TopExp::FirstVertex(TopoDS::Edge(edge.Oriented(TopAbs_FORWARD))));
  gp_Pnt place;
  gp_Vec along;
  curve.D1(isFirst ? curve.FirstParameter() : curve.LastParameter(), place, along);
  return isFirst ? along : -along;
}

inline bool AreStraight(const TopoDS_Shape& one, const TopoDS_Shape& other) {
  return BRepAdaptor_Curve(TopoDS::Edge(one)).GetType() == GeomAbs_Line &&
         BRepAdaptor_Curve(TopoDS::Edge(other)).GetType() == GeomAbs_Line;
}

inline double RadiusOf(const TopoDS_Shape& edge) {
  const BRepAdaptor_Curve curve(TopoDS::Edge(edge));
  return curve.GetType() == GeomAbs_Circle ? curve.Circle().Radius() : HUGE_VAL;
}
}  // namespace qor::kernel
