#pragma once
// A linkable object whose elements others connect to.
#include "features/QORILinkableObject.h"
#include "system/text.h"

class QORIConnectable : public virtual QORILinkableObject {
  QOR_INTERFACE(QORIConnectable, QORILinkableObject, "ba33ebd0-d3c2-504b-8451-138d2b18dc39", "QORObjectModelerBase")
  // The direct children of these late types, in new lists for the caller.
  virtual QORListValQORBaseUnknown_var* ListConnectables(const QORListValQORUnicodeString& types) = 0;
  virtual QORListValQORBaseUnknown_var* ListConnectablesOfTypes(const QORListValQORUnicodeString& types) = 0;
};
QOR_HANDLE(QORIConnectable)
