#include "features/documents/symbolic_links.h"

#include "features/QORISpecObject.h"
#include "features/documents/bytes.h"
#include "features/documents/links.h"
#include "features/octets.h"

QOR_REGISTER(QORSymbolicLink, Implementation, "QORObjectModelerBase")
QOR_ANSWERS(QORSymbolicLink, QORISymbolicLink)
QOR_ANSWERS(QORSymbolicLink, QORILinkableObject)

// Names of features in other documents begin with the length of a place, which is never this number.
static constexpr std::uint32_t NameOnly = 0xFFFFFFFF;

_SEQUENCE_octet QORAssembleName_B(const QORNameParts& parts) {
  features::ByteWriter out;
  out.Put(NameOnly);
  for (auto& part : parts) out.Put(features::AsBytes(part));
  std::string bytes = out.Take();
  return {bytes.begin(), bytes.end()};
}

QORNameParts QORSplitName_B(const _SEQUENCE_octet& name) {
  try {
    features::ByteReader in(features::AsBytes(name));
    if (in.Get<std::uint32_t>() != NameOnly) return {};
    QORNameParts parts;
    for (auto& part : parts) {
      auto bytes = in.GetText();
      part.assign(bytes.begin(), bytes.end());
    }
    return parts;
  } catch (const features::Unreadable&) {
    return {};
  }
}

_SEQUENCE_octet QORAssembleHint_B(const QORNameParts& parts) { return QORAssembleName_B(parts); }

QORNameParts QORSplitHint_B(const _SEQUENCE_octet& hint) { return QORSplitName_B(hint); }

QORUnicodeString QORSymbolicLink::GetName(int) { return SequenceToUnicode(GetPart(NameTarget)); }

void QORSymbolicLink::GetIdentifier(_SEQUENCE_octet& identifier, unsigned char) { identifier = GetPart(NameTarget); }

QORISymbolicLink_var GetDocumentLinkableName(const QORUnicodeString& file, const QORString& documentType) {
  const QORNameParts parts = {UnicodeToSequence(file), {}, UnicodeToSequence(documentType.Characters()), {}};
  return qor::Take<QORISymbolicLink>(new QORSymbolicLink(parts));
}

QORUnicodeString GetFileFromName_B(const _SEQUENCE_octet& name) {
  return features::IsNameOnly(name) ? SequenceToUnicode(QORSplitName_B(name)[NameTarget]) : features::DocumentIn(name);
}

namespace features {
bool IsNameOnly(const _SEQUENCE_octet& linkName) {
  return linkName.size() >= sizeof NameOnly && ByteReader(AsBytes(linkName)).Get<std::uint32_t>() == NameOnly;
}

QORBaseUnknown_var Locate(const _SEQUENCE_octet& linkName) {
  if (!IsNameOnly(linkName)) return nullptr;
  auto parts = QORSplitName_B(linkName);
  std::string type(parts[NameType].begin(), parts[NameType].end());
  for (auto& locator : qor::FindExtenders(type.c_str(), QORILocate::ClassId())) {
    QORILocate_var found = qor::Take(qor::CreateByName(locator.className.c_str()));
    QORBaseUnknown* object = found ? found->Seek(parts[NameTarget], parts[NameType], parts[NameHint],
                                                 parts[NameRelative], nullptr, QORISymbolicLink::ClassId())
                                   : nullptr;
    if (object) return qor::Take(object);
  }
  return nullptr;
}
}  // namespace features
