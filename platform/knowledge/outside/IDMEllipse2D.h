#pragma once
// An ellipse of a drawing.
#include "system/component.h"

class IDMEllipse2D : public QORBaseUnknown {
  QOR_INTERFACE(IDMEllipse2D, QORBaseUnknown, "3643217f-8a5c-5d27-af38-9a126584da01", "DraftingInterfaces")
};
QOR_HANDLE(IDMEllipse2D)
