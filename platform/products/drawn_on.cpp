#include "products/drawn_on.h"

#include <algorithm>
#include <iterator>
#include <optional>

#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/records/attributes.h"
#include "features/records/copy.h"
#include "products/ways.h"
#include "system/at_load.h"

namespace products {
std::vector<Feature*> ContextsOf(Feature& reference) {
  std::vector<Feature*> contexts;
  for (int i = 1, count = features::Size(reference, Attribute().contexts); i <= count; ++i)
    if (Feature* context = features::Read<Feature*>(reference, Attribute().contexts, i)) contexts.push_back(context);
  return contexts;
}

Feature* ConnectorOf(Feature& input) { return features::ReadExternal(input, Attribute().connector, 0); }

bool IsDrawnOn(const Feature& connector) {
  return std::ranges::any_of(connector.pointing, [](const features::Link* link) {
    return link->owner->IsAKindOf("PRDCONTEXTINPUT") && !link->owner->IsNull();
  });
}

static bool IsFromContext(const features::Link* link) {
  return link->slot == Attribute().path && !link->owner->IsNull() && link->owner->IsAKindOf("PRDCONTEXT");
}

bool IsDrawn(Feature& component) {
  bool isDrawn = false;
  for (Feature* reference : ListReferences(component))
    ForEachSource(*reference, [&](Feature&, Feature&) { isDrawn = true; });
  return isDrawn;
}

bool IsSource(const Feature& component) {
  return std::ranges::any_of(component.pointing, [](const features::Link* link) {
    return link->slot == Attribute().path && IsDrawnOn(*link->owner);
  });
}

bool IsDrawnHere(const Feature& component) { return std::ranges::any_of(component.pointing, IsFromContext); }

bool MayBeDrawn(Feature& component) {
  return IsDrawnHere(component) || features::Size(component, Attribute().copiedSources) ||
         std::ranges::any_of(ListReferences(component), [](Feature* shown) { return !ContextsOf(*shown).empty(); });
}

static bool IsThereSeveralTimes(Feature& component) {
  return std::ranges::count(ComponentsOf(*component.father), &ReferenceOf(component),
                            [](Feature* beside) { return &ReferenceOf(*beside); }) > 1;
}

bool GoesBack(const Parting& parting) {
  const auto& [component, from, to, hasLeft, isHeld] = parting;
  if (isHeld && IsTurned(from, to)) return true;
  return hasLeft && !IsSamePlace(from, to) && IsThereSeveralTimes(component);
}

Feature* StepIn(Feature& reference, Feature& way) {
  for (int i = 1, count = features::Size(way, Attribute().path); i <= count; ++i)
    if (Feature* step = features::ReadExternal(way, Attribute().path, i); step && step->father == &reference)
      return step;
  return nullptr;
}

void ForEachSource(Feature& reference, const std::function<void(Feature& input, Feature& source)>& work) {
  for (Feature* context : ContextsOf(reference))
    for (Feature* input : features::Components(*context)) {
      Feature* connector = ConnectorOf(*input);
      if (Feature* source = connector ? ReadPath(*connector) : nullptr) work(*input, *source);
    }
}

namespace {
struct Standing {
  Feature* reference;
  QORMathTransformation place;   // in the father of the component
  Feature* connector = nullptr;  // of what was taken there
};

void AddStanding(Feature& component, const QORMathTransformation& father, std::vector<Standing>& shown) {
  Feature& reference = ReferenceOf(component);
  const QORMathTransformation place = father * OwnPlace(component);
  shown.push_back({&reference, place});
  for (Feature* below : ComponentsOf(reference)) AddStanding(*below, place, shown);
}

std::vector<Standing> ListStanding(Feature& component) {
  std::vector<Standing> shown;
  AddStanding(component, {}, shown);
  return shown;
}

// What a part takes from others, as it was drawn.
std::vector<Standing> ListSourcesOf(const Standing& part) {
  std::vector<Standing> sources;
  ForEachSource(*part.reference, [&](Feature& input, Feature& source) {
    sources.push_back({&ReferenceOf(source), part.place * OwnPlace(input), ConnectorOf(input)});
  });
  return sources;
}

bool IsAmong(const std::vector<Standing>& shown, const Standing& wanted) {
  return std::ranges::any_of(shown, [&](const Standing& one) {
    return one.reference == wanted.reference && IsSamePlace(one.place, wanted.place);
  });
}

// Elsewhere than where it was drawn, a part stands on what lies there as it did. Where it lies in one place several
// times, the first does. The rest can be put anywhere, and so can those beside the one that was drawn.
std::vector<DrawnOn> ListLyingAsDrawn(Feature& component) {
  if (!IsDrawn(component)) return {};
  const std::vector<Standing> own = ListStanding(component);
  std::vector<Standing> parts = own;
  std::erase_if(parts, [](const Standing& part) { return ListSourcesOf(part).empty(); });
  std::vector<DrawnOn> found;
  if (parts.empty()) return found;
  std::vector<std::pair<Feature*, std::vector<Standing>>> others;
  bool isBefore = true;
  for (Feature* beside : ComponentsOf(*component.father)) {
    isBefore &= beside != &component;
    if (beside == &component) continue;
    const auto& shown = others.emplace_back(beside, ListStanding(*beside)).second;
    if (isBefore) std::erase_if(parts, [&](const Standing& part) { return IsAmong(shown, part); });
  }
  for (const Standing& part : parts)
    for (const Standing& source : ListSourcesOf(part)) {
      if (IsAmong(own, source)) continue;
      const Feature* drawnOn = StepIn(*component.father, *source.connector);
      for (const auto& [beside, shown] : others)
        if (beside != drawnOn && IsAmong(shown, source))
          found.push_back(
              {DrawnOn::Alike, &component, beside, source.connector, nullptr, OwnPlace(component), drawnOn != nullptr});
    }
  return found;
}
}  // namespace

// --- Where the part was drawn ---

// The shape of the part is as it was when its input was built.
static QORMathTransformation PlaceAsDrawn(Feature& component, Feature& input, Feature& source) {
  Feature* part = ReadPath(*input.father);
  if (!part || !features::Size(input, Attribute().place)) return OwnPlace(component);
  Feature* shown = part;
  while (&Behind(*shown) != &component) shown = FatherOf(*shown);
  const QORMathTransformation place = WorldPlace(*shown), back = WorldPlace(*part).Inverse();
  return OwnPlace(component) * place.Inverse() * WorldPlace(source) * OwnPlace(input).Inverse() * back * place;
}

static std::vector<DrawnOn> ListTiesOf(Feature& component) {
  if (!IsDrawnHere(component)) return ListCopiedOn(component);
  std::vector<DrawnOn> ties;
  for (features::Link* link : std::vector(component.pointing)) {
    if (!IsFromContext(link)) continue;
    for (Feature* input : features::Components(*link->owner))
      if (Feature* connector = ConnectorOf(*input))
        if (Feature* taken = ReadPath(*connector))
          if (Feature* source = StepIn(*component.father, *connector); source != &component)
            ties.push_back(
                {DrawnOn::Here, &component, source, connector, input, PlaceAsDrawn(component, *input, *taken)});
  }
  return ties.empty() ? ListCopiedOn(component) : ties;
}

std::vector<DrawnOn> ListDrawnOn(Feature& component) {
  const std::vector<DrawnOn> ties = ListTiesOf(component);
  return ties.empty() ? ListLyingAsDrawn(component) : ties;
}

// --- In copies of that assembly ---

namespace {
using Way = std::vector<Feature*>;  // from a root down; steps that are gone are null

Way ReadWay(Feature& owner) {
  Way way;
  for (int i = 1, count = features::Size(owner, Attribute().path); i <= count; ++i)
    way.push_back(features::ReadExternal(owner, Attribute().path, i));
  return way;
}

Feature* FindStep(Feature& product, Feature& step) {
  Feature& reference = ReferenceOf(product);
  if (step.father == &reference) return FindBelow(product, step);
  auto* home = static_cast<QORDocument*>(reference.container->document);
  Feature* twin = home ? features::FindTwin(step, *home) : nullptr;
  return twin && !twin->IsNull() ? FindBelow(product, *twin) : nullptr;
}

Feature* Follow(Feature& reference, Way::const_iterator step, Way::const_iterator end) {
  Feature* product = &reference;
  for (; product && step != end; ++step) product = *step ? FindStep(*product, **step) : nullptr;
  return product;
}

// Ways begin to differ in the product that holds both ends.
std::optional<DrawnOn> FindIn(Feature& reference, const Way& toPart, Feature& input) {
  Feature* connector = ConnectorOf(input);
  if (!connector || !features::Size(input, Attribute().place)) return {};
  const Way toSource = ReadWay(*connector);
  auto [part, source] = std::ranges::mismatch(toPart, toSource);
  if (part == toPart.end() || source == toSource.end() || !*part || (*part)->father == &reference) return {};
  Feature *partHere = Follow(reference, part, toPart.end()), *sourceHere = Follow(reference, source, toSource.end());
  if (!partHere || !sourceHere) return {};
  const QORMathTransformation place = WorldPlace(*sourceHere) * OwnPlace(input).Inverse();
  while (sourceHere->father != &reference) sourceHere = FatherOf(*sourceHere);
  return DrawnOn{DrawnOn::Elsewhere, partHere, sourceHere, connector, &input, place};
}

// What a part takes from others stands to it in both files of the assembly in the same way. When it is no longer shown
// here, only the other file matters.
bool FollowsAlike(const features::Link& link, Feature& connector) {
  if (link.slot != Attribute().connector || !link.owner->IsAKindOf("PRDCONTEXTINPUT")) return true;
  const Way way = ReadWay(*link.owner->father);
  Feature *part = ReadPath(*link.owner->father), *source = ReadPath(*link.target);
  if (!part) return true;
  Feature* root = features::FindTwin(*way.front(), *QORDocument::Of(&connector));
  Feature *partThere = root ? Follow(*root, way.begin() + 1, way.end()) : nullptr, *sourceThere = ReadPath(connector);
  if (!source || !partThere || !sourceThere) return false;
  return &ReferenceOf(*source) == &ReferenceOf(*sourceThere) &&
         IsSamePlace(WorldPlace(*part).Inverse() * WorldPlace(*source),
                     WorldPlace(*partThere).Inverse() * WorldPlace(*sourceThere));
}

QOR_AT_LOAD { features::followsAlike = FollowsAlike; };
}  // namespace

std::vector<DrawnOn> ListDrawnElsewhere(Feature& reference) {
  std::vector<DrawnOn> ties;
  for (Feature* shown : ListReferences(reference))
    for (Feature* context : ContextsOf(*shown)) {
      const Way toPart = ReadWay(*context);
      for (Feature* input : toPart.empty() ? std::vector<Feature*>() : features::Components(*context))
        if (auto tie = FindIn(reference, toPart, *input); tie && &ReferenceOf(*tie->part) == shown)
          ties.push_back(*tie);
    }
  return ties;
}

std::vector<DrawnOn> ListTies(Feature& reference) {
  std::vector<DrawnOn> ties;
  for (Feature* component : ComponentsOf(reference))
    std::ranges::copy(ListTiesOf(*component), std::back_inserter(ties));
  std::ranges::copy(ListDrawnElsewhere(reference), std::back_inserter(ties));
  return ties;
}
}  // namespace products
