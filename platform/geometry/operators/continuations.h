#pragma once
#include <TopoDS_Shape.hxx>

class QORZRKBody;

namespace qor::kernel {
// Whether faces or edges might continue each other, so that they could become one. Quick, and in doubt true.
bool HasContinuations(const TopoDS_Shape&);
bool HasContinuations(QORZRKBody&);  // which remembers it
// Whether flat faces or edges are in pieces, as some roundings leave them. Slower, and sure.
bool HasPieces(const TopoDS_Shape&);
// Flat faces that continue each other: the kernel can merge them, but does not always find how.
bool HasPartedPlanes(const TopoDS_Shape&);
}  // namespace qor::kernel
