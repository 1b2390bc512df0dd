#include "geometry/kernel/tolerances.h"

#include <BRep_TEdge.hxx>
#include <BRep_TVertex.hxx>
#include <TopExp.hxx>
#include <TopTools_MapOfShape.hxx>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
// Only where the kernel stores it can a tolerance become smaller again.
static auto AtStored(const TopoDS_Shape& part, auto&& visit) {
  if (part.ShapeType() == TopAbs_EDGE) return visit(static_cast<BRep_TEdge&>(*part.TShape()));
  return visit(static_cast<BRep_TVertex&>(*part.TShape()));
}

static double ToleranceOf(const TopoDS_Shape& part) {
  return AtStored(part, [](auto& stored) { return stored.Tolerance(); });
}

Tolerances::Tolerances(const TopoDS_Shape& shape) {
  for (auto kind : {TopAbs_EDGE, TopAbs_VERTEX})
    for (auto& part : PartsOf(shape, kind)) all.push_back({part, ToleranceOf(part)});
}

void Tolerances::Restore(const TopoDS_Shape& result) const {
  std::vector<Usual> changed = all;
  std::erase_if(changed, [](auto& usual) { return ToleranceOf(usual.part) == usual.tolerance; });
  if (changed.empty()) return;
  TopTools_MapOfShape shared;
  if (!result.IsNull()) TopExp::MapShapes(result, shared);
  for (auto& [part, tolerance] : changed)
    if (!shared.Contains(part)) AtStored(part, [&](auto& stored) { stored.Tolerance(tolerance); });
}
}  // namespace qor::kernel
