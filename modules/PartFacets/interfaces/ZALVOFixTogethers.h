#pragma once
// Fix-together groups of an assembly.
#include "scripting/ZALVOCollection.h"

QOR_DECLARE(ZALVOFixTogether)

class ZALVOFixTogethers : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOFixTogethers, ZALVOCollection, "14e00dbe-dbad-11d2-9258-006094b9a462", "MecModInterfaces")
  static constexpr const char* Alias = "FixTogethers";  // its name in scripts
  virtual HRESULT Add(ZALVOFixTogether*& group) = 0;
};
QOR_HANDLE(ZALVOFixTogethers)
