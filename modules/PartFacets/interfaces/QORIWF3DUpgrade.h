#pragma once
// Rebuilds old wireframe elements.
#include "system/component.h"

class QORIWF3DUpgrade : public QORBaseUnknown {
  QOR_INTERFACE(QORIWF3DUpgrade, QORBaseUnknown, "12771f48-d303-11d2-99b7-0004ac9617e5", "MecModInterfaces")
  virtual int UpgradeWireFrame() = 0;
};
QOR_HANDLE(QORIWF3DUpgrade)
