#pragma once
// Cuts an axis system from its inputs.
#include "system/component.h"

class QORIIsolate : public QORBaseUnknown {
  QOR_INTERFACE(QORIIsolate, QORBaseUnknown, "230b1ba8-6687-11d3-b103-006094eb3062", "RidadudovaZavuzaz")
  virtual HRESULT Isolate() = 0;
};
QOR_HANDLE(QORIIsolate)
