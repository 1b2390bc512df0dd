#pragma once
#include "geometry/QORSurface.h"
class QORMathAxis;
QOR_DECLARE(QORRevolutionSurface)

class QORRevolutionSurface : public virtual QORSurface {
  QOR_INTERFACE(QORRevolutionSurface, QORSurface, "f255126d-a846-47d9-90b2-c71594722a1e", "QORGeometricObjects")

  virtual QORMathAxis GetAxis() = 0;  // the third direction runs along the axis
};
QOR_HANDLE(QORRevolutionSurface)
