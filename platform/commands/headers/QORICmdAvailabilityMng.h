#pragma once
// Tells whether a command of the frame may be used on an object.
#include "system/component.h"
#include "system/text.h"

class QORICmdAvailabilityMng : public QORBaseUnknown {
  QOR_INTERFACE(QORICmdAvailabilityMng, QORBaseUnknown, "4e7e1ddf-c6a6-5dda-bd65-2afc59bd2862", "ApplicationFrame")
  // Header identifier; the object is the one selected, or null.
  virtual int IsAvailable(const QORString& name, QORBaseUnknown* object) = 0;
};
QOR_HANDLE(QORICmdAvailabilityMng)
