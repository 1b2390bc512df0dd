#pragma once
// What an object offers to links: its names, its identifier in its container, its document.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORDocument)
QOR_DECLARE(QORISymbolicLink)
class _SEQUENCE_octet;
using QORListVal_SEQUENCE_octet = QORListVal<_SEQUENCE_octet>;

class QORILinkableObject : public QORBaseUnknown {
  QOR_INTERFACE(QORILinkableObject, QORBaseUnknown, "f8b55587-1642-5a3a-8b23-55b9a3dbab7a", "QORObjectModelerBase")

  // Kinds of names: 1 to 3 and 100.
  enum { StoredName = 3 };  // can be resolved from another document

  virtual QORUnicodeString GetName(int kind) = 0;
  virtual _SEQUENCE_octet GetName_B(int kind) = 0;
  virtual int AddInverseLink(const QORBaseUnknown_var& link) = 0;
  virtual int RemoveInverseLink(const QORBaseUnknown_var& link) = 0;
  virtual QORListValQORBaseUnknown_var GetInverseLinks() = 0;
  virtual QORISymbolicLink_var GetSymbolicLink() = 0;  // empty when no other document ever pointed here
  virtual QORBaseUnknown_var GetNamingContext(const char* interfaceName) = 0;
  virtual void GetIdentifier(_SEQUENCE_octet& identifier, unsigned char flag = 0) = 0;
  virtual QORDocument_var GetDocument() = 0;
  virtual _SEQUENCE_octet GetLastModificationId() = 0;
  virtual _SEQUENCE_octet GetLocatorType() = 0;
  virtual _SEQUENCE_octet GetAdditionalInfos() = 0;
  virtual QORListVal_SEQUENCE_octet ListSupportedAreasIdentifier() = 0;
  virtual int IsAFilledArea(const _SEQUENCE_octet& area) = 0;
  virtual int FillArea(const _SEQUENCE_octet& area) = 0;
  virtual _SEQUENCE_octet GetStoredName() = 0;
  virtual int ExternalBindPointedObjects() = 0;
};
QOR_HANDLE(QORILinkableObject)
