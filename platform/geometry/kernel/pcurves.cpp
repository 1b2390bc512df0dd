#include "geometry/kernel/pcurves.h"

#include <Geom2dAdaptor_Curve.hxx>
#include <gp_Circ2d.hxx>

#include "NumKit/QORMathBox.h"
#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

QOR_REGISTER(QORZRKPCurve, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPCurve, QORPCurve)
QOR_REGISTER(QORZRKPLine, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPLine, QORPLine)
QOR_REGISTER(QORZRKPCircle, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPCircle, QORPCircle)
QOR_REGISTER(QORZRKPSpline, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPSpline, QORPSpline)

QORSurParam QORZRKPCurve::pointUV(const QORCrvParam& parameter) {
  gp_Pnt2d point = curve->Value(parameter.value());
  return {point.X(), point.Y()};
}
QORMathPoint QORZRKPCurve::point(const QORCrvParam& parameter) { return carrier->point(pointUV(parameter)); }

QORMathBox QORZRKPCurve::box() {
  constexpr int steps = 64;
  QORMathBox box;
  for (int i = 0; i <= steps; ++i) box.AddInside(point({double(i) / steps, range}));
  return box;
}
std::vector<QORZRKObject*> QORZRKPCurve::Uses() const { return Used(carrier); }

QORSurParam QORZRKPCircle::centre() {
  gp_Pnt2d centre = Geom2dAdaptor_Curve(curve).Circle().Location();
  return {centre.X(), centre.Y()};
}
double QORZRKPCircle::radius() { return Geom2dAdaptor_Curve(curve).Circle().Radius(); }

namespace qor::kernel {
QORZRKPCurve* NewPCurve(const QORSurface_var& surface, const Handle(Geom2d_Curve) & curve, const QORCrvLimits& range) {
  switch (Geom2dAdaptor_Curve(curve).GetType()) {
    case GeomAbs_Line:
      return new QORZRKPLine(surface, curve, range);
    case GeomAbs_Circle:
      return new QORZRKPCircle(surface, curve, range);
    case GeomAbs_BezierCurve:
    case GeomAbs_BSplineCurve:
      return new QORZRKPSpline(surface, curve, range);
    default:
      return new QORZRKPCurve(surface, curve, range);
  }
}
}  // namespace qor::kernel
