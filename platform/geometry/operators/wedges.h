#pragma once
// An edge may end on a face that is narrower than what a rounding or chamfer takes there, as where the corner of a lid
// stands over the round corner of its box. The kernel finds nothing then, or goes on along the box. It also leaves
// alone edges whose sides hardly differ, and fails where edges go on in each other with so slight a bend.
#include <TopoDS_Shape.hxx>
#include <vector>

namespace qor::kernel {
// What is taken from the solid there, between two flat faces and as long as the edge.
struct Wedge {
  TopoDS_Shape edge, solid;
  TopoDS_Shape cut;  // its face that shows afterwards
};

// None where the kernel does well, and where more than a wedge is to be taken.
std::vector<Wedge> FindWedges(const std::vector<TopoDS_Shape>& edges, const TopoDS_Shape& solid, double size,
                              bool isRound);
}  // namespace qor::kernel
