#pragma once
// What edges know of the surfaces beside them. Where the kernel merges faces or closes gaps, it may move such a curve
// by a full turn of a round surface, also for faces that it leaves alone: every body that holds one would be spoilt.
#include <BRep_ListOfCurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <TopoDS_Shape.hxx>
#include <vector>

namespace qor::kernel {
class CurvesOfEdges {
 public:
  explicit CurvesOfEdges(const TopoDS_Shape&);

  bool AreMoved() const;

  // Gives back what was taken away. Those on surfaces that came since then stay.
  void Restore() const;

 private:
  struct Edge {
    Handle(BRep_TEdge) edge;
    BRep_ListOfCurveRepresentation curves;

    bool IsMoved() const;
  };

  std::vector<Edge> before;
};
}  // namespace qor::kernel
