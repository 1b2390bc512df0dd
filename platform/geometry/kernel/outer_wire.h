#pragma once
#include <TopoDS_Face.hxx>
#include <TopoDS_Wire.hxx>

namespace qor::kernel {
// The same as the kernel's own search finds, which measures what every wire covers. In a plane, one that is shorter
// than the way across another does not lie around that, and a plate may have hundreds of bores.
TopoDS_Wire OuterWireOf(const TopoDS_Face&);
}  // namespace qor::kernel
