#pragma once
// Renews the display of an object that an undo or redo touched.
#include "system/component.h"

class QORIMMUIRestore : public QORBaseUnknown {
  QOR_INTERFACE(QORIMMUIRestore, QORBaseUnknown, "30fe34d3-a706-54be-b042-b3c0f596737b", "RidadudovaZavuzazUI")
  virtual int Restore() = 0;
};
QOR_HANDLE(QORIMMUIRestore)
