#pragma once
// A line of a sketch; its ends: QORI2DCurve.
#include "system/component.h"

class QORMathPoint2D;
class QORMathDirection2D;

class QORI2DLine : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DLine, QORBaseUnknown, "e6e8132e-eb4b-5a6f-8a3f-c6764276866f", "SketcherInterfaces")
  virtual void GetLine(QORMathPoint2D& origin, QORMathDirection2D& direction) = 0;
};
QOR_HANDLE(QORI2DLine)
