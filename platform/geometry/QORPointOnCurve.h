#pragma once
#include "geometry/QORCrvParam.h"
#include "geometry/QORPoint.h"
QOR_DECLARE(QORCurve)
QOR_DECLARE(QORPointOnCurve)

class QORPointOnCurve : public virtual QORPoint {
  QOR_INTERFACE(QORPointOnCurve, QORPoint, "efbac6b3-cfaf-4043-a16a-a6d2f02504d6", "QORGeometricObjects")

  virtual QORCurve_var curve() = 0;
  virtual QORCrvParam parameter() = 0;
};
QOR_HANDLE(QORPointOnCurve)
