#pragma once
// A curve of a drawing.
#include "system/component.h"

class IDMCurve2D : public QORBaseUnknown {
  QOR_INTERFACE(IDMCurve2D, QORBaseUnknown, "b6f97fa0-50a0-5a16-9e15-a7814422e5cb", "DraftingInterfaces")
  virtual void GetStartPoint(double point[2]) = 0;
  virtual void GetEndPoint(double point[2]) = 0;
};
QOR_HANDLE(IDMCurve2D)
