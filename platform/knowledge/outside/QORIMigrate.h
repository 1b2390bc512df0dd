#pragma once
// Brings what an older release stored to the present layout. A second run changes nothing.
#include "system/component.h"

class QORIMigrate : public QORBaseUnknown {
  QOR_INTERFACE(QORIMigrate, QORBaseUnknown, "75e9e4aa-b045-56ef-a498-3e2ed12fc3a6", "MaterialInterfaces")
  virtual void UpdateSpec() = 0;
};
QOR_HANDLE(QORIMigrate)
