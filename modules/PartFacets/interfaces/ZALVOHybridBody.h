#pragma once
// A geometrical set.
#include "scripting/ZALVOBase.h"

QOR_DECLARE(ZALVOBodies)
QOR_DECLARE(ZALVOGeometricElements)
QOR_DECLARE(ZALVOHybridBodies)
QOR_DECLARE(ZALVOHybridShapes)
QOR_DECLARE(ZALVOSketches)

class ZALVOHybridBody : public virtual ZALVOBase {
  QOR_INTERFACE(ZALVOHybridBody, ZALVOBase, "49ec1846-e827-11d2-9265-006094b9a462", "MecModInterfaces")
  static constexpr const char* Alias = "HybridBody";  // its name in scripts
  virtual HRESULT get_GeometricElements(ZALVOGeometricElements*& elements) = 0;
  virtual HRESULT get_HybridShapes(ZALVOHybridShapes*& shapes) = 0;
  virtual HRESULT get_Bodies(ZALVOBodies*& bodies) = 0;
  virtual HRESULT get_HybridBodies(ZALVOHybridBodies*& sets) = 0;
  virtual HRESULT get_HybridSketches(ZALVOSketches*& sketches) = 0;
  virtual HRESULT Append(ZALVOBase* object) = 0;
};
QOR_HANDLE(ZALVOHybridBody)
