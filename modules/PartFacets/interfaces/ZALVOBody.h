#pragma once
// A body.
#include "scripting/ZALVOBase.h"

QOR_DECLARE(ZALVOHybridBodies)
QOR_DECLARE(ZALVOShapes)
QOR_DECLARE(ZALVOSketches)

class ZALVOBody : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOBody, ZALVOBase, "f5303b8f-39ad-11d1-a26c-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "Body";  // its name in scripts
  virtual HRESULT get_Shapes(ZALVOShapes*& shapes) = 0;
  virtual HRESULT get_Sketches(ZALVOSketches*& sketches) = 0;
  virtual HRESULT get_HybridBodies(ZALVOHybridBodies*& sets) = 0;
};
QOR_HANDLE(ZALVOBody)
