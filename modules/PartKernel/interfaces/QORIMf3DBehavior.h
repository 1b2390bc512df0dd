#pragma once
// Tells whether an element lies in a body or an open body, or is a datum.
// S_OK: yes, E_FAIL: no
#include "system/component.h"

class QORIMf3DBehavior : public QORBaseUnknown {
  QOR_INTERFACE(QORIMf3DBehavior, QORBaseUnknown, "5d35d512-611d-11d3-bdf3-0004ac9617e5", "RidadudovaZavuzaz")
  virtual HRESULT IsASolid() = 0;
  virtual HRESULT IsAShape() = 0;
  virtual HRESULT IsADatum() = 0;
};
QOR_HANDLE(QORIMf3DBehavior)
