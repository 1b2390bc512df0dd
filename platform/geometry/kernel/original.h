#pragma once
// The kernel changes solids that it was only given. It widens the tolerances of edges and corners while it searches,
// and moves corners within them. It may also move what an edge knows of a round surface by a full turn, where it merges
// faces or closes gaps. People go on with such a solid when nothing was found, or when they take the step back, and
// what worked before would be refused.
#include <BRep_ListOfCurveRepresentation.hxx>
#include <TopoDS_Shape.hxx>
#include <gp_Pnt.hxx>
#include <vector>

namespace qor::kernel {
class Original {
 public:
  explicit Original(const TopoDS_Shape&);

  // As it was, but for edges and corners that the result shares, which may need the change.
  void Restore(const TopoDS_Shape& result = {}) const;

  bool HasMovedCurves() const;

  // Those on surfaces that came since then stay.
  void RestoreCurves() const;

 private:
  struct Part {
    TopoDS_Shape shape;
    double tolerance;
    gp_Pnt place;                           // of a corner
    BRep_ListOfCurveRepresentation curves;  // of an edge

    bool HasChanged() const;
    void Restore() const;
    bool HasMovedCurves() const;
    void RestoreCurves() const;
  };

  std::vector<Part> parts;
};
}  // namespace qor::kernel
