#pragma once
// What a rounding or chamfer takes or adds, as a body of its own: a milling cutter that runs along the edge.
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
}  // namespace qor::kernel
