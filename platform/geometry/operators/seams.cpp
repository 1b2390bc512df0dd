#include "geometry/operators/seams.h"

#include <BRep_Tool.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>

#include "geometry/kernel/kernel.h"

bool qor::kernel::EndAtSeams(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid) {
  TopTools_IndexedDataMapOfShapeListOfShape edgesAt, facesAt;
  TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
  TopExp::MapShapesAndUniqueAncestors(solid, TopAbs_EDGE, TopAbs_FACE, facesAt);
  // Where a seam was cut away, the edge in its place still closes the surface.
  auto closes = [&](const TopoDS_Shape& edge) {
    return std::ranges::any_of(facesAt.FindFromKey(edge),
                               [&](auto& face) { return BRep_Tool::IsClosed(TopoDS::Edge(edge), TopoDS::Face(face)); });
  };
  // A seam also ends within a rim, which the kernel rounds well.
  auto isSpoilt = [&](const TopoDS_Shape& corner) {
    auto& around = edgesAt.FindFromKey(corner);
    auto isSeen = [&](auto& edge) { return facesAt.FindFromKey(edge).Extent() > 1; };
    return std::ranges::count_if(around, isSeen) > 2 && std::ranges::any_of(around, closes);
  };
  return std::ranges::any_of(edges,
                             [&](auto& edge) { return std::ranges::any_of(PartsOf(edge, TopAbs_VERTEX), isSpoilt); });
}
