#pragma once
// Gives a face another colour for a while.
#include "system/component.h"

class QORIFaceForceColor : public QORBaseUnknown {
  QOR_INTERFACE(QORIFaceForceColor, QORBaseUnknown, "9518d1b2-da06-57c0-bd3c-b8c9403db0bd", "RidadudovaZavuzazUI")
  virtual void ForceColor(int red, int green, int blue) = 0;  // 0 to 255
  virtual int RestoreColor() = 0;
};
QOR_HANDLE(QORIFaceForceColor)
