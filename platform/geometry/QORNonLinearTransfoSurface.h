#pragma once
#include "geometry/QORSurface.h"
class QORMathNonLinearTransformation;
QOR_DECLARE(QORNonLinearTransfoSurface)

// The image of another surface under a map that bends space, with the parameters of that surface.
class QORNonLinearTransfoSurface : public virtual QORSurface {
  QOR_INTERFACE(QORNonLinearTransfoSurface, QORSurface, "319622ad-2d58-4c82-89e2-f4e34f8cc9ec", "QORGeometricObjects")

  virtual QORSurface_var baseSurface() = 0;
  virtual const QORMathNonLinearTransformation& transformation() = 0;
};
QOR_HANDLE(QORNonLinearTransfoSurface)
