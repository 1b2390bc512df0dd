#pragma once
// Reserved.
#include "system/component.h"

class QORIBuildShape : public QORBaseUnknown {
  QOR_INTERFACE(QORIBuildShape, QORBaseUnknown, "8a230b1c-c8bf-11d3-9472-0004ac961c60", "MecModInterfaces")
  virtual int Reserved1() = 0;
};
QOR_HANDLE(QORIBuildShape)
