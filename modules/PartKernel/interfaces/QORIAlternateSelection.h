#pragma once
// What a selection can be taken for instead. The lists are new ones for the caller.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORIAlternateSelection : public QORBaseUnknown {
  QOR_INTERFACE(QORIAlternateSelection, QORBaseUnknown, "5d0c6f1e-3b52-4b0e-9a57-1c7f5a3e8d42", "ApplicationFrame")
  virtual QORListValQORUnicodeString* ListAlternateTypes() = 0;
  virtual QORListValQORBaseUnknown_var* ListAlternateObjects() = 0;
  virtual void SetAlternate(const QORBaseUnknown_var& object) = 0;
};
QOR_HANDLE(QORIAlternateSelection)
