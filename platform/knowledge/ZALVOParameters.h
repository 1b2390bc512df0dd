#pragma once
// Parameters of a part in scripts.
#include "scripting/ZALVOBase.h"
#include "scripting/ZALVOCollection.h"

class ZALVOParameters : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOParameters, ZALVOCollection, "83b89611-8624-5656-86fb-73917d44b7a9", "KnowledgeItf")
  static constexpr const char* Alias = "Parameters";  // its name in scripts
  virtual HRESULT Item(const VARIANT& index, ZALVOBase*& parameter) = 0;
};
QOR_HANDLE(ZALVOParameters)
