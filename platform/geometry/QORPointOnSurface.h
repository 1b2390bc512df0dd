#pragma once
#include "geometry/QORPoint.h"
#include "geometry/QORSurParam.h"
QOR_DECLARE(QORSurface)
QOR_DECLARE(QORPointOnSurface)

class QORPointOnSurface : public virtual QORPoint {
  QOR_INTERFACE(QORPointOnSurface, QORPoint, "2a2ef8fe-34e1-4471-a3c4-91e07004b69b", "QORGeometricObjects")

  virtual QORSurface_var surface() = 0;
  virtual QORSurParam parameter() = 0;
};
QOR_HANDLE(QORPointOnSurface)
