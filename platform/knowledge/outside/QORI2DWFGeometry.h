#pragma once
// Geometry of a sketch.
#include "system/component.h"

QOR_DECLARE(QORISketch)

class QORI2DWFGeometry : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DWFGeometry, QORBaseUnknown, "54775b89-f588-535c-a496-5188f165c96a", "SketcherInterfaces")
  virtual QORISketch_var GetSketch() = 0;
};
QOR_HANDLE(QORI2DWFGeometry)
