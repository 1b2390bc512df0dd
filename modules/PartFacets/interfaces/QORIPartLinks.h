#pragma once
// Links a container adds to the document's.
#include "system/component.h"
#include "system/lists.h"

class _SEQUENCE_octet;
using QORListVal_SEQUENCE_octet = QORListVal<_SEQUENCE_octet>;

class QORIPartLinks : public QORBaseUnknown {
  QOR_INTERFACE(QORIPartLinks, QORBaseUnknown, "8f31273a-f735-11d2-bde7-0004ac9617e5", "MecModInterfaces")
  virtual void GetLinksNames(QORListValQORUnicodeString& names, QORListVal_SEQUENCE_octet& identifiers,
                             QORRawCollint& kinds) = 0;
  virtual void ReservedLinksOperation(int first, int second) = 0;
};
QOR_HANDLE(QORIPartLinks)
