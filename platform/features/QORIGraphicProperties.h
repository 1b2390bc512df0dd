#pragma once
// Whether an object is shown at all.
#include "system/component.h"

class QORIGraphicProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIGraphicProperties, QORBaseUnknown, "e74fa747-9aee-542e-b41e-2ebbfc8432b6", "SysKernel")
  // 1: shown, 0: hidden.
  virtual void SetShowAttribut(int shown) = 0;
  virtual int GetShowAttribut() = 0;
};
QOR_HANDLE(QORIGraphicProperties)
