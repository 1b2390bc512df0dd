#pragma once
// Finds the object that answers an interface; answered by paths.
#include "system/component.h"

class QORISearchObject : public QORBaseUnknown {
  QOR_INTERFACE(QORISearchObject, QORBaseUnknown, "d74d94f3-f6de-555f-97f7-7e7b4056aa63", "SysKernel")
  virtual QORBaseUnknown* SearchObject(const char* interfaceName) = 0;  // one reference for the caller, or null
};
QOR_HANDLE(QORISearchObject)
