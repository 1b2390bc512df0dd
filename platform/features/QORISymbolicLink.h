#pragma once
// The links that lead to an object from other documents.
#include "system/component.h"
#include "system/lists.h"

class _SEQUENCE_octet;

class QORISymbolicLink : public QORBaseUnknown {
  QOR_INTERFACE(QORISymbolicLink, QORBaseUnknown, "50d06c0c-e424-56c9-9fb0-c3b5473a3ef7", "QORObjectModelerBase")
  virtual _SEQUENCE_octet GetName_B() = 0;  // document reference and identifier of the object
  // The features that hold an external link to the object, in the order in which the links were made.
  virtual QORListValQORBaseUnknown_var GetInverseLinks() = 0;
};
QOR_HANDLE(QORISymbolicLink)

// The object as that interface of its links; empty when no other document can point to it.
QORBaseUnknown_var QORLink_BindInterface(const QORBaseUnknown_var& object, const char* interfaceName);
