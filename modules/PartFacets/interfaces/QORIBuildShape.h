#pragma once
// Builds a shape. Nothing here implements or calls it: it stands for other applications, which rely on its
// identifier and on the number of its operations.
#include "system/component.h"

class QORIBuildShape : public QORBaseUnknown {
  QOR_INTERFACE(QORIBuildShape, QORBaseUnknown, "8a230b1c-c8bf-11d3-9472-0004ac961c60", "MecModInterfaces")
  virtual int Reserved1() = 0;
};
QOR_HANDLE(QORIBuildShape)
