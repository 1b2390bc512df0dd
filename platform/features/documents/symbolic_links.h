#pragma once
// Links that lead to no feature: an address, or a file that is none of our documents. All that is stored of such a link
// is its name in four parts. Nothing is opened for it; who wants an object asks the locator of the link's type.
#include <array>

#include "features/QORILocate.h"
#include "features/documents/QORExtensionAdapter.h"
#include "system/text.h"

// Target, its relative form, type of the link, hint. Names that were not assembled so give four empty parts.
using QORNameParts = std::array<_SEQUENCE_octet, 4>;

enum QORNamePart { NameTarget, NameRelative, NameType, NameHint };

_SEQUENCE_octet QORAssembleName_B(const QORNameParts& parts);
QORNameParts QORSplitName_B(const _SEQUENCE_octet& name);

// What each type of link puts into these parts is its own matter.
_SEQUENCE_octet QORAssembleHint_B(const QORNameParts& parts);
QORNameParts QORSplitHint_B(const _SEQUENCE_octet& hint);

// The value for an attribute that holds external links.
class QORSymbolicLink : public qor::Answers<QORImplementationAdapter, QORISymbolicLink> {
 public:
  QOR_CLASS(QORSymbolicLink, QORImplementationAdapter)
  static constexpr bool CreatedByName = false;

  explicit QORSymbolicLink(const QORNameParts& parts) : name(QORAssembleName_B(parts)) {}

  _SEQUENCE_octet GetName_B() override { return name; }

  _SEQUENCE_octet GetName_B(int) override { return name; }

  QORUnicodeString GetName(int kind) override;
  void GetIdentifier(_SEQUENCE_octet& identifier, unsigned char flag = 0) override;

  _SEQUENCE_octet GetLocatorType() override { return GetPart(NameType); }

  QORListValQORBaseUnknown_var GetInverseLinks() override { return {}; }  // each holder has a link of its own

 protected:
  _SEQUENCE_octet GetPart(QORNamePart part) const { return QORSplitName_B(name)[part]; }

 private:
  const _SEQUENCE_octet name;
};

// A link to a file as the text stands: it is neither looked for nor made absolute.
QORISymbolicLink_var GetDocumentLinkableName(const QORUnicodeString& file, const QORString& documentType);
// The file in the name of any external link.
QORUnicodeString GetFileFromName_B(const _SEQUENCE_octet& name);

namespace features {
bool IsNameOnly(const _SEQUENCE_octet& linkName);
QORBaseUnknown_var Locate(const _SEQUENCE_octet& linkName);  // empty when the type of the link has no locator
}  // namespace features
