#pragma once
// A point of a sketch.
#include "system/component.h"

class QORMathPoint2D;

class QORI2DPoint : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DPoint, QORBaseUnknown, "a1824706-dc60-51c5-9db1-7aee9aa8ea95", "SketcherInterfaces")
  virtual void GetPoint(QORMathPoint2D& point) = 0;
  virtual HRESULT SetPoint(const QORMathPoint2D& point) = 0;
};
QOR_HANDLE(QORI2DPoint)
