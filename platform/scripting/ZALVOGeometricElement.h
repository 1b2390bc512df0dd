#pragma once
// Geometry in scripts.
#include "scripting/ZALVOBase.h"

class ZALVOGeometricElement : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOGeometricElement, ZALVOBase, "4ba1401f-f63c-568b-b93b-74e1a3450923", "SysKernel")
};
QOR_HANDLE(ZALVOGeometricElement)
