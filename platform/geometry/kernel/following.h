#pragma once
// Splines that follow a function and keep its parameters. Kernel algorithms work on these, and they can be saved.
#include <Geom2d_BSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <functional>

#include "geometry/QORCrvParam.h"
#include "geometry/QORSurParam.h"

namespace qor::kernel {
inline constexpr double FollowingGap = 1e-7;  // the most that a spline may lie off its function

// Raise QOROperatorError for functions that are not smooth there.
Handle(Geom_BSplineCurve) FollowCurve(const std::function<gp_Pnt(double)>&, const QORCrvLimits&);
Handle(Geom2d_BSplineCurve) FollowCurve2d(const std::function<gp_Pnt2d(double)>&, const QORCrvLimits&);
Handle(Geom_BSplineSurface) FollowSurface(const std::function<gp_Pnt(double, double)>&, const QORSurLimits&);
}  // namespace qor::kernel
