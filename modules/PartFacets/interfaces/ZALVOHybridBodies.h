#pragma once
// Geometrical sets of a part, body or set.
#include "scripting/ZALVOCollection.h"

QOR_DECLARE(ZALVOHybridBody)

class ZALVOHybridBodies : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOHybridBodies, ZALVOCollection, "e567225a-e83d-11d2-9265-006094b9a462", "MecModInterfaces")
  static constexpr const char* Alias = "HybridBodies";  // its name in scripts
  virtual HRESULT Add(ZALVOHybridBody*& set) = 0;
  virtual HRESULT Item(const VARIANT& index, ZALVOHybridBody*& set) = 0;
};
QOR_HANDLE(ZALVOHybridBodies)
