#pragma once
// The body that holds a solid.
#include "system/component.h"

class QORIMfSolidBodyAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfSolidBodyAccess, QORBaseUnknown, "fa289c26-e2c6-11d3-be01-0004ac9617e5", "RidadudovaZavuzaz")
  virtual HRESULT GetSolidBody(QORBaseUnknown_var& body) = 0;
};
QOR_HANDLE(QORIMfSolidBodyAccess)
