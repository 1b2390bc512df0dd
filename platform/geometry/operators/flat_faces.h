#pragma once
// Areas and planes of flat faces.
#include <TopoDS_Face.hxx>
#include <gp_Dir.hxx>
#include <optional>

class QORMathPlane;

namespace qor::kernel {
struct FlatFace {
  double area;
  double distance;  // of its plane from the origin, along the outer normal
};

// From the formulas of its borders, much quicker than sums over the whole face. Empty for faces that are not flat or
// have borders other than lines and arcs.
std::optional<FlatFace> FlatFaceOf(const TopoDS_Face&);

// Where a flat face looks, away from the solid.
gp_Dir OutwardsOf(const TopoDS_Face&);

// What people draw on a face counts from its plane, so that must not depend on its borders: it gets its origin where
// that of the given plane is seen on it, and from outside its second direction runs along the normal of that, as far as
// it can. Other faces stay as they are.
void PlaceFlatFace(const TopoDS_Face&, const QORMathPlane& about);
}  // namespace qor::kernel
