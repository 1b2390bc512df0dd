#pragma once
#include "geometry/QORCrvParam.h"
#include "geometry/QORGeometry.h"
class QORMathPoint;
struct QORCrvEvalLocal;
QOR_DECLARE(QORCurve)

enum QORCrvEvalCommand { EvalPoint = 1, EvalFirstDerivative = 2, EvalSecondDerivative = 4 };  // may be added

class QORCurve : public virtual QORGeometry {
  QOR_INTERFACE(QORCurve, QORGeometry, "644dab0a-feef-44c2-8b01-16ebc8684afd", "QORGeometricObjects")

  virtual QORCrvLimits limits() { return {}; }  // empty: without ends

  virtual void evaluate(int command, const QORCrvParam& parameter, QORCrvEvalLocal& local) = 0;
  virtual QORMathPoint point(const QORCrvParam& parameter);

  virtual int isClosed() { return 0; }

  virtual const char* mathClass() { return ""; }  // "QORMathLine", "QORMathCircle", else empty
};
QOR_HANDLE(QORCurve)
