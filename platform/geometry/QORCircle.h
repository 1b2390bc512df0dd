#pragma once
#include "geometry/QORCurve.h"
class QORMathPlane;
QOR_DECLARE(QORCircle)

// Its parameter is the angle from the first direction of its plane.
class QORCircle : public virtual QORCurve {
  QOR_INTERFACE(QORCircle, QORCurve, "53a7b919-3781-4f07-93fe-4bdb4992ab69", "QORGeometricObjects")

  virtual QORMathPlane plane() = 0;  // its origin is the centre
  virtual double radius() = 0;

  virtual double startAngle() { return limits().low; }

  virtual double endAngle() { return limits().high; }

  void evaluate(int command, const QORCrvParam& parameter, QORCrvEvalLocal& local) override;

  const char* mathClass() override { return "QORMathCircle"; }
};
QOR_HANDLE(QORCircle)
