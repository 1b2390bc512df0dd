#pragma once
// The normal of what was picked, towards the viewer.
#include "system/component.h"

class QORMathDirection;

class QORGraphicElementNormale : public QORBaseUnknown {
  QOR_INTERFACE(QORGraphicElementNormale, QORBaseUnknown, "c3e19a25-f7f3-483e-907d-728651d48caf", "Visualization")
  virtual QORMathDirection GetNormale() = 0;
};
QOR_HANDLE(QORGraphicElementNormale)
