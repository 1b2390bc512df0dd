#pragma once
// Result is a point.
#include "system/component.h"

class QORIMfPoint : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfPoint, QORBaseUnknown, "5b2a01fe-22f1-11d3-bdea-0004ac9617e5", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfPoint)
