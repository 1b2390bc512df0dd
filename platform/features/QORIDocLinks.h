#pragma once
// The links from a document to others: three lists that grow together.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class _SEQUENCE_octet;
using QORListVal_SEQUENCE_octet = QORListVal<_SEQUENCE_octet>;

class QORIDocLinks : public QORBaseUnknown {
  QOR_INTERFACE(QORIDocLinks, QORBaseUnknown, "74b52bcd-d923-51cd-8695-543c5c00e3e6", "QORObjectModelerBase")
  virtual void GetDocLinks(QORListValQORUnicodeString& names, QORListVal_SEQUENCE_octet& identifiers,
                           QORRawCollint& kinds) = 0;
};
QOR_HANDLE(QORIDocLinks)
