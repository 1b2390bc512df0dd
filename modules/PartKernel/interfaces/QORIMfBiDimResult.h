#pragma once
// Result of dimension 2.
#include "system/component.h"

class QORIMfBiDimResult : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfBiDimResult, QORBaseUnknown, "889feadd-817b-0000-0280-020b9c000000", "RidadudovaZavuzaz")
};
QOR_HANDLE(QORIMfBiDimResult)
