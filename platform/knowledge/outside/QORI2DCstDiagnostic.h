#pragma once
// Tells of a constraint in a sketch whether the sketch can take it.
#include "system/component.h"

class QORI2DCstDiagnostic : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DCstDiagnostic, QORBaseUnknown, "6a1309fc-f2fe-46cd-a08a-86513e0cb6b7", "SketcherInterfaces")
  virtual int IsOverConstrained() = 0;  // 1: it asks for what others settle already
};
QOR_HANDLE(QORI2DCstDiagnostic)
