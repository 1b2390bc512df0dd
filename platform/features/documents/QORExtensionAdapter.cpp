#include "features/documents/QORExtensionAdapter.h"

#include "features/QORISpecObject.h"
#include "features/documents/bytes.h"
#include "features/documents/links.h"

QOR_REGISTER(QORExtensionAdapter, DataExtension, "QORObjectModelerBase")
QOR_REGISTER(QORImplementationAdapter, Implementation, "QORObjectModelerBase")
QOR_REGISTER(QORLinkableSpecObject, DataExtension, "QORObjectModelerBase")

using features::Container;
using features::Feature;

// Links from other documents, or meant for them, stand in attributes of that kind.
static bool IsExternal(const features::Link& link) {
  auto* declared = link.owner ? link.owner->Declared(link.slot) : nullptr;
  return declared && declared->HoldsExternals();
}

static QORListValQORBaseUnknown_var PointingFromOutside(QORBaseUnknown* object) {
  QORListValQORBaseUnknown_var owners;
  if (auto* feature = dynamic_cast<Feature*>(object))
    for (auto* link : feature->pointing)
      if (IsExternal(*link) && !link->owner->IsNull()) owners.Append(link->owner);
  return owners;
}

QORUnicodeString QORExtensionAdapter::GetName(int kind) {
  if (kind != 100 && (kind < 1 || kind > 3)) return {};
  if (auto* feature = dynamic_cast<Feature*>(GetImpl())) return feature->name;
  if (auto* document = dynamic_cast<QORDocument*>(GetImpl())) return document->GetStorageName();
  return GetImpl()->IsA();
}

// Kind 3 is understood by other documents, any other kind in the container only.
_SEQUENCE_octet QORExtensionAdapter::GetName_B(int kind) {
  auto* feature = dynamic_cast<Feature*>(GetImpl());
  if (!feature) return {};
  return kind == 3 ? features::ExternalName(*feature) : features::Identifier(*feature);
}

QORListValQORBaseUnknown_var QORExtensionAdapter::GetInverseLinks() { return PointingFromOutside(GetImpl()); }

QORISymbolicLink_var QORExtensionAdapter::GetSymbolicLink() {
  return GetInverseLinks().Size() ? QORLink_BindInterface(GetImpl(), QORISymbolicLink::ClassName()) : nullptr;
}

QORBaseUnknown_var QORExtensionAdapter::GetNamingContext(const char* interfaceName) {
  auto* feature = dynamic_cast<Feature*>(GetImpl());
  return feature ? qor::Take(feature->container->QueryInterface(interfaceName)) : QORBaseUnknown_var();
}

void QORExtensionAdapter::GetIdentifier(_SEQUENCE_octet& identifier, unsigned char) {
  auto* feature = dynamic_cast<Feature*>(GetImpl());
  identifier = feature ? features::Identifier(*feature) : _SEQUENCE_octet();
}

QORDocument_var QORExtensionAdapter::GetDocument() { return QORDocument::Of(GetImpl()); }

_SEQUENCE_octet QORExtensionAdapter::GetLastModificationId() {
  auto* feature = dynamic_cast<Feature*>(GetImpl());
  if (!feature) return {};
  features::ByteWriter out;
  out.Put(feature->stamp);
  std::string bytes = out.Take();
  return {bytes.begin(), bytes.end()};
}

int QORExtensionAdapter::ExternalBindPointedObjects() {
  if (auto* feature = dynamic_cast<Feature*>(GetImpl())) features::ResolveLinks(*feature);
  return 0;
}

// What features, containers and documents answer whose own types say nothing else.
class QORDefaultLinkable : public QORExtensionAdapter {
  QOR_CLASS(QORDefaultLinkable, QORExtensionAdapter)
};
QOR_REGISTER(QORDefaultLinkable, CodeExtension, "QORObjectModelerBase", "QORSpecObject", "QORContainer", "QORDocument")
QOR_ANSWERS(QORDefaultLinkable, QORILinkableObject)

class QORDefaultSymbolicLink : public qor::Answers<qor::Object, QORISymbolicLink> {
  QOR_CLASS(QORDefaultSymbolicLink, QORBaseUnknown)

  _SEQUENCE_octet GetName_B() override {
    auto* feature = dynamic_cast<Feature*>(GetImpl());
    return feature ? features::ExternalName(*feature) : _SEQUENCE_octet();
  }

  QORListValQORBaseUnknown_var GetInverseLinks() override { return PointingFromOutside(GetImpl()); }
};
QOR_REGISTER(QORDefaultSymbolicLink, CodeExtension, "QORObjectModelerBase", "QORSpecObject")
QOR_ANSWERS(QORDefaultSymbolicLink, QORISymbolicLink)

QORBaseUnknown_var QORLink_BindInterface(const QORBaseUnknown_var& object, const char* interfaceName) {
  return object ? qor::Take(object->QueryInterface(interfaceName)) : QORBaseUnknown_var();
}
