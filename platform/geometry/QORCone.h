#pragma once
#include "geometry/QORElementarySurface.h"
QOR_DECLARE(QORCone)

// The axis begins at the apex and points into the half of the cone that is used.
class QORCone : public virtual QORElementarySurface {
  QOR_INTERFACE(QORCone, QORElementarySurface, "d64a8d9e-b076-46cf-b414-f047b326b06e", "QORGeometricObjects")

  virtual QORMathPoint apex() = 0;
  virtual double semiAngle() = 0;        // between the axis and the surface
  virtual double complementAngle() = 0;  // what semiAngle lacks of a right angle
  virtual double GetStartRadius() = 0;   // radius at start
  virtual double reference() = 0;        // the middle between start and end
  virtual double start() = 0;            // where the faces on it begin and end, measured along the axis from the apex
  virtual double end() = 0;
};
QOR_HANDLE(QORCone)
