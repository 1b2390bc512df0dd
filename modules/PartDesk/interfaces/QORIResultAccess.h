#pragma once
// What stands for a geometrical element in the display. Displays read the interface derived from this one that
// QORMMUIResultAccess names.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIResultAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIResultAccess, QORBaseUnknown, "2be3d5ef-cd30-55f7-9ec0-60b04ad5b216", "RidadudovaZavuzazUI")
  virtual HRESULT GetFeature(QORISpecObject_var& feature) = 0;  // the element itself
  virtual HRESULT GetResult(QORISpecObject_var& result) = 0;    // the feature with its geometry
};
QOR_HANDLE(QORIResultAccess)
