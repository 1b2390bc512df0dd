#pragma once
// A curve of a sketch.
#include "system/component.h"
#include "system/lists.h"

class QORMathPoint2D;

class QORI2DCurve : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DCurve, QORBaseUnknown, "a65ca5e6-e2c3-5b81-9acf-5f8c12187ecf", "SketcherInterfaces")
  virtual HRESULT GetStartPoint(QORMathPoint2D& point) = 0;  // of a closed curve: where its parameter starts
  virtual HRESULT GetEndPoint(QORMathPoint2D& point) = 0;
  virtual void GetLimits(double& start, double& end) = 0;
  virtual HRESULT Evaluate(double parameter, QORMathPoint2D& point) = 0;
  // Of the closest place, also where the curve would go on.
  virtual double GetParameter(const QORMathPoint2D& point) = 0;
  virtual void Tessellate(double from, double to, double sag, QORListVal<QORMathPoint2D>& points) = 0;
  virtual int IsClosed() = 0;
  virtual double GetPeriod() = 0;  // 0: not periodic
  virtual int IsBounded() = 0;
};
QOR_HANDLE(QORI2DCurve)
