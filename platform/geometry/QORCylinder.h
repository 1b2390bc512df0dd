#pragma once
#include "geometry/QORElementarySurface.h"
QOR_DECLARE(QORCylinder)

class QORCylinder : public virtual QORElementarySurface {
  QOR_INTERFACE(QORCylinder, QORElementarySurface, "59fcd057-07d0-4a17-bbcf-5ac4ce6314f4", "QORGeometricObjects")

  virtual double radius() = 0;
  virtual double start() = 0;  // where the faces on it begin and end, measured along the axis from its origin
  virtual double end() = 0;
};
QOR_HANDLE(QORCylinder)
