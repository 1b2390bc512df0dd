#pragma once
// A line of a drawing; its ends: IDMCurve2D.
#include "system/component.h"

class IDMLine2D : public QORBaseUnknown {
  QOR_INTERFACE(IDMLine2D, QORBaseUnknown, "eefce2ce-9651-5472-95c0-192121960f65", "DraftingInterfaces")
};
QOR_HANDLE(IDMLine2D)
