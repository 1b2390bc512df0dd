#include "geometry/kernel/points.h"

#include "NumKit/QORMathBox.h"

using qor::kernel::Behind;

QOR_REGISTER(QORZRKPoint, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPoint, QORCartesianPoint)
QOR_REGISTER(QORZRKPointOnCurve, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPointOnCurve, QORPointOnCurve)
QOR_REGISTER(QORZRKPointOnSurface, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKPointOnSurface, QORPointOnSurface)
QOR_REGISTER(QORZRKMacroPoint, Implementation, "QORGeometricObjects")
QOR_ANSWERS(QORZRKMacroPoint, QORPoint)

static QORMathBox BoxAt(const QORMathPoint& point) { return {point, point, 0}; }

QORMathBox QORZRKPoint::box() { return BoxAt(point); }

QORMathBox QORZRKPointOnCurve::box() { return BoxAt(GetPoint()); }

QORMathBox QORZRKPointOnSurface::box() { return BoxAt(GetPoint()); }

QORMathBox QORZRKMacroPoint::box() { return BoxAt(point); }

std::vector<QORZRKObject*> QORZRKPointOnCurve::Uses() const { return qor::kernel::Used(carrier); }

std::vector<QORZRKObject*> QORZRKPointOnSurface::Uses() const { return qor::kernel::Used(carrier); }

std::vector<QORZRKObject*> QORZRKMacroPoint::Uses() const {
  std::vector<QORZRKObject*> used;
  for (auto& made : points)
    if (auto* object = Behind<QORZRKObject>(made)) used.push_back(object);
  return used;
}

// Comes late into an object that may be in use already, so the new point's users are counted here.
void QORZRKMacroPoint::Include(const QORPoint_var& made) {
  points.push_back(made.Get());
  if (auto* object = Behind<QORZRKObject>(made); object && alive) ++object->users;
}
