#include "geometry/kernel/original.h"

#include <BRep_TEdge.hxx>
#include <BRep_TVertex.hxx>
#include <TopExp.hxx>
#include <TopTools_MapOfShape.hxx>
#include <algorithm>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
static BRep_TEdge& EdgeIn(const TopoDS_Shape& shape) { return static_cast<BRep_TEdge&>(*shape.TShape()); }

// Only where the kernel stores it can a tolerance become smaller again.
static auto AtStored(const TopoDS_Shape& part, auto&& visit) {
  if (part.ShapeType() == TopAbs_EDGE) return visit(EdgeIn(part));
  return visit(static_cast<BRep_TVertex&>(*part.TShape()));
}

static double ToleranceOf(const TopoDS_Shape& part) {
  return AtStored(part, [](auto& stored) { return stored.Tolerance(); });
}

Original::Original(const TopoDS_Shape& shape) {
  for (auto& edge : PartsOf(shape, TopAbs_EDGE)) parts.push_back({edge, ToleranceOf(edge), EdgeIn(edge).Curves()});
  for (auto& corner : PartsOf(shape, TopAbs_VERTEX)) parts.push_back({corner, ToleranceOf(corner), {}});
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
  auto hasChanged = [](auto& part) { return ToleranceOf(part.shape) != part.tolerance || part.HasMovedCurves(); };
  if (std::ranges::none_of(parts, hasChanged)) return;
  TopTools_MapOfShape shared;
  if (!result.IsNull()) TopExp::MapShapes(result, shared);
  for (auto& part : parts) {
    if (shared.Contains(part.shape)) continue;
    AtStored(part.shape, [&](auto& stored) { stored.Tolerance(part.tolerance); });
    if (part.HasMovedCurves()) part.RestoreCurves();
  }
}
}  // namespace qor::kernel
