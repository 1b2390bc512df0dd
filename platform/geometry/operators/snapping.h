#pragma once
// Figures that touch but for the decimals that nobody typed.
#include <BRepTools_History.hxx>
#include <gp_Ax1.hxx>

#include "geometry/operators/loops.h"
#include "geometry/operators/walls.h"

namespace qor::kernel {
// Places that are typed with two decimals, and meant to be one, lie closer to each other.
inline constexpr double Typed = 0.0099;

// How far lines may lean that are meant to run that way. Along an axis of the drawing no decimals are lost: who types a
// slope there wants it.
double LeewayAlong(const gp_Dir&, const QORMathPlane* drawing);

// Corners of different figures that lie as close become one, and lines bend to those beside them. Curves stay as they
// are, and so do figures with details of that size. Writes what became of the lines; a figure that stays gives none.
std::vector<Ways> Snap(const std::vector<Ways>& figures, BRepTools_History&);

// The figure with those corners on the axis that lie as close to it.
Ways SnapTo(const gp_Ax1& axis, const QORMathPlane* drawing, const Ways& figure, BRepTools_History&);

// The figure with its circles counted from where they are farthest from the axis, if they make a thin, large ring about
// it. The kernel knows rings only by that, and takes minutes to draw one that it does not know.
Ways BeginAway(const gp_Ax1& axis, const Ways& figure, BRepTools_History&);

// The figure with those lines and corners on the walls that just miss them. What is drawn from it meets the body
// without gap or skin, and the kernel need not be told to overlook these, which leaves edges that later shapes stumble
// on.
Ways SnapTo(const Walls&, const Ways& figure, BRepTools_History&);
}  // namespace qor::kernel
