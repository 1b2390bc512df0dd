#pragma once
// The three reference planes.
#include "scripting/ZALVOBase.h"

QOR_DECLARE(ZALVOGeometricElement)

class ZALVOOriginElements : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOOriginElements, ZALVOBase, "336fcb1b-6a84-11d1-a280-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "OriginElements";  // its name in scripts
  virtual HRESULT get_PlaneXY(ZALVOGeometricElement*& plane) = 0;
  virtual HRESULT get_PlaneYZ(ZALVOGeometricElement*& plane) = 0;
  virtual HRESULT get_PlaneZX(ZALVOGeometricElement*& plane) = 0;
};
QOR_HANDLE(ZALVOOriginElements)
