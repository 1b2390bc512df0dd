#pragma once
// What a rounding or chamfer takes, as a body of its own: a milling cutter that runs along the edge. The kernel works
// on the faces beside the edge instead, and finds nothing where these end within the width. So it is with a hole near
// the edge, and where the corner of a lid stands over the round corner of its box. It also leaves alone edges whose
// sides hardly differ, and fails where edges go on in each other with so slight a bend.
#include "geometry/kernel/bodies.h"

namespace qor::kernel {
struct Wedge {
  struct Cut {
    TopoDS_Shape edge, face;
  };

  bool Dresses(const TopoDS_Shape& one) const { return one.IsSame(edge) || Has(rest, one); }

  TopoDS_Shape edge, solid;
  TopoDS_Shape cut;           // its face that shows afterwards
  Shapes sides{};             // those that lie on the faces beside the edge, or beyond the solid
  Shapes taken{};             // those faces beside the edge of which it takes the whole width
  std::vector<Cut> others{};  // what shows of the cuts along other edges that end it
  Shapes rest{};              // of a ring in several parts, which it takes with the edge
};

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
