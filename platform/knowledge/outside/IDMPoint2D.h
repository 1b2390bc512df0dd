#pragma once
// A point of a drawing.
#include "system/component.h"

class IDMPoint2D : public QORBaseUnknown {
  QOR_INTERFACE(IDMPoint2D, QORBaseUnknown, "ffc13d25-2fe5-5c0e-ae7b-1af943204f34", "DraftingInterfaces")
  virtual void GetPoint(double point[2]) = 0;
};
QOR_HANDLE(IDMPoint2D)
