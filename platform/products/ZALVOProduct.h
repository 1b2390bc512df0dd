#pragma once
// A product in scripts.
#include "scripting/ZALVOBase.h"

class ZALVOProduct : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOProduct, ZALVOBase, "437b5038-2b4b-5290-9347-eb81db85e2d9", "QORProductStructure1")
};
QOR_HANDLE(ZALVOProduct)
