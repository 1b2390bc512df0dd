#pragma once
// The kernel lists what it makes in an order of its own, and on that depends what it makes next: on which side a round
// edge begins, or whether it finds a rounding at all. So what it did not get (reach.h) goes where the kernel would have
// listed it.
#include <TopoDS_Face.hxx>
#include <vector>

namespace qor::kernel {
// From the first part over its borders to those beside it, and so on. So the kernel lists faces.
std::vector<TopoDS_Shape> Walk(const TopoDS_Shape& first, const std::vector<TopoDS_Shape>& all,
                               TopAbs_ShapeEnum border = TopAbs_EDGE);

bool AreWalked(const std::vector<TopoDS_Shape>& faces);

std::vector<TopoDS_Shape> BordersOf(const TopoDS_Face&);

// The borders of a flat face with holes that the kernel did not get, after a boolean operation made it anew. Their
// order also depends on those that are gone.
std::vector<TopoDS_Shape> BordersAsCombined(const TopoDS_Face& made, const TopoDS_Face& before,
                                            std::vector<TopoDS_Shape> holes, const std::vector<TopoDS_Shape>& gone);

// The same after edges were rounded or cut.
std::vector<TopoDS_Shape> BordersAsDressed(const TopoDS_Face& made, const TopoDS_Face& before,
                                           const std::vector<TopoDS_Shape>& holes);
}  // namespace qor::kernel
