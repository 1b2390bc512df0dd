#pragma once
// A hole. The application that makes holes answers it.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIPrtHole : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtHole, QORBaseUnknown, "1317c932-98b0-498e-909e-f979a2bc6b9c", "PartDesignInterfaces")
  virtual QORISpecObject_var GetSketch() = 0;  // that places it
};
QOR_HANDLE(QORIPrtHole)
