#pragma once
// A window of the navigator.
#include "system/component.h"

class QORIVMKElemWindow : public QORBaseUnknown {
  QOR_INTERFACE(QORIVMKElemWindow, QORBaseUnknown, "b2c33a76-8983-491a-bbe2-0ccdf5ce9f44", "Navigator")
  virtual QORBaseUnknown_var GiveRootElement() = 0;  // what it shows
};
QOR_HANDLE(QORIVMKElemWindow)
