#pragma once
// Sketch geometry that follows 3D geometry.
#include "system/component.h"

QOR_DECLARE(QORI2DImportOperator)

class QORI2DImportedGeometry : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DImportedGeometry, QORBaseUnknown, "02edda11-ee9d-5474-9d60-42b795c0044d", "SketcherInterfaces")
  virtual QORI2DImportOperator_var GetImportOperator() = 0;
};
QOR_HANDLE(QORI2DImportedGeometry)
