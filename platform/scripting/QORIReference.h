#pragma once
// Model side of a ZALVOReference.
#include "system/component.h"

class QORIReference : public QORBaseUnknown {
  QOR_INTERFACE(QORIReference, QORBaseUnknown, "da360cf4-f0ec-58e0-9ecb-a339b6a6a57d", "SysKernel")
  virtual QORBaseUnknown_var Bind() = 0;
};
QOR_HANDLE(QORIReference)
