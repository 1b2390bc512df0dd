#include "geometry/operators/places.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <ShapeAnalysis_Curve.hxx>

namespace qor::kernel {
QORCrvLimits RangeOf(const QORCurve_var& curve) {
  QORCrvLimits range = curve->limits();
  return range.IsEmpty() ? QORCrvLimits(-ModelSize, ModelSize) : range;
}

double ParameterAt(const gp_Pnt& point, const QORCurve_var& curve, const QORCrvLimits& range) {
  return Run([&] {
    gp_Pnt there;
    double parameter = 0;
    ShapeAnalysis_Curve().Project(CurveOf(curve), point, Precision::Confusion(), there, parameter, range.low,
                                  range.high);
    return parameter;
  });
}

TopoDS_Face FaceOn(const QORSurface_var& surface) {
  QORSurLimits limits = surface->limits();
  if (limits.IsEmpty()) limits = {{-ModelSize, -ModelSize}, {ModelSize, ModelSize}};
  return BRepBuilderAPI_MakeFace(SurfaceOf(surface), limits.low.u, limits.high.u, limits.low.v, limits.high.v,
                                 Precision::Confusion());
}
}  // namespace qor::kernel
