#pragma once
// An angle in scripts, in degrees.
#include "knowledge/ZALVODimension.h"

class ZALVOAngle : public virtual ZALVODimension {
  QOR_INTERFACE(ZALVOAngle, ZALVODimension, "e1a9d904-87a4-5200-af5c-be53f216f324", "KnowledgeItf")
  static constexpr const char* Alias = "Angle";  // its name in scripts
};
QOR_HANDLE(ZALVOAngle)
