#pragma once
#include "geometry/kernel/kernel.h"

namespace qor::kernel {
// Corners that are typed to a thousandth and meant to lie on the same slanted line are as far apart at most.
inline constexpr double NearMiss = 1.5 * Resolution;

inline constexpr double Exact = 1e-9;  // what sums of round numbers are off by

// Whether a corner of one body lies that close to a face of the other, yet not on it.
bool NearlyMeet(const TopoDS_Shape&, const TopoDS_Shape&);
}  // namespace qor::kernel
