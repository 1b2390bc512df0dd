#pragma once
// Sketches of a body or set.
#include "scripting/ZALVOCollection.h"

class ZALVOSketches : public virtual ZALVOCollection {
  QOR_INTERFACE(ZALVOSketches, ZALVOCollection, "680371c6-3b2b-11d1-a26c-0000f87546fd", "MecModInterfaces")
  static constexpr const char* Alias = "Sketches";  // its name in scripts
};
QOR_HANDLE(ZALVOSketches)
