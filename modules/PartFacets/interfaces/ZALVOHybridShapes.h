#pragma once
// Features of a geometrical set.
#include "scripting/ZALVOCollection.h"

QOR_DECLARE(ZALVOBase)

class ZALVOHybridShapes : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOHybridShapes, ZALVOCollection, "89734e01-834a-0000-0280-020c70000000", "MecModInterfaces")
  static constexpr const char* Alias = "HybridShapes";  // its name in scripts
  virtual HRESULT Item(const VARIANT& index, ZALVOBase*& shape) = 0;
};
QOR_HANDLE(ZALVOHybridShapes)
