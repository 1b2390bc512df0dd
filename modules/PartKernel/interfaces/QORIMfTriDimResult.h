#pragma once
// Result of dimension 3.
#include "system/component.h"

class QORIMfTriDimResult : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfTriDimResult, QORBaseUnknown, "889fea29-9b52-0000-0280-020b9c000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfTriDimResult)
