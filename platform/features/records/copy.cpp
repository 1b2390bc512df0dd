#include "features/records/copy.h"

#include <algorithm>
#include <unordered_map>

#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "features/records/Document.h"
#include "features/records/catalogs.h"

namespace features {
Feature* ReferenceOf(const Feature& feature) {
  if (auto* slot = feature.Own(Reference); slot && slot->written) return std::get<LinkPtr>(slot->value)->Get();
  return feature.role == Feature::StartUp ? nullptr : static_cast<Feature*>(feature.startUp);
}

void ChangeReference(Feature& feature, Feature* reference) {
  if (reference && reference == feature.startUp)
    feature.Reset(Reference);
  else
    feature.Write(Reference, std::make_unique<Link>(reference));
}

static void AddComponents(const Value& value, std::vector<Feature*>& found) {
  auto add = [&](const LinkPtr& link) {
    if (link->component && link->Get()) found.push_back(link->target);
  };
  if (auto* single = std::get_if<LinkPtr>(&value)) add(*single);
  if (auto* list = std::get_if<Links>(&value)) std::for_each(list->begin(), list->end(), add);
}

std::vector<Feature*> Components(const Feature& feature) {
  std::vector<const Slot*> holding;
  for (const Slot& slot : feature.slots)
    if (slot.value.index() != 0) holding.push_back(&slot);
  std::sort(holding.begin(), holding.end(),
            [&](auto* a, auto* b) { return feature.Rank(a->name) < feature.Rank(b->name); });
  std::vector<Feature*> found;
  for (const Slot* slot : holding) AddComponents(slot->value, found);
  return found;
}

void NameAutomatically(Feature& feature, const Container* other) {
  if (!feature.startUp) return;
  const QORUnicodeString& start = feature.startUp->name;
  int number = std::max(feature.container->NextInNames(start), other ? other->NextInNames(start) : 0);
  feature.SetNames(start + "." + std::to_string(number).c_str(), true, feature.displayName);
}

// --- Copies ---

namespace {
using Copies = std::unordered_map<const Feature*, Feature*>;  // by source

Element CopyElement(const LinkPtr& link, const Copies& copies) {
  auto copy = std::make_unique<Link>(*link);
  if (auto at = copies.find(link->target); at != copies.end()) {
    copy->kept = at->second;
    copy->target = copy->kept;
  }
  return copy;
}

// The value with links that lead to the copies. Components are not copied: a feature has one father.
Value CopyValue(const Value& value, const Copies& copies) {
  return std::visit(
      [&]<class T>(const T& held) -> Value {
        if constexpr (std::is_same_v<T, LinkPtr>) {
          return std::get<LinkPtr>(CopyElement(held, copies));
        } else if constexpr (std::is_same_v<T, Links>) {
          Links list;
          for (const LinkPtr& link : held) list.push_back(std::get<LinkPtr>(CopyElement(link, copies)));
          return list;
        } else {
          return held;
        }
      },
      value);
}

bool HoldsComponents(const Feature& feature, Name name) {
  auto* declared = feature.Declared(name);
  return declared && declared->HoldsComponents();
}

bool IsCopied(const Feature& feature, const Slot& slot) {
  return slot.name >= FirstAttribute && !std::holds_alternative<void*>(slot.value) && feature.Declared(slot.name) &&
         feature.Declared(slot.name)->kind != tk_pointer;
}

// What is being copied from the outermost call on: extensions of components make their copies in calls of their own.
struct Copying {
  Copies copies;
  std::vector<Feature*> made;
};

Copying* running = nullptr;

// Copies one component through its own extension, which may add to it.
Feature* CopyComponent(Feature& component, Container& container) {
  QORISpecObject_var face(&component);
  return FeatureOf(qor::Take(face->Instanciate("", static_cast<Container*>(&container), 0)));
}

void CopyContent(const Feature& source, Feature& copy) {
  for (const Declaration& own : source.declarations)
    if (own.kind != tk_pointer) copy.Declare(own);
  for (auto& [name, value] : source.properties) copy.SetProperty(name, value);
  for (const Slot& slot : source.slots) {
    if (!IsCopied(source, slot)) continue;
    if (slot.quality) copy.SetQuality(slot.name, *slot.quality);
    if (slot.written && !HoldsComponents(source, slot.name)) copy.Write(slot.name, CopyValue(slot.value, {}));
  }
  for (Feature* component : Components(source)) {
    Name slot = Itself;
    for (Link* link : component->pointing)
      if (link->component) slot = link->slot;
    Feature* made = CopyComponent(*component, *copy.container);
    if (!made) continue;
    auto link = std::make_unique<Link>(made);
    if (source.Declared(slot)->kind == tk_list) {
      auto* list = std::get_if<Links>(&copy.Read(slot));
      int size = list ? int(list->size()) : 0;
      for (; source.KeepsPlaces() && size + 1 < source.Place(slot, component); ++size)
        copy.Insert(slot, size + 1, std::make_unique<Link>());
      copy.Insert(slot, size + 1, std::move(link));
    } else {
      copy.Write(slot, std::move(link));
    }
  }
}

void LeadToCopies(Feature& feature, const Copies& copies) {
  std::vector<Name> names;
  for (const Slot& slot : feature.slots)
    if (slot.name >= FirstAttribute && !HoldsComponents(feature, slot.name)) names.push_back(slot.name);
  for (Name name : names)
    if (const Value& value = feature.Read(name);
        std::holds_alternative<LinkPtr>(value) || std::holds_alternative<Links>(value))
      feature.Write(name, CopyValue(value, copies));
}
}  // namespace

static Feature* FindEqual(const Container& container, const Feature& startUp) {
  for (Feature* own : container.startUps)
    if (own->type == startUp.type && own->name == startUp.name) return own;
  for (auto& member : container.containers)
    if (Feature* own = FindEqual(*member, startUp)) return own;
  return nullptr;
}

// Documents do not share the start-ups that they made themselves: a copy in another document brings its own along.
static Feature* StartUpFor(Container& container, Feature* startUp) {
  Document* home = startUp ? startUp->container->document : nullptr;
  if (!home || !container.document || home == container.document) return startUp;
  if (Feature* own = FindEqual(*container.document->compound, *startUp)) return own;
  auto made = Own(new Feature(container, startUp->type, StartUpFor(container, startUp->startUp), Feature::StartUp));
  made->SetNames(startUp->name, false, startUp->displayName);
  CopyContent(*startUp, *made);
  return made;
}

Ref<Feature> Instanciate(Feature& source, const QORUnicodeString& name, Container& container) {
  bool isStartUp = source.role == Feature::StartUp;
  Feature* startUp = StartUpFor(container, isStartUp ? &source : static_cast<Feature*>(source.startUp));
  Ref<Feature> made = Own(source.MakeLike(container, startUp));
  if (startUp && !startUp->container->catalog.IsEmpty()) OpenCatalog(container, startUp->container->catalog);
  if (name.IsEmpty())
    NameAutomatically(*made);
  else
    made->SetNames(name, false, {});
  if (isStartUp) return made;

  Copying own;

  struct Outermost {
    Copying* before = running;

    ~Outermost() { running = before; }
  } outermost;

  if (!running) running = &own;
  size_t first = running->made.size();
  running->copies[&source] = made;
  running->made.push_back(made);
  ChangeReference(*made, &source);
  CopyContent(source, *made);
  for (size_t i = first; i < running->made.size(); ++i) LeadToCopies(*running->made[i], running->copies);
  return made;
}

void AdoptReferences(Feature& copy) {
  if (Feature* source = ReferenceOf(copy)) {
    Feature* above = ReferenceOf(*source);
    ChangeReference(copy, above && above->role == Feature::StartUp ? static_cast<Feature*>(copy.startUp) : above);
  }
  for (Feature* component : Components(copy)) AdoptReferences(*component);
}

void LeadLinks(Feature& feature, const std::function<Feature*(Feature&)>& copyOf) {
  Copies copies;
  auto find = [&](const LinkPtr& link) {
    if (Feature* copy = link->Get() ? copyOf(*link->Get()) : nullptr) copies[link->target] = copy;
  };
  for (const Slot& slot : feature.slots) {
    if (auto* single = std::get_if<LinkPtr>(&slot.value)) find(*single);
    if (auto* list = std::get_if<Links>(&slot.value)) std::for_each(list->begin(), list->end(), find);
  }
  if (!copies.empty()) LeadToCopies(feature, copies);
}

static void MatchCopies(const Feature& copy, Copies& copies) {
  for (Feature* component : Components(copy)) {
    if (Feature* source = ReferenceOf(*component)) copies[source] = component;
    MatchCopies(*component, copies);
  }
}

void Synchronize(Feature& feature, const std::vector<Name>* attributes) {
  Feature* source = ReferenceOf(feature);
  if (!source || source->role == Feature::StartUp) return;
  Copies copies{{source, &feature}};
  MatchCopies(feature, copies);
  std::vector<Name> names;
  for (const Slot& slot : source->slots)
    if (IsCopied(*source, slot) && slot.written && !HoldsComponents(*source, slot.name)) names.push_back(slot.name);
  for (Name name : names)
    if (!attributes || std::find(attributes->begin(), attributes->end(), name) != attributes->end())
      feature.Write(name, CopyValue(source->Read(name), copies));
}
}  // namespace features
