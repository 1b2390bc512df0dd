#pragma once
// Removal of an object.
#include "system/component.h"

class LifeCycleObject : public QORBaseUnknown {
  QOR_INTERFACE(LifeCycleObject, QORBaseUnknown, "036e15a3-dbde-5148-a636-b751075ae5c6", "QORObjectModelerBase")
  // 1: the document is closing, nothing else is to be told or changed. A second removal does nothing.
  virtual void remove(int closing) = 0;
};
QOR_HANDLE(LifeCycleObject)
