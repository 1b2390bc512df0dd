#pragma once
// Tells whether an object may be deleted or copied.
#include "system/component.h"

class QORUnicodeString;

class QORICCPable : public QORBaseUnknown {
  QOR_INTERFACE(QORICCPable, QORBaseUnknown, "79f46e56-a972-11d2-bc8d-006094eb3062", "MechanicalCommands")
  virtual HRESULT CanBeDeleted(const QORListValQORBaseUnknown_var& context, int& ok, QORUnicodeString& message) = 0;
  virtual HRESULT CanBeCopied(const QORListValQORBaseUnknown_var& context, int& ok, QORUnicodeString& message) = 0;
};
QOR_HANDLE(QORICCPable)
