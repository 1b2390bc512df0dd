#pragma once
// An element whose sense can be reversed. Nothing here implements or calls it: it stands for other applications,
// which rely on its identifier and on the number of its operations.
#include "system/component.h"

class QORIInverseFlag : public QORBaseUnknown {
  QOR_INTERFACE(QORIInverseFlag, QORBaseUnknown, "7038773e-cf11-11d3-b112-006094eb3062", "MecModInterfaces")
  virtual int Reserved1() = 0;
  virtual int Reserved2() = 0;
};
QOR_HANDLE(QORIInverseFlag)
