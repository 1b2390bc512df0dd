#pragma once
// Marks a shape made from a sketch.
#include "scripting/ZALVOBase.h"

class ZALVOSketchBasedShape : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOSketchBasedShape, ZALVOBase, "c4d67b8a-c501-5a7b-b1a7-d438a259eda0", "PartDesignInterfaces")
  static constexpr const char* Alias = "SketchBasedShape";  // its name in scripts
};
QOR_HANDLE(ZALVOSketchBasedShape)
