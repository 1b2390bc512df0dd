#pragma once
// The kernel widens the tolerances of edges and corners while it searches, also those of the solid that it was given.
// People go on with that solid when nothing was found, or when they take the step back, and what worked before would be
// refused from then on.
#include <TopoDS_Shape.hxx>
#include <vector>

namespace qor::kernel {
class Tolerances {
 public:
  explicit Tolerances(const TopoDS_Shape&);

  // As they were, but for those of parts that the result shares, which may need them.
  void Restore(const TopoDS_Shape& result = {}) const;

 private:
  struct Usual {
    TopoDS_Shape part;
    double tolerance;
  };

  std::vector<Usual> all;
};
}  // namespace qor::kernel
