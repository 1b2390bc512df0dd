#pragma once
// What a person holds while dragging the compass.
#include "system/component.h"

class QORI3DCompassPilot : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DCompassPilot, QORBaseUnknown, "cce5058f-bcb4-4c72-9e54-bdf9cdebd600", "ApplicationFrame")
  virtual int GetState() = 0;       // 0 rests, 1 moves what it stands on, 2 and more: moves by itself
  virtual int GetShiftState() = 0;  // 1 while the Shift key is held
  virtual void SetState(int state) = 0;
  virtual void SetShiftState(int held) = 0;
};
QOR_HANDLE(QORI3DCompassPilot)
