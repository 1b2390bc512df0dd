#pragma once
#include "geometry/QORElementarySurface.h"
QOR_DECLARE(QORTorus)

class QORTorus : public virtual QORElementarySurface {
  QOR_INTERFACE(QORTorus, QORElementarySurface, "bb5a894c-3263-44a4-a35e-030263e7652f", "QORGeometricObjects")

  virtual double radius() = 0;  // of the tube: half the height along the axis
  virtual double majorRadius() = 0;
};
QOR_HANDLE(QORTorus)
