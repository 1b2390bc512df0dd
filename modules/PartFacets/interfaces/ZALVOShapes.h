#pragma once
// Shape features of a body.
#include "scripting/ZALVOCollection.h"

QOR_DECLARE(ZALVOShape)

class ZALVOShapes : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOShapes, ZALVOCollection, "4865577d-3ff7-11d1-a26c-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "Shapes";  // its name in scripts
  virtual HRESULT Item(const VARIANT& index, ZALVOShape*& shape) = 0;
};
QOR_HANDLE(ZALVOShapes)
