// Geometry under its tag: how links and names find it again in its container.
#include "features/QORISpecObject.h"
#include "features/documents/QORExtensionAdapter.h"
#include "geometry/kernel/QORZRKContainer.h"

class QORZRKLinkable : public QORExtensionAdapter {
  QOR_CLASS(QORZRKLinkable, QORExtensionAdapter)

  void GetIdentifier(_SEQUENCE_octet& identifier, unsigned char) override { identifier = GetName_B(0); }

  _SEQUENCE_octet GetName_B(int) override {
    auto tag = unsigned(Geometry().number);
    _SEQUENCE_octet octets;
    for (int shift = 0; shift < 32; shift += 8) octets.push_back(std::uint8_t(tag >> shift));
    return octets;
  }

  QORBaseUnknown_var GetNamingContext(const char* interfaceName) override {
    auto* container = Geometry().container;
    return container ? qor::Take(container->QueryInterface(interfaceName)) : QORBaseUnknown_var();
  }

  QORDocument_var GetDocument() override {
    auto* container = Geometry().container;
    return container ? QORDocument::Of(container->GetImpl()) : nullptr;
  }

 private:
  QORZRKObject& Geometry() const { return static_cast<QORZRKObject&>(*GetImpl()); }
};
QOR_REGISTER(QORZRKLinkable, DataExtension, "QORGeometricObjects", "QORZRKObject")
QOR_ANSWERS(QORZRKLinkable, QORILinkableObject)

QORBaseUnknown* QORZRKContainer::ResolveConnector(const _SEQUENCE_octet& identifier, int, const char* interfaceName) {
  if (identifier.size() != 4) return nullptr;
  unsigned tag = 0;
  for (int i = 0; i < 4; ++i) tag |= unsigned(identifier[i]) << 8 * i;
  auto object = find(int(tag));
  return object ? object->QueryInterface(interfaceName) : nullptr;
}

QORListValQORBaseUnknown_var QORZRKContainer::ListConnectors() {
  QORListValQORBaseUnknown_var all;
  for (auto& [tag, object] : living) all.Append(qor::kernel::HandleOf<QORZRKObject>(+object));
  return all;
}

int QORZRKContainer::CountConnectors() { return int(living.size()); }

_SEQUENCE_octet QORZRKContainer::GetContextName() { return {}; }
