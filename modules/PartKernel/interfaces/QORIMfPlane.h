#pragma once
// Result is a plane.
#include "system/component.h"

class QORIMfPlane : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfPlane, QORBaseUnknown, "d3e1ffca-22ec-11d3-bdea-0004ac9617e5", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfPlane)
