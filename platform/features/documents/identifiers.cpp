#include "features/documents/identifiers.h"

#include "features/QORDocument.h"
#include "features/QORIPersistent.h"
#include "features/QORInit.h"
#include "features/documents/bytes.h"
#include "system/errors.h"
#include "system/files.h"

namespace features {
static constexpr std::uint8_t FeatureMark = 9;

static _SEQUENCE_octet AsOctets(const std::string& bytes) { return {bytes.begin(), bytes.end()}; }

_SEQUENCE_octet Identifier(const Feature& feature) {
  ByteWriter out;
  out.Put(FeatureMark);
  out.Put(feature.number);
  return AsOctets(out.Take());
}
// Older readers leave the mark out.
Feature* FindByIdentifier(const Container& container, const _SEQUENCE_octet& identifier) {
  if (identifier.size() != 4 && identifier.size() != 5) return nullptr;
  auto found = container.features.find(ByteReader(AsBytes(identifier).substr(identifier.size() - 4)).Get<int>());
  return found == container.features.end() ? nullptr : static_cast<Feature*>(found->second);
}

_SEQUENCE_octet ExternalName(const Feature& feature) {
  auto* document = QORDocument::Of(const_cast<Feature*>(&feature));
  if (!document) return {};
  ByteWriter out;
  out.Put(document->GetStorageName().ToUtf8());
  out.Put(feature.container->id);
  out.Put(AsBytes(Identifier(feature)));
  return AsOctets(out.Take());
}

static QORDocument* Open(const QORUnicodeString& storageName) {
  if (auto* open = GetDocumentFromStorageName(storageName)) return open;
  if (QORFileAccess(storageName, 4)) return nullptr;
  auto* document = QORDocument::Create(storageName);
  QORError* error = qor::Guard([&] {
    QORIPersistent_var(document)->Load(storageName, 0);
    if (QORInit_var init = document) init->Init(0);
  });
  if (!error) return document;
  Flush(error);
  document->Close();
  return nullptr;
}
static Container* FindContainer(const Container& parent, int id) {
  for (auto& member : parent.containers) {
    if (member->id == id) return member;
    if (auto* inside = FindContainer(*member, id)) return inside;
  }
  return nullptr;
}
Feature* FindByExternalName(const _SEQUENCE_octet& name) try {
  ByteReader in(AsBytes(name));
  auto* document = Open(std::string(in.GetText()));
  auto* container = document ? FindContainer(*document->compound, in.Get<int>()) : nullptr;
  auto identifier = in.GetText();
  return container ? FindByIdentifier(*container, {identifier.begin(), identifier.end()}) : nullptr;
} catch (const Unreadable&) {
  return nullptr;
}
}  // namespace features
