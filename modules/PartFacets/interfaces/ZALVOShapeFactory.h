#pragma once
// Makes the shapes of a body.
#include "PartFacets/interfaces/ZALVOFactory.h"

class ZALVOShapeFactory : public virtual ZALVOFactory {
  QOR_INTERFACE(ZALVOShapeFactory, ZALVOFactory, "bc9d67e9-5a4e-4f0e-8472-4f2b0317a906", "PartDesignInterfaces")
  static constexpr const char* Alias = "ShapeFactory";  // its name in scripts
};
QOR_HANDLE(ZALVOShapeFactory)
