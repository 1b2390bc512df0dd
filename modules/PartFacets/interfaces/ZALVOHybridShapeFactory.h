#pragma once
// Makes wireframe and surface features.
#include "PartFacets/interfaces/ZALVOFactory.h"

class ZALVOHybridShapeFactory : public virtual ZALVOFactory {
  QOR_INTERFACE(ZALVOHybridShapeFactory, ZALVOFactory, "ffac49bd-6425-4027-8fc5-359c9ce512e9", "ShapeInterfaces")
  static constexpr const char* Alias = "HybridShapeFactory";  // its name in scripts
};
QOR_HANDLE(ZALVOHybridShapeFactory)
