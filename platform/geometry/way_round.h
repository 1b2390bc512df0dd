#pragma once
#include "geometry/QORCell.h"
#include "geometry/QORSurParam.h"

namespace qor {
// How far the border of a face runs round the axis of its surface along this edge (u), and round the tube of a torus
// (v). That is forwards where the face begins, as its axis runs, and back where it ends, wherever the solid turns, also
// in a mirrored one. Zero for surfaces without an axis.
QORSurParam WayRound(const QORCell_var& face, const QORCell_var& edge);
}  // namespace qor
