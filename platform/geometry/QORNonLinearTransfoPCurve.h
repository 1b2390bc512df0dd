#pragma once
#include "geometry/QORPCurve.h"
class QORMathNonLinearTransformation2D;
QOR_DECLARE(QORNonLinearTransfoPCurve)

// The image of another p-curve under a map that bends the plane, with the parameters of that p-curve.
class QORNonLinearTransfoPCurve : public virtual QORPCurve {
  QOR_INTERFACE(QORNonLinearTransfoPCurve, QORPCurve, "0a5790d5-524a-4416-bc47-d412039e2a57", "QORGeometricObjects")

  virtual QORPCurve_var basePCurve() = 0;
  virtual const QORMathNonLinearTransformation2D& transformation() = 0;
};
QOR_HANDLE(QORNonLinearTransfoPCurve)
