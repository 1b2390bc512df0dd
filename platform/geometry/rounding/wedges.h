#pragma once
// Which edges need a wedge. The kernel works on the faces beside the edge, and finds nothing where these end within the
// width. So it is with a hole near the edge, and where the corner of a lid stands over the round corner of its box. It
// also leaves alone edges whose sides hardly differ, and fails where edges go on in each other with so slight a bend.
#include "geometry/rounding/Wedge.h"

namespace qor::kernel {
// For those where the kernel finds nothing or a wrong solid.
std::vector<Wedge> FindNeededWedges(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound);

// For all, where those were in vain; none when these would be the same, or when more than wedges is to be taken.
std::vector<Wedge> FindWedges(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound);

// What is to be added at the feet of walls, as far as the plate below and the wall reach. The kernel finds nothing
// where a wall overhangs the plate.
std::vector<Wedge> FindFeet(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound);

// The same where one fades out at the beginning of an outer edge, which goes on over it. The kernel may not find that
// way as long as it sees a ring in the foot, so here it does not.
std::vector<Wedge> FindFadingFeet(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound);

// Those where walls meet the plate below or each other.
Shapes FeetAmong(const Shapes& edges, const TopoDS_Shape& solid);

// Whether one of the edges ends where shapes only touch: another edge leaves that corner in the same direction.
bool EndWhereShapesTouch(const Shapes& edges, const TopoDS_Shape& solid);

// Whether the faces beside each edge are wide enough for it all along.
bool HaveRoomAside(const Shapes& edges, const TopoDS_Shape& solid, double size, bool isRound);
}  // namespace qor::kernel
