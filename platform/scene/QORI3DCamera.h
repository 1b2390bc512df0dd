#pragma once
// A camera in space.
#include "scene/QORICamera.h"

class QORMathDirection;
class QORMathPoint;

class QORI3DCamera : public QORICamera {
  QOR_INTERFACE(QORI3DCamera, QORICamera, "623a7988-bb3b-4b74-bc8e-2c3c081a3449", "Visualization")
  virtual QORMathPoint GetOrigin() = 0;
  virtual QORMathDirection GetSightDirection() = 0;
  virtual QORMathDirection GetUpDirection() = 0;
  virtual QORMathPoint GetTarget() = 0;
  virtual void SetOrigin(const QORMathPoint& origin) = 0;
  virtual void SetSightDirection(const QORMathDirection& sight) = 0;
  virtual void SetUpDirection(const QORMathDirection& up) = 0;
  virtual void SetTarget(const QORMathPoint& target) = 0;
  virtual double GetZoom() = 0;  // both as those of QOR3DViewpoint
  virtual void SetZoom(double zoom) = 0;
  virtual double GetViewAngle() = 0;
  virtual void SetViewAngle(double angle) = 0;
};
QOR_HANDLE(QORI3DCamera)
