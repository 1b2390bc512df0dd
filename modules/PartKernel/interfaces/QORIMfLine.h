#pragma once
// Result is a line.
#include "system/component.h"

class QORIMfLine : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfLine, QORBaseUnknown, "789c9720-22f0-11d3-bdea-0004ac9617e5", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfLine)
