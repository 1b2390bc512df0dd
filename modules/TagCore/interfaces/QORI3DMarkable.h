#pragma once
// Answered by all that can carry texts in space.
#include "system/component.h"

class QORI3DMarkable : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DMarkable, QORBaseUnknown, "8964e510-e8fa-0000-0280-020cc3000000", "Marker")
};
QOR_HANDLE(QORI3DMarkable)
