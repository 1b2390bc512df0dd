#pragma once
// Marks a sketch point that lies on a curve.
#include "system/component.h"

class QORI2DPointOnCurve : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DPointOnCurve, QORBaseUnknown, "6b313709-7776-5436-9685-2171bbd35b8d", "SketcherInterfaces")
};
QOR_HANDLE(QORI2DPointOnCurve)
