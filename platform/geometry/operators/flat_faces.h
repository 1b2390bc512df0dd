#pragma once
// Areas of flat faces, from the formulas of their borders: much quicker than sums over the whole face.
#include <TopoDS_Face.hxx>
#include <optional>

namespace qor::kernel {
struct FlatFace {
  double area;
  double distance;  // of its plane from the origin, along the outer normal
};

// Empty for faces that are not flat or have borders other than lines and arcs.
std::optional<FlatFace> FlatFaceOf(const TopoDS_Face&);
}  // namespace qor::kernel
