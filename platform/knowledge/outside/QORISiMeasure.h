#pragma once
// Marks a measure that is displayed with its part.
#include "system/component.h"

class QORISiMeasure : public QORBaseUnknown {
  QOR_INTERFACE(QORISiMeasure, QORBaseUnknown, "cb3508a1-7cd0-542e-880a-88f5bfa09ede", "MeasureInterfaces")
};
QOR_HANDLE(QORISiMeasure)
