#pragma once
#include "geometry/QORCrvParam.h"
#include "geometry/QORGeometry.h"
#include "geometry/QORSurParam.h"
class QORMathBox2D;
class QORMathPoint;
class QORMathTransformation1D;
class QORMathTransformation2D;
QOR_DECLARE(QORSurface)
QOR_DECLARE(QORPCurve)

// A curve in the parameters of a surface.
class QORPCurve : public virtual QORGeometry {
  QOR_INTERFACE(QORPCurve, QORGeometry, "993c651d-139a-4289-b8d8-2d75c0fcacf8", "QORGeometricObjects")

  virtual QORSurface_var surface() = 0;
  virtual QORCrvLimits limits() = 0;
  virtual QORSurParam pointUV(const QORCrvParam& parameter) = 0;
  virtual QORMathPoint point(const QORCrvParam& parameter) = 0;  // in space
};
QOR_HANDLE(QORPCurve)
