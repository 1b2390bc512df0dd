#pragma once
// Whether the kernel can work on shapes that come from a file.
#include <TopoDS_Shape.hxx>

namespace qor::kernel {
// They hold each other as shapes do, and none of their numbers lies beyond all models: there the kernel loops for ages.
// Whether a solid is sound is another question, which its next operation asks.
bool IsUsable(const TopoDS_Shape& shape);
}  // namespace qor::kernel
