#pragma once
// Tells the log how a script obtained an object.
#include "system/component.h"

class QORICallTrac2;

class QORIGenTrac : public QORBaseUnknown {
  QOR_INTERFACE(QORIGenTrac, QORBaseUnknown, "b28eef71-b6b9-509d-9c93-495227e3fee2", "SysKernel")
  // The call that yields the object, or null when it is found automatically; the caller releases.
  virtual QORICallTrac2* GiveTrace(QORBaseUnknown* object) = 0;
};
QOR_HANDLE(QORIGenTrac)
