#pragma once
#include "geometry/kernel/bodies.h"
class QORMathPlane;

namespace qor::kernel {
// What the kernel has to sweep for a profile: its faces, those that its closed flat wires bound, or its open wires. The
// edges in it are those of the profile. The faces lie in the plane, or each in one that follows its outline.
TopoDS_Shape SweptShapeOf(const QORZRKBody& profile, const QORMathPlane* plane = nullptr);
}  // namespace qor::kernel
