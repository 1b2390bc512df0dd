#pragma once
// What hyperlinks can be attached to. Documents of earlier versions keep the addresses on the object itself.
#include "system/component.h"
#include "system/text.h"

class QORIURLLinkable : public QORBaseUnknown {
  QOR_INTERFACE(QORIURLLinkable, QORBaseUnknown, "7fa9ce22-5ad0-0000-0280-020c82000000", "Marker")
  virtual int HasOldLinks() = 0;                       // how many
  virtual QORUnicodeString GetOldLinks(int keep) = 0;  // the first; with 0 all of them leave the object
};
QOR_HANDLE(QORIURLLinkable)
