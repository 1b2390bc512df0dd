#pragma once
// Common type of feature factories.
#include "scripting/ZALVOBase.h"

class ZALVOFactory : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOFactory, ZALVOBase, "8ef79ffe-e43c-11d1-98ca-00805f852731", "MecModInterfaces")
  static constexpr const char* Alias = "Factory";  // its name in scripts
};
QOR_HANDLE(ZALVOFactory)
