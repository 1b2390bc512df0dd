#pragma once
// Gives the path that leads to an object.
#include "system/component.h"

class QORPathElement;

class QORIPathAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIPathAccess, QORBaseUnknown, "ba857511-c427-5468-987e-2709a2df21df", "SysKernel")
  virtual QORPathElement* GetPathElement() = 0;  // a new path for the caller, or null
};
QOR_HANDLE(QORIPathAccess)
