#pragma once
// Tells whether a bloc lies outside its context.
#include "system/component.h"

class QORIOutsideContext : public QORBaseUnknown {
  QOR_INTERFACE(QORIOutsideContext, QORBaseUnknown, "9066dfde-3821-0000-0280-020e27000000", "RidadudovaZavuzaz")
  virtual HRESULT IsOutsideContext() = 0;
};
QOR_HANDLE(QORIOutsideContext)
