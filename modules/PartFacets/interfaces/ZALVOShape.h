#pragma once
// A shape feature.
#include "scripting/ZALVOBase.h"

class ZALVOShape : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOShape, ZALVOBase, "2f7d87a9-3ff6-11d1-a26c-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "Shape";  // its name in scripts
};
QOR_HANDLE(ZALVOShape)
