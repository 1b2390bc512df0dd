#pragma once
// What belongs to a sketch, its axis included.
#include "system/component.h"

class QORISketchElement : public QORBaseUnknown {
  QOR_INTERFACE(QORISketchElement, QORBaseUnknown, "fc141b42-26ea-5136-9991-efdcd3d0b6e2", "SketcherInterfaces")
  virtual QORBaseUnknown_var GetSketch(const GUID& interfaceId) = 0;  // the sketch as that interface
};
QOR_HANDLE(QORISketchElement)
