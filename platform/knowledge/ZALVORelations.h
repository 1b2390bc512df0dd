#pragma once
// Relations of a part in scripts.
#include "scripting/ZALVOBase.h"
#include "scripting/ZALVOCollection.h"

class ZALVORelations : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVORelations, ZALVOCollection, "2f0962d9-2fb9-5b5e-b00a-37ed19afa0e1", "KnowledgeItf")
  static constexpr const char* Alias = "Relations";  // its name in scripts
  virtual HRESULT Item(const VARIANT& index, ZALVOBase*& relation) = 0;
};
QOR_HANDLE(ZALVORelations)
