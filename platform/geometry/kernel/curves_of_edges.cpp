#include "geometry/kernel/curves_of_edges.h"

#include <algorithm>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
CurvesOfEdges::CurvesOfEdges(const TopoDS_Shape& shape) {
  for (auto& part : PartsOf(shape, TopAbs_EDGE)) {
    Handle(BRep_TEdge) edge = Handle(BRep_TEdge)::DownCast(part.TShape());
    before.push_back({edge, edge->Curves()});
  }
}

bool CurvesOfEdges::Restore() const {
  bool isRestored = false;
  for (auto& [edge, curves] : before) {
    auto& now = edge->ChangeCurves();
    auto isThere = [&](auto& curve) { return std::find(now.begin(), now.end(), curve) != now.end(); };
    if (std::all_of(curves.begin(), curves.end(), isThere)) continue;
    now = curves;
    isRestored = true;
  }
  return isRestored;
}
}  // namespace qor::kernel
