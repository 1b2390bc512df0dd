#include "geometry/operators/seams.h"

#include <BRepExtrema_DistShapeShape.hxx>
#include <BRep_Tool.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>

#include "geometry/kernel/kernel.h"

bool qor::kernel::AreWithin(double distance, const TopoDS_Shape& one, const TopoDS_Shape& other) {
  BRepExtrema_DistShapeShape way(one, other);
  return way.IsDone() && way.Value() < distance;
}

bool qor::kernel::EndAtSeams(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double distance) {
  TopTools_IndexedDataMapOfShapeListOfShape edgesAt, facesAt;
  TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
  TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_EDGE, TopAbs_FACE, facesAt);
  auto isReached = [&](const TopoDS_Shape& corner, const TopoDS_Shape& face) {
    // Where a seam was cut away, the edge in its place still closes the surface.
    return std::ranges::any_of(PartsOf(face, TopAbs_EDGE), [&](auto& edge) {
      return BRep_Tool::IsClosed(TopoDS::Edge(edge), TopoDS::Face(face)) && AreWithin(distance, corner, edge);
    });
  };
  // A seam also ends within a rim, which the kernel rounds well.
  auto isSpoilt = [&](const TopoDS_Shape& corner) {
    auto& around = edgesAt.FindFromKey(corner);
    auto isSeen = [&](auto& edge) { return facesAt.FindFromKey(edge).Extent() > 1; };
    return std::ranges::count_if(around, isSeen) > 2 && std::ranges::any_of(around, [&](auto& edge) {
             return std::ranges::any_of(facesAt.FindFromKey(edge), [&](auto& face) { return isReached(corner, face); });
           });
  };
  return std::ranges::any_of(edges,
                             [&](auto& edge) { return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), isSpoilt); });
}
