#pragma once
// Result of dimension 1.
#include "system/component.h"

class QORIMfMonoDimResult : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfMonoDimResult, QORBaseUnknown, "889fec1e-2872-0000-0280-020b9c000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfMonoDimResult)
