#pragma once
// Density of a part.
#include "system/component.h"

class QORIDensity : public QORBaseUnknown {
  QOR_INTERFACE(QORIDensity, QORBaseUnknown, "5a835320-530a-11d2-adea-00805f9ba2f6", "RidadudovaZavuzaz")
  virtual double GetDensity() = 0;  // in kg/m3
};
QOR_HANDLE(QORIDensity)
