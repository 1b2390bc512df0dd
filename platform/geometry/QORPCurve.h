#pragma once
#include "geometry/QORCrvParam.h"
#include "geometry/QORGeometry.h"
#include "geometry/QORSurParam.h"
class QORMathPoint;
class QORMathTransformation1D;
QOR_DECLARE(QORSurface)
QOR_DECLARE(QORPCurve)

// A curve in the parameters of a surface.
class QORPCurve : public virtual QORGeometry {
  QOR_INTERFACE(QORPCurve, QORGeometry, "993c651d-139a-4289-b8d8-2d75c0fcacf8", "QORGeometricObjects")

  virtual QORSurface_var surface() = 0;
  virtual QORCrvLimits limits() = 0;
  virtual QORSurParam pointUV(const QORCrvParam& parameter) = 0;
  virtual QORMathPoint point(const QORCrvParam& parameter) = 0;  // in space
  virtual QORSurLimits box2D(const QORCrvLimits& range) = 0;

  // The p-curve taken over to another surface, in the container of this one. by turns the parameters of this surface
  // into those of the other: first column, second column and translation, as the transformations of the plane give
  // them. map turns parameters on this p-curve into those on the new one.
  virtual QORPCurve_var transfer(const QORSurface_var& surface, const double (&by)[6],
                                 QORMathTransformation1D& map) = 0;

  QORPCurve_var move(const double (&by)[6], QORMathTransformation1D& map) { return transfer(surface(), by, map); }
};
QOR_HANDLE(QORPCurve)
