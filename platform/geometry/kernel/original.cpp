#include "geometry/kernel/original.h"

#include <BRep_TEdge.hxx>
#include <BRep_TVertex.hxx>
#include <TopExp.hxx>
#include <TopTools_MapOfShape.hxx>
#include <algorithm>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
// Only where the kernel stores it can a tolerance become smaller again.
static BRep_TEdge& EdgeIn(const TopoDS_Shape& shape) { return static_cast<BRep_TEdge&>(*shape.TShape()); }

static BRep_TVertex& CornerIn(const TopoDS_Shape& shape) { return static_cast<BRep_TVertex&>(*shape.TShape()); }

Original::Original(const TopoDS_Shape& shape) {
  for (auto& edge : PartsOf(shape, TopAbs_EDGE))
    parts.push_back({edge, EdgeIn(edge).Tolerance(), {}, EdgeIn(edge).Curves()});
  for (auto& corner : PartsOf(shape, TopAbs_VERTEX))
    parts.push_back({corner, CornerIn(corner).Tolerance(), CornerIn(corner).Pnt(), {}});
}

bool Original::Part::HasChanged() const {
  if (shape.ShapeType() == TopAbs_EDGE) return EdgeIn(shape).Tolerance() != tolerance || HasMovedCurves();
  return CornerIn(shape).Tolerance() != tolerance || !CornerIn(shape).Pnt().IsEqual(place, 0);
}

void Original::Part::Restore() const {
  if (shape.ShapeType() == TopAbs_EDGE) {
    EdgeIn(shape).Tolerance(tolerance);
    if (HasMovedCurves()) RestoreCurves();
  } else {
    CornerIn(shape).Tolerance(tolerance);
    CornerIn(shape).Pnt(place);
  }
}

bool Original::Part::HasMovedCurves() const {
  if (curves.IsEmpty()) return false;
  auto& now = EdgeIn(shape).Curves();
  return std::any_of(curves.begin(), curves.end(),
                     [&](auto& curve) { return std::find(now.begin(), now.end(), curve) == now.end(); });
}

void Original::Part::RestoreCurves() const {
  BRep_ListOfCurveRepresentation all = curves;
  for (auto& curve : EdgeIn(shape).Curves())
    if (curve->IsCurveOnSurface() && std::none_of(curves.begin(), curves.end(), [&](auto& own) {
          return own->IsCurveOnSurface() && own->Surface() == curve->Surface();
        }))
      all.Append(curve);
  EdgeIn(shape).ChangeCurves() = all;
}

bool Original::HasMovedCurves() const { return std::ranges::any_of(parts, &Part::HasMovedCurves); }

void Original::RestoreCurves() const {
  for (auto& part : parts)
    if (part.HasMovedCurves()) part.RestoreCurves();
}

void Original::Restore(const TopoDS_Shape& result) const {
  if (std::ranges::none_of(parts, &Part::HasChanged)) return;
  TopTools_MapOfShape shared;
  if (!result.IsNull()) TopExp::MapShapes(result, shared);
  for (auto& part : parts)
    if (!shared.Contains(part.shape)) part.Restore();
}
}  // namespace qor::kernel
