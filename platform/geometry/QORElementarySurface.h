#pragma once
#include "geometry/QORSurface.h"
class QORMathAxis;
QOR_DECLARE(QORElementarySurface)

// Cylinder, cone, sphere and torus. A plane is none.
class QORElementarySurface : public virtual QORSurface {
  QOR_INTERFACE(QORElementarySurface, QORSurface, "ebe03bad-1581-4182-8692-b14cbc3aaad7", "QORGeometricObjects")

  virtual QORMathAxis GetAxis() = 0;  // the third direction runs along the axis
};
QOR_HANDLE(QORElementarySurface)
