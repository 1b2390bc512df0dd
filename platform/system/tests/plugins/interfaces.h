#pragma once
// What the tests and the two libraries they load share.
#include "system/component.h"

class QORITestName : public QORBaseUnknown {
  QOR_INTERFACE(QORITestName, QORBaseUnknown, "00000001-1647-11d2-a1cb-00805fc71400", "SystemTests")
  virtual const char* Name() = 0;
};
QOR_HANDLE(QORITestName)

class QORITestSize : public QORBaseUnknown {
  QOR_INTERFACE(QORITestSize, QORBaseUnknown, "00000002-1647-11d2-a1cb-00805fc71400", "SystemTests")
  virtual int Size() = 0;
};
QOR_HANDLE(QORITestSize)

class QORITestExactSize : public virtual QORITestSize {
  QOR_INTERFACE(QORITestExactSize, QORITestSize, "00000003-1647-11d2-a1cb-00805fc71400", "SystemTests")
  virtual double ExactSize() = 0;
};
QOR_HANDLE(QORITestExactSize)
