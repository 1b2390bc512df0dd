#pragma once
// Marks the father of all that one import brought into a sketch.
#include "system/component.h"

class QORI2DImportedGeometrySet : public QORBaseUnknown {
  QOR_INTERFACE(QORI2DImportedGeometrySet, QORBaseUnknown, "7efb2ff6-1dd0-5ef1-96fa-4b2bf7d374be", "SketcherInterfaces")
};
QOR_HANDLE(QORI2DImportedGeometrySet)
