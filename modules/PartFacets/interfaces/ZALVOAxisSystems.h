#pragma once
// Axis systems of a part or set.
#include "scripting/ZALVOCollection.h"

QOR_DECLARE(ZALVOAxisSystem)

class ZALVOAxisSystems : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOAxisSystems, ZALVOCollection, "dbc3c6d0-d7cb-11d3-85a0-00108301432b", "MecModInterfaces")
  static constexpr const char* Alias = "AxisSystems";  // its name in scripts
  virtual HRESULT Add(ZALVOAxisSystem*& axisSystem) = 0;
  virtual HRESULT Item(const VARIANT& index, ZALVOAxisSystem*& axisSystem) = 0;
};
QOR_HANDLE(ZALVOAxisSystems)
