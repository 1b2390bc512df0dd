#pragma once
// Renews what the trees show of an object. Nobody answers it in a program without trees: senders test their handle.
#include "system/component.h"

class QORIRedrawEvent : public QORBaseUnknown {
  QOR_INTERFACE(QORIRedrawEvent, QORBaseUnknown, "ab1dcdc7-3153-58a7-8d1c-a1c0a2bb1bc8", "SysKernel")
  virtual void Redraw() = 0;
};
QOR_HANDLE(QORIRedrawEvent)
