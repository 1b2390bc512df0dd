#include "products/occurrences.h"

#include <algorithm>
#include <map>

#include "features/documents/QORDocument.h"
#include "features/documents/QORExtensionAdapter.h"
#include "features/records/Container.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/records/Session.h"

namespace products {
using features::Container;

// The container of all occurrences. Its document is never saved, and nothing in it is undone.
static Container& Home() {
  static Container* home = [] {
    auto* document = QORDocument::Create("", "QORProductTree");
    document->undoable = false;
    return &document->AddContainer(*document->compound, "QORProdCont", "QORFeatCont");
  }();
  return *home;
}

static QORMetaClass* Type(Feature& component) {
  static auto* type = features::LateType("ASMOCCURRENCE", component.type);
  return type;
}

static std::multimap<const Feature*, Occurrence*>& Shown() {
  static auto* shown = new std::multimap<const Feature*, Occurrence*>;
  return *shown;
}

Occurrence::Occurrence(Feature& above, Feature& component)
    : Feature(Home(), Type(component), component.startUp), component(&component) {
  father = &above;
  Shown().emplace(&component, this);
}

Occurrence::~Occurrence() {
  std::erase_if(Shown(), [this](auto& shown) { return shown.second == this; });
}

int Occurrence::IsNull() const { return !father || component->IsNull() || Feature::IsNull(); }

void Occurrence::Leave() {
  father = nullptr;
  if (std::exchange(dead, true)) return;
  features::Session::Quiet quiet;
  container->Leave(*this);
}

std::vector<Occurrence*> Occurrence::Of(const Feature& component) {
  std::vector<Occurrence*> found;
  auto [first, last] = Shown().equal_range(&component);
  for (; first != last; ++first)
    if (!first->second->IsNull()) found.push_back(first->second);
  return found;
}

Occurrences::~Occurrences() {
  for (auto& occurrence : made) occurrence->Leave();
}

Feature& Occurrences::Get(Feature& father, Feature& component) {
  auto found = std::ranges::find_if(made, [&](auto& one) { return one->component == &component; });
  if (found != made.end()) return **found;
  return *made.emplace_back(features::Own(new Occurrence(father, component)));
}

namespace {
QORBaseUnknown_var ComponentOf(QORBaseUnknown* occurrence) {
  return static_cast<Feature*>(static_cast<Occurrence*>(occurrence)->component);
}

// Name and life are those of the component.
class QORPrdOccurrence : public QORSpecObjectExt {
  QOR_CLASS(QORPrdOccurrence, QORSpecObjectExt)

  QORUnicodeString GetName() const override { return Component()->GetName(); }

  void SetName(const QORUnicodeString& name) override { Component()->SetName(name); }

  QORUnicodeString GetDisplayName() const override { return Component()->GetDisplayName(); }

  void SetDisplayName(const QORUnicodeString& name) override { Component()->SetDisplayName(name); }

  QORUnicodeString GetAlias() override { return Component()->GetAlias(); }

  void SetAlias(const QORUnicodeString& alias) override { Component()->SetAlias(alias); }

  QORIContainer_var GetFeatContainer() const override { return Component()->GetFeatContainer(); }

  int IsUpToDate(QORIDomain_var domain) override { return Component()->IsUpToDate(domain); }

  int Update(QORIDomain_var domain) override { return Component()->Update(domain); }

  void remove(int closing) override { LifeCycleObject_var(ComponentOf(GetImpl()))->remove(closing); }

 private:
  QORISpecObject_var Component() const { return ComponentOf(GetImpl()); }
};
QOR_REGISTER(QORPrdOccurrence, DataExtension, "QORProductStructure1", "ASMOCCURRENCE")
QOR_ANSWERS(QORPrdOccurrence, QORISpecObject)
QOR_ANSWERS(QORPrdOccurrence, LifeCycleObject)

class QORPrdOccurrenceLinks : public QORExtensionAdapter {
  QOR_CLASS(QORPrdOccurrenceLinks, QORExtensionAdapter)

  _SEQUENCE_octet GetName_B(int kind) override { return Component()->GetName_B(kind); }

  QORBaseUnknown_var GetNamingContext(const char* interfaceName) override {
    return Component()->GetNamingContext(interfaceName);
  }

  void GetIdentifier(_SEQUENCE_octet& identifier, unsigned char flag) override {
    Component()->GetIdentifier(identifier, flag);
  }

  QORDocument_var GetDocument() override { return Component()->GetDocument(); }

 private:
  QORILinkableObject_var Component() const { return ComponentOf(GetImpl()); }
};
QOR_REGISTER(QORPrdOccurrenceLinks, DataExtension, "QORProductStructure1", "ASMOCCURRENCE")
QOR_ANSWERS(QORPrdOccurrenceLinks, QORILinkableObject)
}  // namespace
}  // namespace products
