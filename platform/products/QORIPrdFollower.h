#pragma once
// What belongs to a component of an assembly, as a hyperlink does. One that is moved to another product is a copy
// there.
#include "system/component.h"

QOR_DECLARE(QORIProduct)

class QORIPrdFollower : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrdFollower, QORBaseUnknown, "b33dd4b9-837a-479f-8874-1135ff01e241", "QORProductStructure1")
  virtual void Follow(const QORIProduct_var& copy) = 0;  // wherever that is; it may be out of reach
};
QOR_HANDLE(QORIPrdFollower)
