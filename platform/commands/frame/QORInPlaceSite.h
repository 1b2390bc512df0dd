#pragma once
// Told when an object inside it is activated in place; 1 = agreed.
#include "system/component.h"

class QORInPlaceSite : public QORBaseUnknown {
  QOR_INTERFACE(QORInPlaceSite, QORBaseUnknown, "1f9fa5c5-5d08-5ece-a161-51b314bad894", "ApplicationFrame")
  virtual int CanInPlaceActivate() = 0;
  virtual int OnInPlaceActivate() = 0;
  virtual int OnUIActivate() = 0;
  virtual int OnInPlaceDeactivate() = 0;
  virtual int OnUIDeactivate() = 0;
};
QOR_HANDLE(QORInPlaceSite)
