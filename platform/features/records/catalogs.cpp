#include "features/records/catalogs.h"

#include <algorithm>

#include "features/QORICatalogManager.h"
#include "features/journal/Journal.h"
#include "features/records/Session.h"
#include "features/records/copy.h"
#include "features/startups.h"
#include "features/update/Spread.h"
#include "features/update/Update.h"
#include "system/dictionary.h"

namespace features {
using Build = void (*)(const QORIContainer_var&);

struct Catalog {
  std::multimap<int, Build> builders;  // by rank
  Ref<Container> container;
};

static std::map<std::string, Catalog>& Catalogs() {
  static auto* catalogs = new std::map<std::string, Catalog>;
  return *catalogs;
}

Container* FindCatalog(const QORUnicodeString& file) {
  auto at = Catalogs().find(file.ToUtf8());
  return at == Catalogs().end() ? nullptr : static_cast<Container*>(at->second.container);
}

Container* GetCatalog(const QORUnicodeString& file) {
  qor::LoadCatalog(file.ToUtf8());
  auto at = Catalogs().find(file.ToUtf8());
  if (at == Catalogs().end()) return nullptr;
  Catalog& catalog = at->second;
  if (!catalog.container) {
    auto* type = LateType("QORFeatCont", Container::MetaObject());
    catalog.container = Own(new Container(nullptr, nullptr, type));
    catalog.container->catalog = file;
    for (auto& [rank, build] : catalog.builders) build(static_cast<Container*>(catalog.container));
  }
  return catalog.container;
}

Container* OpenCatalog(Container& container, const QORUnicodeString& file) {
  Container* catalog = GetCatalog(file);
  auto& open = container.catalogs;
  if (catalog && catalog != &container && std::find(open.begin(), open.end(), catalog) == open.end())
    open.emplace_back(catalog);
  return catalog;
}

static Feature* FindHere(const Container& container, const QORUnicodeString& name, const QORUnicodeString& type) {
  for (Feature* startUp : container.startUps)
    if ((name.IsEmpty() || startUp->name == name) && (type.IsEmpty() || type == startUp->type->name.c_str()))
      return startUp;
  return nullptr;
}

static Feature* FindAnywhere(const Container& container, const QORUnicodeString& name, const QORUnicodeString& type) {
  if (Feature* own = FindHere(container, name, type)) return own;
  for (auto& catalog : container.catalogs)
    if (Feature* found = FindHere(*catalog, name, type)) return found;
  return nullptr;
}

Feature* FindStartUp(const Container& container, const QORUnicodeString& name, const QORUnicodeString& type) {
  if (Feature* found = FindAnywhere(container, name, type)) return found;
  return FindAnywhere(container, type, name);  // some callers give the type first
}

Feature* FeatureOf(const QORBaseUnknown_var& object) {
  if (!object) return nullptr;
  if (auto* feature = dynamic_cast<Feature*>(object->GetImpl())) return feature;
  QORISpecObject_var asked = object;  // geometry that was reached through its feature
  return asked ? dynamic_cast<Feature*>(asked->GetImpl()) : nullptr;
}

Container* ContainerOf(const QORBaseUnknown_var& object) {
  return object ? dynamic_cast<Container*>(object->GetImpl()) : nullptr;
}
}  // namespace features

using features::ContainerOf, features::FeatureOf;

qor::CatalogBuilder::CatalogBuilder(const char* file, void (*build)(const QORIContainer_var&), int rank) {
  features::Catalogs()[file].builders.emplace(rank, build);
  EnterCatalog(file, (const void*)build);
}

QORISpecObject_var FindStartUp(const char* interfaceName, const QORUnicodeString& name, const QORUnicodeString& type,
                               const QORIContainer_var& container) {
  auto* record = ContainerOf(container);
  QORISpecObject_var found = record ? features::FindStartUp(*record, name, type) : nullptr;
  return found && qor::Take(found->QueryInterface(interfaceName)) ? found : nullptr;
}

QORListValQORISpecObject_var FindMembers(const QORIContainer_var& container, const QORUnicodeString& name) {
  QORListValQORISpecObject_var members;
  if (auto* record = ContainerOf(container))
    for (auto* feature : record->FindNamed(name)) members.Append(feature);
  return members;
}

QORISpecObject_var CreateStartUp(const QORUnicodeString& name, const QORUnicodeString& type, const char*,
                                 const QORIContainer_var& container, const QORUnicodeString& superType,
                                 const QORISpecObject_var& superStartUp) {
  auto* record = ContainerOf(container);
  if (!record) return nullptr;
  auto* above = FeatureOf(superStartUp);
  auto* root = features::Feature::MetaObject();
  auto* base = above ? above->type : superType.IsEmpty() ? root : features::LateType(superType, root);
  auto made =
      features::Own(new features::Feature(*record, features::LateType(type, base), above, features::Feature::StartUp));
  made->SetNames(name, false, {});
  return static_cast<features::Feature*>(made);
}

void QORSpecChangeReference(const QORISpecObject_var& feature, const QORISpecObject_var& reference, int) {
  if (auto* record = FeatureOf(feature)) features::ChangeReference(*record, FeatureOf(reference));
}

void QORSpecAddINExternal(const QORISpecObject_var& feature, const QORBaseUnknown_var& target) {
  auto *record = FeatureOf(feature), *input = FeatureOf(target);
  if (record && input) features::AddInput(*record, features::ExternalInputs, *input);
}

void QORSpecRemoveINExternal(const QORISpecObject_var& feature, const QORBaseUnknown_var& target) {
  auto *record = FeatureOf(feature), *input = FeatureOf(target);
  if (record && input) features::RemoveInput(*record, features::ExternalInputs, *input);
}

// Catalogs for containers of every type.
class QORSpecCatalogManager : public qor::Answers<qor::Object, QORICatalogManager> {
  QOR_CLASS(QORSpecCatalogManager, QORBaseUnknown)

  QORBaseUnknown_var OpenCatalog(const char* file, const char* interfaceName) override {
    auto* catalog = features::OpenCatalog(*ContainerOf(GetImpl()), file);
    return catalog ? qor::Take(catalog->QueryInterface(interfaceName)) : nullptr;
  }
};
QOR_REGISTER(QORSpecCatalogManager, DataExtension, "QORObjectSpecsModeler", "QORContainer")
QOR_ANSWERS(QORSpecCatalogManager, QORICatalogManager)
