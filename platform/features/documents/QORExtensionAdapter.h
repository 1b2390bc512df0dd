#pragma once
// Bases that answer for an object how others link to it and how it takes part in events. What they say is read from
// the feature, container or document behind the object; other objects have no identifier, document or links.
#include "features/CORBAAny.h"
#include "features/QORILinkableObject.h"
#include "features/QORISymbolicLink.h"
#include "features/documents/QORDocument.h"
#include "system/QORInterfaceEvents.h"

class QORExtensionAdapter : public qor::Answers<qor::Object, QORILinkableObject, QORInterfaceEvents> {
  QOR_CLASS(QORExtensionAdapter, QORBaseUnknown)
  QORUnicodeString GetName(int kind) override;
  _SEQUENCE_octet GetName_B(int kind) override;

  int AddInverseLink(const QORBaseUnknown_var&) override { return 0; }  // links enter themselves

  int RemoveInverseLink(const QORBaseUnknown_var&) override { return 0; }

  QORListValQORBaseUnknown_var GetInverseLinks() override;
  QORISymbolicLink_var GetSymbolicLink() override;
  QORBaseUnknown_var GetNamingContext(const char* interfaceName) override;
  void GetIdentifier(_SEQUENCE_octet& identifier, unsigned char flag = 0) override;
  QORDocument_var GetDocument() override;
  _SEQUENCE_octet GetLastModificationId() override;

  _SEQUENCE_octet GetLocatorType() override { return {}; }

  _SEQUENCE_octet GetAdditionalInfos() override { return {}; }

  // Documents are loaded whole.
  QORListVal_SEQUENCE_octet ListSupportedAreasIdentifier() override { return {}; }

  int IsAFilledArea(const _SEQUENCE_octet&) override { return 1; }

  int FillArea(const _SEQUENCE_octet&) override { return 0; }

  _SEQUENCE_octet GetStoredName() override { return GetName_B(StoredName); }

  int ExternalBindPointedObjects() override;
};

// For implementation objects.
class QORImplementationAdapter : public QORExtensionAdapter {
  QOR_CLASS(QORImplementationAdapter, QORExtensionAdapter)
};

// For extensions of features.
class QORLinkableSpecObject : public QORExtensionAdapter {
  QOR_CLASS(QORLinkableSpecObject, QORExtensionAdapter)
};
