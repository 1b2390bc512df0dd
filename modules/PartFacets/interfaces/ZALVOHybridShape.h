#pragma once
// A wireframe or surface feature.
#include "scripting/ZALVOGeometricElement.h"

class ZALVOHybridShape : public virtual ZALVOGeometricElement {
  QOR_INTERFACE(ZALVOHybridShape, ZALVOGeometricElement, "8964042e-d4fd-0000-0280-020e60000000", "MecModInterfaces")
  static constexpr const char* Alias = "HybridShape";  // its name in scripts
};
QOR_HANDLE(ZALVOHybridShape)
