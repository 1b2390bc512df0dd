// What the geometric interfaces answer unless an implementing class knows better.
#include <cmath>
#include <ostream>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathPlane.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCrvEvalLocal.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORIOrientation.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"

QORGeoFactory_var QORIZRKObject::factory() { return {}; }

int QORIZRKObject::isA(int) { return 0; }

QORListValQORIZRKObject_var QORIZRKObject::children() { return {}; }

void QORIZRKObject::dump(std::ostream& stream) { stream << IsA() << "\n"; }

void QORIZRKObject::remove(int) {}

int QORIZRKObject::genericOperation(int) { return 0; }

QORMathBox QORGeometry::box() { return {}; }

QORListValQORGeometry_var QORGeometry::geometries() { return {}; }

void QORPoint::GetCoord(double& x, double& y, double& z) { GetPoint().GetCoord(x, y, z); }

double QORPoint::GetX() { return GetPoint().GetX(); }

double QORPoint::GetY() { return GetPoint().GetY(); }

double QORPoint::GetZ() { return GetPoint().GetZ(); }

void QORPoint::GetPoint(QORMathPoint& point) { point = GetPoint(); }

QORMathPoint QORCurve::point(const QORCrvParam& parameter) {
  QORCrvEvalLocal local;
  evaluate(EvalPoint, parameter, local);
  return local.point;
}

void QORLine::GetOrigin(QORMathPoint& origin) { origin = GetOrigin(); }

void QORLine::GetDirection(QORMathVector& direction) { direction = GetDirection(); }

void QORLine::evaluate(int, const QORCrvParam& parameter, QORCrvEvalLocal& local) {
  local.firstDerivative = GetDirection();
  local.secondDerivative = QORMathVector();
  local.point = GetOrigin() + parameter.value() * local.firstDerivative;
}

void QORCircle::evaluate(int, const QORCrvParam& parameter, QORCrvEvalLocal& local) {
  QORMathVector u, v;
  plane().GetDirections(u, v);
  double angle = parameter.value(), r = radius();
  QORMathVector arm = r * std::cos(angle) * u + r * std::sin(angle) * v;
  local.point = plane().GetOrigin() + arm;
  local.firstDerivative = r * std::cos(angle) * v - r * std::sin(angle) * u;
  local.secondDerivative = -arm;
}

QORMathDirection QORSurface::normal(const QORSurParam& parameter) {
  QORMathVector u, v;
  derivatives(parameter, u, v);
  return u ^ v;
}

int QORSurface::invert(const QORMathPoint&, QORSurParam&) { return 0; }

QORCurve_var QORSurface::iso(int, double) { return {}; }

QORSurface_var QORSurface::underlying() { return {}; }

void QORPlane::GetMathPlane(QORMathPlane& plane) { plane = GetMathPlane(); }

void QORPlane::frame(QORMathPoint& origin, QORMathVector& first, QORMathVector& second) {
  QORMathPlane plane = GetMathPlane();
  plane.GetOrigin(origin);
  plane.GetDirections(first, second);
}

void QORPlane::originAndNormal(QORMathPoint& origin, QORMathVector& normal) {
  QORMathPlane plane = GetMathPlane();
  plane.GetOrigin(origin);
  plane.GetNormal(normal);
}

QORMathPoint QORPlane::point(const QORSurParam& parameter) {
  return GetMathPlane().EvalPoint(parameter.u, parameter.v);
}

void QORPlane::derivatives(const QORSurParam&, QORMathVector& alongU, QORMathVector& alongV) {
  GetMathPlane().GetDirections(alongU, alongV);
}

int QORPlane::invert(const QORMathPoint& point, QORSurParam& parameter) {
  GetMathPlane().Project(point, parameter.u, parameter.v);
  return 1;
}

QORMathPoint QORIOrientation::GetOrientationPoint(const QORBody_var& body) { return GetCenter(body); }
