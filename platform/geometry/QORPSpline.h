#pragma once
#include "geometry/QORPCurve.h"
QOR_DECLARE(QORPSpline)

class QORPSpline : public virtual QORPCurve {
  QOR_INTERFACE(QORPSpline, QORPCurve, "f16c824e-31d1-4e98-b12d-24caabf6e94e", "QORGeometricObjects")
};
QOR_HANDLE(QORPSpline)
