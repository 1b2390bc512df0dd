#include "features/clipboard/cut_and_paste.h"

#include <unordered_set>

#include "features/LifeCycleObject.h"
#include "features/QORIContainer.h"
#include "features/QORIDocRoots.h"
#include "features/QORIFollower.h"
#include "features/QORISpecObject.h"
#include "features/clipboard/leaving.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "features/records/Document.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"

QOR_REGISTER(ObjectCCP_SPEC, DataExtension, "QORObjectSpecsModeler")
QOR_REGISTER(ImplementationCCP_SPEC, DataExtension, "QORObjectSpecsModeler")

using features::Container, features::ContainerOf, features::Feature, features::FeatureOf;

int QORSpecIsClipSource(const QORBaseUnknown_var& container) {
  auto* record = ContainerOf(container);
  return record && record->document && !record->document->undoable;
}

bool qor::IsInClipboard(const QORISpecObject_var& feature) {
  return feature && QORSpecIsClipSource(feature->GetFeatContainer());
}

static ObjectCCP_SPEC* RulesOf(const QORBaseUnknown_var& feature) {
  QORICutAndPastable_var rules = feature;
  return rules ? dynamic_cast<ObjectCCP_SPEC*>(rules.Get()) : nullptr;
}

QORBaseUnknown_var qor::OriginalOf(const QORBaseUnknown_var& copied) {
  ObjectCCP_SPEC* rules = RulesOf(copied);
  return rules ? rules->original : QORBaseUnknown_var();
}

void qor::TakePlace(const QORBaseUnknown_var& copy, const QORBaseUnknown_var& original) {
  auto* gone = original.Get() ? dynamic_cast<Feature*>(original.Get()->GetImpl()) : nullptr;
  Feature* successor = FeatureOf(copy);
  if (gone && successor && gone->dead && gone->container == successor->container) successor->TakePlaceOf(*gone);
}

std::vector<QORIFollower_var> qor::FollowersOf(const QORBaseUnknown_var& object) {
  std::vector<QORIFollower_var> followers;
  if (auto* feature = object.Get() ? dynamic_cast<Feature*>(object.Get()->GetImpl()) : nullptr)
    for (const features::Link* link : feature->pointing)
      if (QORIFollower_var follower = link->owner->IsNull() ? QORBaseUnknown_var() : QORBaseUnknown_var(&*link->owner))
        followers.push_back(follower);
  return followers;
}

void qor::DeleteFeature(const QORISpecObject_var& feature) {
  QORICutAndPastable_var container = feature ? QORBaseUnknown_var(feature->GetFeatContainer()) : nullptr;
  QORListValQORBaseUnknown_var objects{feature}, boundary;
  if (container && container->BoundaryRemove(boundary, &objects, nullptr)) container->Remove(boundary, nullptr);
}

static qor::CopyTrail* trail = nullptr;

qor::CopyTrail::CopyTrail() { trail = this; }

qor::CopyTrail::~CopyTrail() {
  if (trail == this) trail = nullptr;
}

bool qor::MayLeave() { return trail; }

void qor::CopyTrail::ExpectMove(bool isMove) {
  if (trail) trail->moves = isMove;
}

bool qor::CopyTrail::IsLeaving(const QORISpecObject_var& feature) {
  return trail && trail->moves &&
         std::ranges::any_of(trail->originals, [&](auto& copied) { return copied.second == feature; });
}

bool qor::CopyTrail::IsArriving(const QORISpecObject_var& copy) {
  return trail && trail->moves && std::ranges::any_of(trail->pasted, [&](auto& pair) { return pair.copy == copy; });
}

void qor::CopyTrail::Note(const QORBaseUnknown_Associations& made) {
  for (int i = 1; trail && i <= made.Size(); ++i) {
    QORBaseUnknown_var source = made.WasAssociatedTo(i), copy = made.IsAssociatedTo(i);
    if (!FeatureOf(source) || !FeatureOf(copy)) continue;
    auto known = trail->originals.find(source->GetImpl());
    QORBaseUnknown_var original = known == trail->originals.end() ? source : known->second;
    if (IsInClipboard(copy))
      trail->originals.emplace(copy->GetImpl(), original);
    else
      trail->pasted.push_back({original, copy});
  }
}

static Container& Home(QORBaseUnknown* object) {
  auto* feature = FeatureOf(object);
  return feature ? *feature->container : *ContainerOf(object);
}

// The format of features as they are: it bears the name of the container's type.
static QORFormat* OwnFormat(QORBaseUnknown* object) { return SpecBindNativeFormat(Home(object).IsA(), nullptr); }

static void AddOnce(QORListValQORBaseUnknown_var& list, const QORBaseUnknown_var& object) { list.AppendOnce(object); }

// --- Features ---

QORListPtrQORFormat ObjectCCP_SPEC::ListExtractFormats() { return {OwnFormat(GetImpl())}; }

QORListPtrQORFormat ObjectCCP_SPEC::ListPasteFormats() { return {OwnFormat(GetImpl())}; }

QORListPtrQORFormat ObjectCCP_SPEC::ListRemoveFormats() { return {OwnFormat(GetImpl())}; }

int ObjectCCP_SPEC::BoundaryExtract(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var*,
                                    QORFormat*) {
  AddOnce(boundary, GetImpl());
  return 1;
}

// A document is nothing without its roots.
bool ObjectCCP_SPEC::MustStay() const {
  QORIDocRoots_var document = Home(GetImpl()).document;
  QORListValQORBaseUnknown_var roots = qor::RootsOf(document);
  return roots.Locate(GetImpl());
}

int ObjectCCP_SPEC::BoundaryRemove(QORListValQORBaseUnknown_var& boundary, const QORListValQORBaseUnknown_var*,
                                   QORFormat*) {
  if (!MustStay()) {
    AddOnce(boundary, GetImpl());
    return 1;
  }
  boundary.RemoveValue(GetImpl());
  return 0;
}

QORBaseUnknown_var ObjectCCP_SPEC::Extract(QORListValQORBaseUnknown_var& boundary, QORFormat* format) {
  return QORICutAndPastable_var(&Home(GetImpl()))->Extract(boundary, format);
}

QORListValQORBaseUnknown_var ObjectCCP_SPEC::Paste(const QORListValQORBaseUnknown_var& objects,
                                                   QORListValQORBaseUnknown_var* targets, QORFormat* format) {
  return QORICutAndPastable_var(&Home(GetImpl()))->Paste(objects, targets, format);
}

int ObjectCCP_SPEC::Remove(QORListValQORBaseUnknown_var& boundary, QORFormat* format) {
  return QORICutAndPastable_var(&Home(GetImpl()))->Remove(boundary, format);
}

// Names that somebody gave are kept, those of the modeler are numbered anew.
static void KeepName(const Feature& source, Feature& copy) {
  if (!source.automatic) QORISpecObject_var(&copy)->SetName(source.name);
}

// Components were copied along; each refers to its source until the references are adopted.
static void AssociateComponents(const Feature& copy, QORBaseUnknown_Associations& associations) {
  for (Feature* component : features::Components(copy)) {
    if (Feature* source = features::ReferenceOf(*component); source && source->role == Feature::Instance) {
      associations.AddAssociation(source, component);
      KeepName(*source, *component);
    }
    AssociateComponents(*component, associations);
  }
}

int ObjectCCP_SPEC::Create(QORBaseUnknown_Associations& associations, QORFormat*) {
  Feature* source = FeatureOf(GetImpl());
  QORIContainer_var destination = associations.IsAssociatedTo(&*source->container);
  QORISpecObject_var face(source);
  QORISpecObject_var made = destination ? qor::Take(face->Instanciate("", destination, 0)) : nullptr;
  associations.AddAssociation(source, made);
  Feature* copy = FeatureOf(made);
  if (!copy) return 0;
  KeepName(*source, *copy);
  AssociateComponents(*copy, associations);
  features::AdoptReferences(*copy);
  return 1;
}

int ObjectCCP_SPEC::Update(QORBaseUnknown_Associations& associations, QORFormat*, QORListValQORBaseUnknown_var*) {
  features::LeadLinks(*FeatureOf(GetImpl()),
                      [&](Feature& target) { return FeatureOf(associations.IsAssociatedTo(&target)); });
  return 1;
}

// --- Containers ---

QORListPtrQORFormat ImplementationCCP_SPEC::ListExtractFormats() { return {OwnFormat(GetImpl())}; }

QORListPtrQORFormat ImplementationCCP_SPEC::ListPasteFormats() { return {OwnFormat(GetImpl())}; }

QORListPtrQORFormat ImplementationCCP_SPEC::ListRemoveFormats() { return {OwnFormat(GetImpl())}; }

QORListValQORBaseUnknown_var ImplementationCCP_SPEC::SpecBoundaryConvert(const QORListValQORBaseUnknown_var& objects,
                                                                         const QORIContainer_var& container,
                                                                         const char*) {
  Container* home = ContainerOf(container);
  QORListValQORBaseUnknown_var found;
  auto isHere = [home](QORBaseUnknown* object) {
    Feature* feature = FeatureOf(object);
    return feature && feature->container == home ? feature : nullptr;
  };
  for (auto& object : objects) {
    Feature* feature = isHere(object);
    if (QORPathElement_var path = object)
      for (path->InitToLeafElement(); !feature && path->NextFatherElement();)
        feature = isHere(path->GetCurrentElement());
    if (feature) AddOnce(found, feature);
  }
  return found;
}

// Starts with the objects themselves and asks each what it adds or takes out.
using Ask = int (QORICutAndPastable::*)(QORListValQORBaseUnknown_var&, const QORListValQORBaseUnknown_var*, QORFormat*);

static int FindBoundary(QORBaseUnknown* container, Ask ask, QORListValQORBaseUnknown_var& boundary,
                        const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  if (!format) format = OwnFormat(container);
  auto features =
      ImplementationCCP_SPEC::SpecBoundaryConvert(objects ? *objects : boundary, container, format->GetName());
  for (auto& feature : features) AddOnce(boundary, feature);
  for (auto& feature : features)
    if (QORICutAndPastable_var own = feature) {
      (own->*ask)(boundary, &features, format);
      if (!boundary.Size()) return 0;  // one object refuses for all
    }
  return boundary.Size();
}

int ImplementationCCP_SPEC::BoundaryExtract(QORListValQORBaseUnknown_var& boundary,
                                            const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  return FindBoundary(GetImpl(), &QORICutAndPastable::BoundaryExtract, boundary, objects, format);
}

int ImplementationCCP_SPEC::BoundaryRemove(QORListValQORBaseUnknown_var& boundary,
                                           const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  return FindBoundary(GetImpl(), &QORICutAndPastable::BoundaryRemove, boundary, objects, format);
}

int ImplementationCCP_SPEC::Remove(QORListValQORBaseUnknown_var& boundary, QORFormat*) {
  for (auto& object : QORListValQORBaseUnknown_var(boundary))
    if (LifeCycleObject_var life = object) life->remove(0);  // what went with its father is null by now
  return 1;
}

// Thousands may be selected: each is looked for by the feature that it leads to.
static std::unordered_map<QORBaseUnknown*, QORPathElement_var> ByFeature(const QORListValQORBaseUnknown_var* targets) {
  std::unordered_map<QORBaseUnknown*, QORPathElement_var> paths;
  for (const QORPathElement_var path : targets ? *targets : QORListValQORBaseUnknown_var())
    if (QORISpecObject_var feature = path ? qor::Take(path->Search(QORISpecObject::ClassId())) : nullptr)
      paths.emplace(feature->GetImpl(), path);
  return paths;
}

// As when it is dragged there. Later copies of the same find nothing left.
static void LeadFromCut(const QORBaseUnknown_Associations& associations) {
  for (int i = 1; i <= associations.Size(); ++i) {
    const QORBaseUnknown_var original = qor::OriginalOf(associations.WasAssociatedTo(i));
    if (!original.Get() || !original.Get()->IsNull()) continue;
    for (const auto& follower : qor::FollowersOf(original)) follower->Follow(associations.IsAssociatedTo(i));
  }
}

// First all copies are made, then each new object puts itself in order. Answers the copies of the objects. Start-ups in
// the clipboard only serve their instances; whoever copies one from a document means it. What was copied is often still
// selected: then each copy goes where its own original is, not where the first one is.
static QORListValQORBaseUnknown_var Copy(const QORListValQORBaseUnknown_var& selected, Container& destination,
                                         QORListValQORBaseUnknown_var* targets, QORFormat* format) {
  QORListValQORBaseUnknown_var objects;
  std::unordered_set<const Feature*> features;
  for (auto& object : selected) features.insert(FeatureOf(object));
  auto comesAlong = [&](const Feature& feature) {  // with its start-up's instances, or with a feature that it lies in
    auto* document = feature.container->document;
    if (feature.role != Feature::Instance) return !document || !document->undoable;
    for (const Feature* above = feature.father; above; above = above->father)
      if (features.count(above)) return true;
    return false;
  };
  for (auto& object : selected)
    if (Feature* feature = FeatureOf(object); !feature || !comesAlong(*feature)) objects.Append(object);
  QORBaseUnknown_Associations associations;
  std::unordered_set<Container*> sources;
  for (auto& object : objects)
    if (Feature* feature = FeatureOf(object); feature && sources.insert(feature->container).second)
      associations.AddAssociation(&*feature->container, &destination);
  for (auto& object : objects)
    if (QORICutAndPastable_var source = object) source->Create(associations, format);
  const auto selectedPaths = ByFeature(targets);
  for (auto& made : QORListValQORBaseUnknown_var(associations.GetIsAssociatedTo()))
    if (QORICutAndPastable_var copy = made; copy && FeatureOf(made)) {
      const QORBaseUnknown_var source = associations.WasAssociatedTo(made), original = qor::OriginalOf(source);
      auto beside = original ? selectedPaths.find(original->GetImpl()) : selectedPaths.end();
      QORListValQORBaseUnknown_var own;
      if (beside != selectedPaths.end()) own.Append(beside->second);
      copy->Update(associations, format, own.Size() ? &own : targets);
      ObjectCCP_SPEC* rules = QORSpecIsClipSource(&destination) ? RulesOf(made) : nullptr;
      if (rules && !rules->original) rules->original = source;
    }

  qor::CopyTrail::Note(associations);
  if (!QORSpecIsClipSource(&destination)) LeadFromCut(associations);
  QORListValQORBaseUnknown_var copies;
  for (auto& object : objects)
    if (auto copy = associations.IsAssociatedTo(object)) copies.Append(copy);
  return copies;
}

QORListValQORBaseUnknown_var ImplementationCCP_SPEC::Paste(const QORListValQORBaseUnknown_var& objects,
                                                           QORListValQORBaseUnknown_var* targets, QORFormat* format) {
  return Copy(objects, *ContainerOf(GetImpl()), targets, format ? format : OwnFormat(GetImpl()));
}

// The document of all clipboards: nobody sees it, nothing in it is undone.
static QORDocument& ClipboardDocument() {
  static QORDocument* document = [] {
    auto* made = QORDocument::Create("", "QORClipboard");
    made->undoable = false;
    return made;
  }();
  return *document;
}

// Removes the clipboards that nobody holds any more, except their own features, their document and this list.
static void DropForgottenClipboards(QORDocument& document) {
  for (auto& clipboard : std::vector(document.compound->containers)) {
    clipboard->AddRef();
    if (clipboard->Release() == clipboard->features.size() + 2) LifeCycleObject_var(&*clipboard)->remove(1);
  }
}

bool qor::IsNeededInClipboard(const QORISpecObject_var& feature) {
  DropForgottenClipboards(ClipboardDocument());
  return std::ranges::any_of(LinksTo(feature, QORISpecObject::ClassName()),
                             [](const auto& link) { return IsInClipboard(link->GetOwner()); });
}

QORBaseUnknown_var ImplementationCCP_SPEC::Extract(QORListValQORBaseUnknown_var& boundary, QORFormat* format) {
  Container& source = *ContainerOf(GetImpl());
  auto& document = ClipboardDocument();
  DropForgottenClipboards(document);
  auto* supertype = source.type->base == Container::MetaObject() ? nullptr : source.type->base;
  Container& clipboard =
      document.AddContainer(*document.compound, source.type->name, supertype ? supertype->name : QORUnicodeString());
  clipboard.catalogs = source.catalogs;
  Copy(boundary, clipboard, nullptr, format ? format : OwnFormat(GetImpl()));
  return &clipboard;
}

// What features and containers answer whose own types say nothing else.
class QORDefaultObjectCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORDefaultObjectCCP, ObjectCCP_SPEC)
};
QOR_REGISTER(QORDefaultObjectCCP, CodeExtension, "QORObjectSpecsModeler", "QORSpecObject")
QOR_ANSWERS(QORDefaultObjectCCP, QORICutAndPastable)

class QORDefaultContainerCCP : public ImplementationCCP_SPEC {
  QOR_CLASS(QORDefaultContainerCCP, ImplementationCCP_SPEC)
};
QOR_REGISTER(QORDefaultContainerCCP, CodeExtension, "QORObjectSpecsModeler", "QORContainer")
QOR_ANSWERS(QORDefaultContainerCCP, QORICutAndPastable)
