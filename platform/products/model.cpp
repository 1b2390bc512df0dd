#include "products/model.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "features/LifeCycleObject.h"
#include "features/documents/links.h"
#include "features/records/Session.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "features/records/copy.h"
#include "products/QORPrdTree.h"
#include "system/at_load.h"
#include "system/files.h"

namespace products {
using features::Container, features::Read;

const Names& Attribute() {
  static const Names names;
  return names;
}

QOR_AT_LOAD {
  features::AttributesOfFiles().push_back(Attribute().shapePaths);
  features::WaysThroughAssemblies() = {Attribute().path, Attribute().standIn, Attribute().connector};
};

// --- The tree ---

Feature* RecordOf(const QORBaseUnknown_var& product) {
  Feature* record = features::FeatureOf(product);
  return record && record->IsAKindOf("ASMPRODUCT") ? record : nullptr;
}

Feature& Present(QORBaseUnknown* product) {
  auto& record = dynamic_cast<Feature&>(*product);
  features::RefuseIfGone(record);
  return record;
}

static Occurrence* AsOccurrence(Feature& product) { return dynamic_cast<Occurrence*>(&product); }

Feature& Behind(Feature& product) {
  auto* occurrence = AsOccurrence(product);
  return occurrence ? static_cast<Feature&>(*occurrence->component) : product;
}

bool IsReference(const Feature& product) { return product.role == Feature::StartUp; }

Feature& ReferenceOf(Feature& product) {
  Feature* reference = IsReference(product) ? &product : static_cast<Feature*>(product.startUp);
  if (!reference || !reference->container->document) return product;  // made from the catalog itself
  Feature* source = features::ReadExternal(*reference, Attribute().source, 0);
  return source ? *source : *reference;
}

Feature* FatherOf(Feature& product) { return IsReference(product) ? nullptr : product.father; }

Feature& RootOf(Feature& product) {
  Feature* root = &product;
  while (Feature* above = FatherOf(*root)) root = above;
  return *root;
}

// The list of a damaged file may lead to anything.
std::vector<Feature*> ComponentsOf(Feature& reference) {
  std::vector<Feature*> components;
  if (auto* links = std::get_if<features::Links>(&reference.Read(Attribute().components)))
    for (const features::LinkPtr& link : *links)
      if (Feature* component = link->Get(); component && component->IsAKindOf("ASMPRODUCT"))
        components.push_back(component);
  return components;
}

std::vector<Feature*> Below(Feature& product) {
  auto components = ComponentsOf(ReferenceOf(product));
  if (IsReference(product)) return components;
  Occurrences& occurrences = QORPrdTree::Of(product).below;
  for (Feature*& component : components) component = &occurrences.Get(product, *component);
  return components;
}

// Each step of a way through the tree asks this: it does not go through all components.
Feature* FindBelow(Feature& product, Feature& component) {
  if (IsReference(component) || component.father != &ReferenceOf(product)) return nullptr;
  return IsReference(product) ? &component : &QORPrdTree::Of(product).below.Get(product, component);
}

static std::vector<Feature*> WayTo(Feature& product) {
  std::vector<Feature*> way;
  for (Feature* step = &product; step; step = FatherOf(*step)) way.insert(way.begin(), step);
  return way;
}

// Up from the place as far as the two have to go from the neighbour to what holds both, and down from there.
Feature* FindBeside(Feature& place, Feature& product, Feature& neighbour) {
  const std::vector<Feature*> way = WayTo(product), neighbours = WayTo(neighbour);
  auto [down, last] = std::ranges::mismatch(way, neighbours);
  if (down == way.begin()) return nullptr;
  Feature* step = &place;
  for (auto up = neighbours.end(); up != last; step = FatherOf(*step))
    if (&Behind(**--up) != &Behind(*step)) return nullptr;
  for (; step && down != way.end(); ++down) step = FindBelow(*step, Behind(**down));
  return step;
}

static void AddReferences(Feature& reference, std::set<Feature*>& shown) {
  if (!shown.insert(&reference).second) return;
  for (Feature* component : ComponentsOf(reference)) AddReferences(ReferenceOf(*component), shown);
}

std::set<Feature*> ListReferences(Feature& product) {
  std::set<Feature*> shown;
  AddReferences(ReferenceOf(product), shown);
  return shown;
}

bool Holds(Feature& reference, Feature& other) {
  return &reference == &other || std::ranges::any_of(ComponentsOf(reference), [&](Feature* component) {
    return Holds(ReferenceOf(*component), other);
  });
}

std::string MissingFileOf(Feature& product) {
  Feature& reference = ReferenceOf(product);  // what stands for it, when that is in a file that is missing
  auto* source = std::get_if<features::LinkPtr>(&reference.Read(Attribute().source));
  if (source && !(*source)->Get() && !(*source)->name.empty()) return features::DocumentIn((*source)->name).ToUtf8();
  for (int i = 1, count = features::Size(reference, Attribute().shapePaths); i <= count; ++i)
    if (auto file = Read<QORUnicodeString>(reference, Attribute().shapePaths, i); QORFileAccess(file, QORFileExists))
      return file.ToUtf8();
  return {};
}

static bool CanHold(Feature& product, Feature* component) {
  Feature& reference = ReferenceOf(product);
  return !Read<Feature*>(reference, Attribute().content, 0) && !features::Size(reference, Attribute().shapePaths) &&
         MissingFileOf(product).empty() && !(component && Holds(ReferenceOf(*component), reference));
}

Feature* FindAssemblyFor(Feature* component, Feature& place) {
  Feature* product = &place;
  while (product && !CanHold(*product, component)) product = FatherOf(*product);
  return product;
}

static bool IsEndless(Feature& reference, std::map<Feature*, bool>& above) {
  auto [known, isNew] = above.emplace(&reference, true);
  if (!isNew) return known->second;
  std::vector<Feature*> held = ComponentsOf(reference);
  if (Feature* content = RecordOf(Read<Feature*>(reference, Attribute().content, 0))) held.push_back(content);
  auto isBelow = [&](Feature* product) { return IsEndless(ReferenceOf(*product), above); };
  return std::ranges::any_of(held, isBelow) || (above[&reference] = false);
}

bool IsEndless(Feature& reference) {
  std::map<Feature*, bool> above;
  return IsEndless(reference, above);
}

// --- Paths ---

void WritePath(Feature& owner, Feature& product, Name path) {
  KeepAsSaved(owner);
  std::vector<Feature*> way;
  for (Feature* step = &product; step; step = FatherOf(*step)) way.push_back(&Behind(*step));
  features::Clear(owner, path);
  for (; !way.empty(); way.pop_back()) features::WriteLink(owner, path, way.back(), 0);
}

Feature* ReadPath(Feature& owner, Name path) {
  Feature* product = features::ReadExternal(owner, path, 1);
  for (int i = 2, count = features::Size(owner, path); product && i <= count; ++i) {
    Feature* component = features::ReadExternal(owner, path, i);
    product = component ? FindBelow(*product, *component) : nullptr;
  }
  return product;
}

void HoldConnector(Feature& connector, Feature& product) {
  Feature* holder = &product;
  for (Feature* above = FatherOf(*holder); above && FatherOf(*above); above = FatherOf(*above)) holder = above;
  auto list = IsReference(*holder) ? Attribute().connectors : Attribute().ownConnectors;
  if (connector.father != holder) features::WriteLink(*holder, list, &connector, 0);
}

void RemoveUnused(Feature& connector) {
  auto isUnused = [](const features::Link* link) {
    return link->component || link->slot == features::SessionInputs || link->owner->dead;
  };
  if (std::ranges::all_of(connector.pointing, isUnused)) LifeCycleObject_var(QORBaseUnknown_var(&connector))->remove(0);
}

// --- Places ---

bool IsPlace(const QORMathTransformation& place) {
  double numbers[12];
  place.GetCoef(numbers, 12);
  QORMathTransformation back;
  return std::ranges::all_of(numbers, [](double number) { return std::isfinite(number); }) && place.Inverse(back);
}

// A file may hold anything.
QORMathTransformation OwnPlace(Feature& product) {
  if (IsReference(product)) return {};
  auto* numbers = std::get_if<features::Doubles>(&Behind(product).Read(Attribute().place));
  if (!numbers || numbers->size() != 12) return {};
  QORMathTransformation place(numbers->data(), 12);
  return IsPlace(place) ? place : QORMathTransformation();
}

QORMathTransformation WorldPlace(Feature& product) {
  QORMathTransformation place = OwnPlace(product);
  for (Feature* above = FatherOf(product); above; above = FatherOf(*above)) place = OwnPlace(*above) * place;
  return place;
}

void SetOwnPlace(Feature& product, const QORMathTransformation& place) {
  features::Doubles numbers(12);
  place.GetCoef(numbers.data(), 12);
  Behind(product).Write(Attribute().place, std::move(numbers));
}

bool IsSamePlace(const QORMathTransformation& a, const QORMathTransformation& b) {
  constexpr double Tolerance = 1e-9;  // in mm, and of the columns of a rotation
  double first[12], second[12];
  a.GetCoef(first, 12);
  b.GetCoef(second, 12);
  return std::equal(first, first + 12, second, [](double x, double y) { return std::abs(x - y) < Tolerance; });
}

bool IsTurned(const QORMathTransformation& from, const QORMathTransformation& to) {
  return !IsSamePlace({from.GetMatrix(), {}}, {to.GetMatrix(), {}});
}

// What a reference without a document of its own holds is asked by itself.
static std::uint64_t LastChangeIn(Feature& reference, const features::Document* home) {
  const features::Document* document = reference.container->document;
  bool isAlone = !document || (document == home && !reference.Own(Attribute().content));
  return isAlone ? reference.changed : document->changed;
}

std::uint64_t LastChange(Feature& connector) {
  const std::uint64_t now = features::Session::Get().changes + 1;
  auto* way = std::get_if<features::Links>(&connector.Read(Attribute().path));
  if (!way) return now;
  std::uint64_t last = connector.changed;
  auto changeOfPlace = [](const Feature& component) {
    const features::Slot* place = component.Own(Attribute().place);
    return place ? place->changed : component.changed;
  };
  for (const features::LinkPtr& link : *way) {
    Feature* step = link->Get();
    if (!step) return now;
    if (IsReference(*step)) continue;  // the way begins there, whatever else it holds
    last = std::max({last, changeOfPlace(*step), LastChangeIn(ReferenceOf(*step), connector.container->document)});
  }
  return last;
}

// --- References ---

Feature* MakeReference(Container& home, const QORUnicodeString& name) {
  Feature* product = features::FindStartUp(home, "ASMPRODUCT", "ASMPRODUCT");
  if (!product) return nullptr;
  auto made = features::Own(new Feature(home, product->type, product, Feature::StartUp));
  made->SetNames("ASMPRODUCT" + name, false, name);
  made->Write(Attribute().partNumber, name);
  return made;
}

Feature& StandIn(Feature& reference, Container& home) {
  if (reference.container->document == home.document) return reference;
  for (Feature* own : home.startUps)
    if (Read<Feature*>(*own, Attribute().source, 0) == &reference) return *own;
  auto made = features::Own(new Feature(home, reference.type, reference.startUp, Feature::StartUp));
  made->SetNames(reference.name, false, reference.displayName);
  features::WriteLink(*made, Attribute().source, &reference, 0);
  return *made;
}

features::Ref<Feature> CopyComponent(Feature& component, const QORUnicodeString& name, Container& home) {
  auto copy = features::Instanciate(StandIn(ReferenceOf(component), home), name, home);
  SetOwnPlace(*copy, OwnPlace(component));
  for (auto& [property, value] : Behind(component).properties) copy->SetProperty(property, value);
  return copy;
}
}  // namespace products
