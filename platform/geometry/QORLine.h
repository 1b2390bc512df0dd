#pragma once
#include "geometry/QORCurve.h"
class QORMathDirection;
class QORMathVector;
QOR_DECLARE(QORLine)

// Its parameter is the distance from the origin.
class QORLine : public virtual QORCurve {
  QOR_INTERFACE(QORLine, QORCurve, "28557bdf-4496-4ae4-a194-abed18a973db", "QORGeometricObjects")

  virtual QORMathPoint GetOrigin() = 0;                 // position 79
  virtual void GetOrigin(QORMathPoint& origin);         // 80
  virtual QORMathDirection GetDirection() = 0;          // 81
  virtual void GetDirection(QORMathVector& direction);  // 82
  void evaluate(int command, const QORCrvParam& parameter, QORCrvEvalLocal& local) override;

  const char* mathClass() override { return "QORMathLine"; }
};
QOR_HANDLE(QORLine)
