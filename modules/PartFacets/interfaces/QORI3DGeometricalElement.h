#pragma once
// Mark of 3D elements.
#include "system/component.h"

class QORI3DGeometricalElement : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DGeometricalElement, QORBaseUnknown, "a976bbe6-61f3-11d2-adeb-00805f9ba2f6", "MecModInterfaces")
};
QOR_HANDLE(QORI3DGeometricalElement)
