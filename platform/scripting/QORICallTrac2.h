#pragma once
// One call of the execution log. Places of arguments count from 1; the setters may come in any order.
#include "system/component.h"
#include "system/text.h"

class QORICallTrac2 : public QORBaseUnknown {
  QOR_INTERFACE(QORICallTrac2, QORBaseUnknown, "d36b7383-cbc0-5101-9306-18d782d93d88", "SysKernel")
  virtual void SetMethod(const char* name, int resultPlace) = 0;  // place of the result, 0 when there is none
  virtual void SetInterface(const char* name) = 0;                // scripting interface of the receiver
  virtual void SetReceiver(QORBaseUnknown* receiver) = 0;
  virtual void SetInteger(int place, long value) = 0;
  virtual void SetReal(int place, double value) = 0;
  virtual void SetBoolean(int place, bool value) = 0;
  virtual void SetText(int place, const QORUnicodeString& value) = 0;
  virtual void SetArray(int place, const SAFEARRAY& value) = 0;
  virtual void SetObject(int place, QORBaseUnknown* value, int direction) = 0;  // direction: kept, not read
};
QOR_HANDLE(QORICallTrac2)

// A new, empty record; the caller releases it.
QORICallTrac2* GenTrac();
