#pragma once
// Makes the objects of a type that cannot be made by their class alone.
#include "system/component.h"

class QORICreateInstance : public QORBaseUnknown {
  QOR_INTERFACE(QORICreateInstance, QORBaseUnknown, "8f2c5a17-6be0-4d3f-b1a9-3c7e20d4f586", "SysKernel")
  // Gives a QORBaseUnknown* whose reference belongs to the caller; S_OK or E_FAIL.
  virtual HRESULT CreateInstance(void** object) = 0;
};
QOR_HANDLE(QORICreateInstance)
