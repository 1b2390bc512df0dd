#include "features/records/QORSpecObjectExt.h"

#include <algorithm>

#include "features/QORIBuild.h"
#include "features/QORIContainer.h"
#include "features/QORILinkableObject.h"
#include "features/documents/files.h"
#include "features/journal/Journal.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"
#include "features/update/Spread.h"
#include "features/update/Update.h"
#include "system/traces.h"

QOR_REGISTER(QORSpecObjectExt, DataExtension, "QORObjectSpecsModeler", "QORSpecObject")
QOR_ANSWERS(QORSpecObjectExt, QORISpecObject)
QOR_ANSWERS(QORSpecObjectExt, LifeCycleObject)

using features::Feature, features::FeatureOf, features::Name, features::NameOf;

Feature& QORSpecObjectExt::Record() const { return *static_cast<Feature*>(GetImpl()); }

// --- Names ---

QORUnicodeString QORSpecObjectExt::GetName() const { return Record().name; }

void QORSpecObjectExt::SetName(const QORUnicodeString& name) { Record().SetNames(name, false, Record().displayName); }

QORUnicodeString QORSpecObjectExt::GetDisplayName() const {
  return Record().displayName.IsEmpty() ? Record().name : Record().displayName;
}

void QORSpecObjectExt::SetDisplayName(const QORUnicodeString& name) {
  Record().SetNames(Record().name, Record().automatic, name);
}

QORUnicodeString QORSpecObjectExt::GetAlias() { return QORSpecObjectExt::GetDisplayName(); }

void QORSpecObjectExt::SetAlias(const QORUnicodeString& alias) { QORSpecObjectExt::SetDisplayName(alias); }

// Names are numbered in the container of the feature. A father elsewhere counts the names of its own container as well.
void QORSpecObjectExt::SetAutoNameFather(const QORBaseUnknown_var& father) {
  Feature *above = FeatureOf(father), &feature = Record();
  if (!above || above->container == feature.container || !feature.automatic) return;
  if (above->container->UsesNumberOf(feature)) features::NameAutomatically(feature, above->container);
}

// --- Types ---

QORUnicodeString QORSpecObjectExt::GetType() const { return Record().type->name; }

QORUnicodeString QORSpecObjectExt::GetSuperType() const {
  auto* above = Record().type->base;
  return above && above != Feature::MetaObject() ? above->name : "";
}

int QORSpecObjectExt::IsSubTypeOf(const char* type) const {
  for (auto* t = Record().type; t; t = t->base)
    if (t->name == type) return 1;
  return 0;
}

QORISpecObject_var QORSpecObjectExt::GetStartUp() const {
  Feature& feature = Record();
  return feature.role == Feature::StartUp ? &feature : static_cast<Feature*>(feature.startUp);
}

QORISpecObject_var QORSpecObjectExt::GetReference() const { return features::ReferenceOf(Record()); }

_SEQUENCE_octet QORSpecObjectExt::GetSequenceReference() const {
  Feature& feature = Record();
  Feature* reference = features::ReferenceOf(feature);
  auto* broken = feature.Own(features::Reference);
  if (!reference && broken && broken->written) return std::get<features::LinkPtr>(broken->value)->name;
  if (!reference || reference->role == Feature::StartUp ||
      reference->container->document == feature.container->document)
    return {};
  QORILinkableObject_var linkable = reference;
  return linkable ? linkable->GetName_B(QORILinkableObject::StoredName) : _SEQUENCE_octet();
}

// --- Place ---

QORISpecObject_var QORSpecObjectExt::GetFather() const { return Record().father; }

QORIContainer_var QORSpecObjectExt::GetFeatContainer() const {
  return static_cast<features::Container*>(Record().container);
}

// --- Attributes ---

QORISpecAttribute_var QORSpecObjectExt::GetAttribute(const QORUnicodeString& name) const {
  Name number = NameOf(name);
  return Record().Declared(number) ? features::Handle(Record(), number) : nullptr;
}

static QORISpecAttribute_var Add(Feature& feature, const features::Declaration& declaration) {
  auto* existing = feature.Declared(declaration.name);
  bool own = std::any_of(feature.declarations.begin(), feature.declarations.end(),
                         [&](auto& d) { return d.name == declaration.name; });
  if (!existing || (feature.role == Feature::StartUp && !own)) feature.Declare(declaration);
  return features::Handle(feature, declaration.name);
}

QORISpecAttribute_var QORSpecObjectExt::AddAttribute(const QORUnicodeString& name, TCKind kind, QORAttrInOut quality) {
  return Add(Record(), {NameOf(name), kind, TCKind(0), quality, {}});
}

QORISpecAttribute_var QORSpecObjectExt::AddAttribute(const QORUnicodeString& name, TCKind kind,
                                                     const char* requiredType, QORAttrInOut quality) {
  return Add(Record(), {NameOf(name), kind, TCKind(0), quality, requiredType});
}

QORISpecAttribute_var QORSpecObjectExt::AddAttribute(const QORUnicodeString& name, TCKind list, TCKind elements,
                                                     QORAttrInOut quality) {
  return Add(Record(), {NameOf(name), list, elements, quality, {}});
}

void QORSpecObjectExt::RemoveAttribute(const QORISpecAttribute_var& attribute) {
  if (!attribute || FeatureOf(attribute->GetOwner()) != &Record()) return;
  Name name = NameOf(attribute->GetName());
  features::Clear(Record(), name);
  Record().Undeclare(name);
}

QORListValQORISpecAttribute_var QORSpecObjectExt::ListAttributes() const {
  QORListValQORISpecAttribute_var attributes;
  for (Name name : Record().Attributes()) attributes.Append(features::Handle(Record(), name));
  return attributes;
}

QORListValQORISpecAttribute_var* QORSpecObjectExt::InverseAttrLink(const char* interfaceName,
                                                                   const QORUnicodeString& name) const {
  return features::Pointing(Record(), features::Itself, interfaceName, name);
}

// --- Components ---

QORListValQORISpecObject_var QORSpecObjectExt::ListComponents() const {
  QORListValQORISpecObject_var components;
  for (Feature* component : features::Components(Record())) components.Append(component);
  return components;
}

void QORSpecObjectExt::Remove(const QORISpecObject_var& child) {
  Feature* record = FeatureOf(child);
  if (!record || record->father != &Record())
    features::RefuseFile("NoChild", Record().name.ToUtf8(), record ? record->name : "nothing");
  if (LifeCycleObject_var life = record) life->remove(0);
}

void QORSpecObjectExt::ChangeFather(const QORUnicodeString&, const QORISpecObject_var& newFather,
                                    const QORUnicodeString& newAttribute) {
  if (Feature* father = FeatureOf(newFather)) features::WriteLink(*father, NameOf(newAttribute), &Record(), 0);
}

void features::Remove(Feature& record, bool closing) {
  Ref<Feature> feature(&record);
  if (feature->dead) return;
  Publish(*feature, DestructionEvent());
  if (closing) {
    feature->dead = true;
    return;
  }
  Journal::Get().Tell(*feature, Journal::Removed);
  auto components = Components(*feature);
  std::vector<Ref<Feature>> held(components.begin(), components.end());
  for (; !held.empty(); held.pop_back()) {
    Feature& component = *held.back();
    if (LifeCycleObject_var life = &component) life->remove(0);
    if (component.father == feature) Remove(component, false);  // nobody outlives his father, even if he refuses to go
  }
  feature->LeaveFather();
  feature->Die();
  MakeReadersStale(*feature);
}

void QORSpecObjectExt::remove(int closing) { features::Remove(Record(), closing != 0); }

// --- Update ---

int QORSpecObjectExt::IsUpToDate(QORIDomain_var) { return features::IsUpToDate(Record()); }

int QORSpecObjectExt::Update(QORIDomain_var domain) { return features::Update(*this, Record(), domain); }

int QORSpecObjectExt::Build() {
  QORIBuild_var build = &Record();
  return build ? build->Build() != 0 : 0;
}

void QORSpecObjectExt::SetUpToDate(int upToDate) { features::SetUpToDate(Record(), upToDate != 0); }

void QORSpecObjectExt::MarkForRebuild() { features::MakeStale(Record()); }

int QORSpecObjectExt::IsInactive() const { return 0; }

void QORSpecObjectExt::Activate() { features::MakeStale(Record()); }

int QORSpecObjectExt::ActiveUpdate() const { return Record().updating; }

int QORSpecObjectExt::GetUpdateStamp() const { return Record().stamp; }

int QORSpecObjectExt::IsOlderThan(const QORISpecObject_var& other) const {
  Feature* record = FeatureOf(other);
  return record && Record().stamp < record->stamp;
}

void QORSpecObjectExt::AddINObject(const QORBaseUnknown_var& object) {
  if (Feature* input = FeatureOf(object)) features::AddInput(Record(), features::SessionInputs, *input);
}

void QORSpecObjectExt::RemoveINObject(const QORBaseUnknown_var& object) {
  if (Feature* input = FeatureOf(object)) features::RemoveInput(Record(), features::SessionInputs, *input);
}

QORListValQORBaseUnknown_var* QORSpecObjectExt::GetImplementationValue(const char*) { return nullptr; }

int QORSpecObjectExt::SetImplementationValue(QORListValQORBaseUnknown_var*) { return 0; }

int QORSpecObjectExt::SetImplementationValue(int) { return 0; }

// --- Copies ---

QORISpecObject* QORSpecObjectExt::Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int) {
  auto* destination = features::ContainerOf(container);
  if (!destination) return nullptr;
  auto made = features::Instanciate(Record(), name, *destination);
  void* face = nullptr;
  made->QueryInterface(QORISpecObject::ClassId(), &face);
  return qor::Down<QORISpecObject>(static_cast<QORBaseUnknown*>(face));
}

QORBaseUnknown_var QORSpecObjectExt::InstanciateForCopy(const QORUnicodeString& name,
                                                        const QORIContainer_var& container, const char* interfaceName) {
  auto* destination =
      container ? features::ContainerOf(container) : static_cast<features::Container*>(Record().container);
  QORISpecObject_var copy = qor::Take(Instanciate(name, destination, 0));
  if (!copy) return nullptr;
  features::AdoptReferences(*FeatureOf(copy));
  return qor::Take(copy->QueryInterface(interfaceName));
}

void QORSpecObjectExt::Synchronize(const QORListValQORISpecAttribute_var* attributes) {
  std::vector<Name> names;
  if (attributes)
    for (auto& attribute : *attributes) names.push_back(NameOf(attribute->GetName()));
  features::Synchronize(Record(), attributes ? &names : nullptr);
  features::SetUpToDate(Record(), true);
}

void QORSpecObjectExt::SynchronizeAllInstances() {
  for (features::Link* link : std::vector(Record().pointing))
    if (link->slot == features::Reference && !link->owner->IsNull())
      QORISpecObject_var(link->owner)->Synchronize(nullptr);
}

void QORSpecObjectExt::Dump(int level) {
  static QORTrace trace("QORSpecObject", "Features");
  if (!trace.IsActive()) return;
  Feature& feature = Record();
  QORUnicodeString line = std::string(2 * std::max(level, 0), ' ') + feature.type->name + " " + feature.name.ToUtf8() +
                          (feature.clean ? "" : " (to update)") + "\n";
  trace.Put(line);
}
