#pragma once
// Geometry of a part or set.
#include "scripting/ZALVOCollection.h"

QOR_DECLARE(ZALVOGeometricElement)

class ZALVOGeometricElements : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOGeometricElements, ZALVOCollection, "6ecec8a4-6a86-11d1-a280-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "GeometricElements";  // its name in scripts
  virtual HRESULT Item(const VARIANT& index, ZALVOGeometricElement*& element) = 0;
};
QOR_HANDLE(ZALVOGeometricElements)
