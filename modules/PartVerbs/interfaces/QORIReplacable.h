#pragma once
// Lets a pointing feature forbid a replacement.
#include "system/component.h"

class QORUnicodeString;

class QORIReplacable : public QORBaseUnknown {
  QOR_INTERFACE(QORIReplacable, QORBaseUnknown, "ccf97634-ca6d-11d2-bc8e-006094eb3062", "MechanicalCommands")
  virtual HRESULT AllowReplace(const QORUnicodeString& attributeName, const QORBaseUnknown_var& element,
                               int& allowed) = 0;
};
QOR_HANDLE(QORIReplacable)
