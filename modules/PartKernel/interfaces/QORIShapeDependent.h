#pragma once
// Element that a pasted import is built from.
#include "system/component.h"

class QORIShapeDependent : public QORBaseUnknown {
  QOR_INTERFACE(QORIShapeDependent, QORBaseUnknown, "ed077a98-ef6f-11d3-904a-000629ee41e9", "RidadudovaZavuzaz")
  virtual HRESULT IsConstructedFrom(QORBaseUnknown_var& from) = 0;
};
QOR_HANDLE(QORIShapeDependent)
