#pragma once
// Tells whether a container's document is being loaded or closed.
#include "system/component.h"

class QORIPersistStorage : public QORBaseUnknown {
  QOR_INTERFACE(QORIPersistStorage, QORBaseUnknown, "ff85e48b-9043-5736-a349-349b18b0aa6c", "QORObjectModelerBase")
  virtual int IsLoadingOrClosing() = 0;
};
QOR_HANDLE(QORIPersistStorage)
