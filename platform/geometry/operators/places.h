#pragma once
#include <TopoDS_Face.hxx>

#include "geometry/QORCurve.h"
#include "geometry/kernel/kernel.h"

namespace qor::kernel {
QORCrvLimits RangeOf(const QORCurve_var&);  // unbounded curves end where the model does
double ParameterAt(const gp_Pnt&, const QORCurve_var&, const QORCrvLimits& range);  // of the nearest place in the range
TopoDS_Face FaceOn(const QORSurface_var&);                                          // all of the surface
}  // namespace qor::kernel
