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

bool CurvesOfEdges::Edge::IsMoved() const {
  auto& now = edge->Curves();
  return std::any_of(curves.begin(), curves.end(),
                     [&](auto& curve) { return std::find(now.begin(), now.end(), curve) == now.end(); });
}

bool CurvesOfEdges::AreMoved() const { return std::ranges::any_of(before, &Edge::IsMoved); }

void CurvesOfEdges::Restore() const {
  for (auto& one : before) {
    if (!one.IsMoved()) continue;
    BRep_ListOfCurveRepresentation all = one.curves;
    for (auto& curve : one.edge->Curves())
      if (curve->IsCurveOnSurface() && std::none_of(one.curves.begin(), one.curves.end(), [&](auto& own) {
            return own->IsCurveOnSurface() && own->Surface() == curve->Surface();
          }))
        all.Append(curve);
    one.edge->ChangeCurves() = all;
  }
}
}  // namespace qor::kernel
