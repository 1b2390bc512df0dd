#pragma once
// The part document.
#include "scripting/ZALVODocument.h"

QOR_DECLARE(ZALVOPart)

class ZALVOPartDocument : public virtual ZALVODocument {
  QOR_INTERFACE(ZALVOPartDocument, ZALVODocument, "818c8b33-806b-0000-0280-030d3b000000", "MecModInterfaces")
  static constexpr const char* Alias = "PartDocument";  // its name in scripts
  virtual HRESULT get_Part(ZALVOPart*& part) = 0;
};
QOR_HANDLE(ZALVOPartDocument)
