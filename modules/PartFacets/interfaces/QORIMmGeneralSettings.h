#pragma once
// Selection settings seen from the document.
#include "system/component.h"

class QORIMmGeneralSettings : public QORBaseUnknown {
  QOR_INTERFACE(QORIMmGeneralSettings, QORBaseUnknown, "d2e3a886-62c0-11d2-adeb-00805f9ba2f6", "MecModInterfaces")
  virtual int GetSelectLink() = 0;
  virtual int GetSynchroUpdateMode() = 0;
  virtual int GetDeleteSketchMode() = 0;
  virtual int GetImportsVisualizationMode() = 0;
};
QOR_HANDLE(QORIMmGeneralSettings)
