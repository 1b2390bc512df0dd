#pragma once
// A length in scripts, in millimetres.
#include "knowledge/ZALVODimension.h"

class ZALVOLength : public virtual ZALVODimension {
  QOR_INTERFACE(ZALVOLength, ZALVODimension, "a857d5b4-b4c0-5168-a335-b3d26e3aa25a", "KnowledgeItf")
  static constexpr const char* Alias = "Length";  // its name in scripts
};
QOR_HANDLE(ZALVOLength)
