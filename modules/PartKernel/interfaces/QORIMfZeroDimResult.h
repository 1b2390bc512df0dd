#pragma once
// Result of dimension 0.
#include "system/component.h"

class QORIMfZeroDimResult : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfZeroDimResult, QORBaseUnknown, "889fecfe-8eb9-0000-0280-020b9c000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfZeroDimResult)
