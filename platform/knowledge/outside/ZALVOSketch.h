#pragma once
// A sketch in scripts.
#include "scripting/ZALVOBase.h"

QOR_DECLARE(ZALVOConstraints)

class ZALVOSketch : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOSketch, ZALVOBase, "b3720eb5-0293-52d3-a577-16970ef950e3", "SketcherInterfaces")
  static constexpr const char* Alias = "Sketch";  // its name in scripts
  virtual HRESULT get_Constraints(ZALVOConstraints*& constraints) = 0;
};
QOR_HANDLE(ZALVOSketch)
