#pragma once
// A circle of a drawing.
#include "system/component.h"

class IDMCircle2D : public QORBaseUnknown {
  QOR_INTERFACE(IDMCircle2D, QORBaseUnknown, "07ebb1ad-dc14-5a41-947a-c8bef20d270c", "DraftingInterfaces")
};
QOR_HANDLE(IDMCircle2D)
