#pragma once
#include "geometry/kernel/bodies.h"

namespace qor::kernel {
// What the kernel has to sweep for a profile: its faces, those that its closed flat wires bound, or its open wires. The
// edges in it are those of the profile.
TopoDS_Shape SweptShapeOf(const QORZRKBody& profile);
}  // namespace qor::kernel
