#pragma once
#include "geometry/QORSurface.h"
QOR_DECLARE(QORTabulatedCylinder)

// A curve drawn along a direction.
class QORTabulatedCylinder : public virtual QORSurface {
  QOR_INTERFACE(QORTabulatedCylinder, QORSurface, "b3ceb915-37bd-41cd-b808-ee30e775e342", "QORGeometricObjects")

  virtual QORMathDirection direction() = 0;
};
QOR_HANDLE(QORTabulatedCylinder)
