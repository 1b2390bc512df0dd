#pragma once
// What belongs to an object of the model, as a hyperlink does. One that is moved elsewhere is a copy there.
#include "system/component.h"

class QORIFollower : public QORBaseUnknown {
  QOR_INTERFACE(QORIFollower, QORBaseUnknown, "15270c15-caa8-4593-a487-4f7670d7c1e1", "QORObjectSpecsModeler")
  virtual void Follow(const QORBaseUnknown_var& copy) = 0;  // wherever that is; it may be out of reach
};
QOR_HANDLE(QORIFollower)
