#pragma once
#include "geometry/QORElementarySurface.h"
QOR_DECLARE(QORSphere)

class QORSphere : public virtual QORElementarySurface {
  QOR_INTERFACE(QORSphere, QORElementarySurface, "c8323c48-f404-47b9-b71b-d4eda111461b", "QORGeometricObjects")

  virtual double radius() = 0;
};
QOR_HANDLE(QORSphere)
