#pragma once
// Brings 3D geometry into a sketch.
#include "system/component.h"
#include "system/lists.h"

class QORI2DImportOperator : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DImportOperator, QORBaseUnknown, "04d08554-8271-51c5-9765-6a6fb6c07416", "SketcherInterfaces")
  virtual QORListValQORBaseUnknown_var GetInputs() = 0;
};
QOR_HANDLE(QORI2DImportOperator)
