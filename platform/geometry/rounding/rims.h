#pragma once
// A ring may stand on a plate like a bearing on its foot, with both flush in front. Where it overhangs the plate, the
// kernel cannot end a rounding or chamfer of its rim.
#include <array>
#include <optional>

#include "geometry/rounding/Wedge.h"

namespace qor::kernel {
using FacesAtEnds = std::array<Shapes, 2>;  // where an edge begins, and where it ends

// The rim is an edge between these sides, and ends at these other faces.
std::optional<Wedge> FindRimWedge(const TopoDS_Shape& rim, const Shapes& sides, const FacesAtEnds&, double size,
                                  bool isRound);
}  // namespace qor::kernel
