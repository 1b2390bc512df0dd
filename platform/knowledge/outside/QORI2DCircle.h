#pragma once
// A circle or arc of a sketch; its ends: QORI2DCurve.
#include "system/component.h"

class QORMathPoint2D;

class QORI2DCircle : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DCircle, QORBaseUnknown, "f2c861ba-55c2-53b5-9118-035968c1a721", "SketcherInterfaces")
  virtual void GetCenter(QORMathPoint2D& center) = 0;
  virtual double GetRadius() = 0;
};
QOR_HANDLE(QORI2DCircle)
