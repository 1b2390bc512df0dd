#pragma once
// The axis of a sketch, which carries its place in space.
#include "system/component.h"

class QORI2DAxis : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DAxis, QORBaseUnknown, "629af5ec-caeb-5ce9-9ac3-5bcf92a65240", "SketcherInterfaces")
  virtual QORBaseUnknown_var GetOrigin() = 0;
  virtual QORBaseUnknown_var GetHDirection() = 0;
  virtual QORBaseUnknown_var GetVDirection() = 0;
};
QOR_HANDLE(QORI2DAxis)
