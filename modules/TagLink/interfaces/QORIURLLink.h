#pragma once
// One address as an object: a web address or the path of a file.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORIURLLink : public QORBaseUnknown {
  QOR_INTERFACE(QORIURLLink, QORBaseUnknown, "7fa9ce0e-f8ad-0000-0280-020c82000000", "Marker")
  virtual QORUnicodeString GetFriendlyName() = 0;  // what users read
  virtual QORUnicodeString GetStringReference() = 0;
  virtual QORUnicodeString GetStringRelative() = 0;
  virtual void Navigate() = 0;  // opens it
};
QOR_HANDLE(QORIURLLink)
