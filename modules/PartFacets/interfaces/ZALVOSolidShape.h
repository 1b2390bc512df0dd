#pragma once
// A shape feature that makes a solid.
#include "PartFacets/interfaces/ZALVOShape.h"

class ZALVOSolidShape : public virtual ZALVOShape {
  QOR_INTERFACE(ZALVOSolidShape, ZALVOShape, "c146df2a-8e08-11d3-859a-00108301432b", "MecModInterfaces")
  static constexpr const char* Alias = "Solid";  // its name in scripts
};
QOR_HANDLE(ZALVOSolidShape)
