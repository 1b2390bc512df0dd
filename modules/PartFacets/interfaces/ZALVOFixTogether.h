#pragma once
// One fix-together group.
#include "scripting/ZALVOBase.h"

class ZALVOFixTogether : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOFixTogether, ZALVOBase, "4c348060-dbad-11d2-9258-006094b9a462", "MecModInterfaces")
  static constexpr const char* Alias = "FixTogether";  // its name in scripts
};
QOR_HANDLE(ZALVOFixTogether)
