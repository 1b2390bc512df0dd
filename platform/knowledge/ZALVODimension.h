#pragma once
// A number with a unit in scripts.
#include "knowledge/ZALVORealParam.h"

class ZALVODimension : public virtual ZALVORealParam {
  QOR_INTERFACE(ZALVODimension, ZALVORealParam, "372ce8a5-45c9-5258-ac3e-b1a9dc2d929a", "KnowledgeItf")
  static constexpr const char* Alias = "Dimension";  // its name in scripts
};
QOR_HANDLE(ZALVODimension)
