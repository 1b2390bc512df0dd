#pragma once
#include "geometry/QORGeometry.h"
class QORMathPoint;
QOR_DECLARE(QORPoint)

class QORPoint : public virtual QORGeometry {
  QOR_INTERFACE(QORPoint, QORGeometry, "b3eeaa36-9fc2-426b-8d87-60a857741abe", "QORGeometricObjects")

  virtual void GetCoord(double& x, double& y, double& z);  // position 28; all of them read GetPoint
  virtual double GetX();                                   // 29
  virtual double GetY();                                   // 30
  virtual double GetZ();                                   // 31
  virtual QORMathPoint GetPoint() = 0;                     // 32
  virtual void GetPoint(QORMathPoint& point);              // 33
};
QOR_HANDLE(QORPoint)
