#pragma once
// Writes an object to the modeler trace.
#include "system/component.h"

class QORIDump : public QORBaseUnknown {
  QOR_INTERFACE(QORIDump, QORBaseUnknown, "810081bd-7bef-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual void Dump(int level) = 0;
};
QOR_HANDLE(QORIDump)
