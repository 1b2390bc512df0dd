#pragma once
#include <TopoDS_Edge.hxx>
#include <gp_Ax1.hxx>
#include <gp_Pnt.hxx>

namespace qor::kernel {
// An arc that is swept along a straight edge, or turned about the axis of a round one. Its circle begins where that is
// farthest from the axis: only then does the kernel see that a ring comes of it, with which it works many times faster.
TopoDS_Edge ArcToSweep(const gp_Pnt& first, const gp_Pnt& between, const gp_Pnt& last, const gp_Ax1& axis);
}  // namespace qor::kernel
