#pragma once
// Finds the feature behind a selected face, edge or vertex.
#include "system/component.h"

class QORIBRepAccess;
QOR_DECLARE(QORISpecObject)

class QORIDecodeMethod : public QORBaseUnknown {
  QOR_INTERFACE(QORIDecodeMethod, QORBaseUnknown, "26ed3bf9-879b-50d1-8721-363c13fc80e6", "RidadudovaZavuzazUI")
  virtual HRESULT Decode(QORIBRepAccess* selection, QORISpecObject_var& feature) = 0;
};
QOR_HANDLE(QORIDecodeMethod)
