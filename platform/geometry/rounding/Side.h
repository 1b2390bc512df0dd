#pragma once
// A face beside an edge.
#include <BRepAdaptor_Curve.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
struct Side {
  Side(const TopoDS_Shape& face, const TopoDS_Shape& edge);

  bool IsStraightAcross(const BRepAdaptor_Curve&) const;
  gp_Dir NormalAt(double parameter) const;
  gp_Dir InwardsAt(const BRepAdaptor_Curve& edge, double parameter) const;

  TopoDS_Face face;
  TopoDS_Edge border;  // as the edge runs round the face
  TopoDS_Face within;  // the same without its other borders; null when the edge runs round a hole
  Shapes around;       // the edge and those that it goes on in
  Shapes others;       // the other borders
};
}  // namespace qor::kernel
