#pragma once
#include <vector>

#include "geometry/kernel/cells.h"

namespace qor::kernel {
// Cylinders and cones. Between two borders that run round the axis side by side they are filled with a strip of
// triangles, which is what the kernel makes of them after a long search.
bool IsRound(const QORZRKFace&);

// Draws such a face, which has the points of its borders already, each border up to one of these ends. False when they
// run in another way.
bool FillRound(QORZRKFace&, const std::vector<std::size_t>& ends);

// False when the surface has none there: it is the tip of a cone.
bool AddNormal(QORBodyMesh::Figure&, const Handle(Geom_Surface) &, const gp_Pnt2d& at);
// These points look where the triangles around them do.
void DirectTips(QORBodyMesh::Figure&, const std::vector<int>& tips);
}  // namespace qor::kernel
