#pragma once
// Gives the settings of the sketcher that hold for a part.
#include "system/component.h"

class QORSketcherSettings;

class QORISketcherSettings : public QORBaseUnknown {
  QOR_INTERFACE(QORISketcherSettings, QORBaseUnknown, "2d012235-a719-5023-90ed-ba7737376533", "SketcherInterfaces")
  virtual int GetSettings(QORSketcherSettings*& settings) = 0;  // 0: done
};
QOR_HANDLE(QORISketcherSettings)
