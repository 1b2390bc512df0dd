#pragma once
#include "geometry/QORGeometry.h"
#include "geometry/QORSurParam.h"
class QORMathDirection;
class QORMathPoint;
class QORMathVector;
QOR_DECLARE(QORCurve)
QOR_DECLARE(QORSurface)

class QORSurface : public virtual QORGeometry {
  QOR_INTERFACE(QORSurface, QORGeometry, "18904615-d1df-4881-96a4-eb7bd0447322", "QORGeometricObjects")

  virtual QORSurLimits limits() { return {}; }  // empty: without borders

  virtual QORMathPoint point(const QORSurParam& parameter) = 0;
  virtual void derivatives(const QORSurParam& parameter, QORMathVector& alongU, QORMathVector& alongV) = 0;
  virtual QORMathDirection normal(const QORSurParam& parameter);

  virtual int invertsPoints() { return 0; }  // 1 when it knows invert

  virtual int invert(const QORMathPoint& point, QORSurParam& parameter);  // number of solutions, the nearest out
  virtual QORCurve_var iso(int direction, double parameter);              // 1: the first parameter runs, 2: the second
  virtual QORSurface_var underlying();                                    // empty for all but wrapped surfaces
};
QOR_HANDLE(QORSurface)
