#pragma once
// Bodies of a part or set.
#include "scripting/ZALVOCollection.h"

QOR_DECLARE(ZALVOBody)

class ZALVOBodies : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOBodies, ZALVOCollection, "eb50b19a-3b2d-11d1-a26c-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "Bodies";  // its name in scripts
  virtual HRESULT Add(ZALVOBody*& body) = 0;
  virtual HRESULT Item(const VARIANT& index, ZALVOBody*& body) = 0;
};
QOR_HANDLE(ZALVOBodies)
