// A component was deleted, and another one takes its place: what was drawn on it, or is drawn on others itself, goes on
// with that one. It may lie there already, such as a copy, or come later, also on another day.
#include <algorithm>
#include <iterator>
#include <optional>
#include <utility>

#include "features/documents/QORDocument.h"
#include "features/records/attributes.h"
#include "features/records/copy.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIProduct.h"
#include "products/drawn_on.h"
#include "products/services.h"
#include "products/successors.h"
#include "products/ways.h"

namespace products {
namespace {
// On another day connectors remember what was deleted. Contexts do not: their parts are found by what lies around them.
bool TakesPlace(const Step& gap, Feature& component) {
  Feature &way = *gap.way, *gone = StepsOf(way, gap.path)[gap.number]->target;
  if (!gone && !way.IsAKindOf("CONNECTOR")) return false;
  Feature* shown = gone ? gone : features::Read<Feature*>(way, Attribute().deleted, 0);
  return shown && &ReferenceOf(*shown) == &ReferenceOf(component) &&
         IsSamePlace(OwnPlace(gone ? *gone : way), OwnPlace(component));
}

// The step of the way that is gone, if the component takes its place.
std::optional<Step> FindGap(Feature& way, Feature& component) {
  const features::Links& steps = StepsOf(way, Attribute().path);
  for (std::size_t i = 1; i < steps.size(); ++i) {
    Feature* above = steps[i - 1]->Get();
    if (!above || &ReferenceOf(*above) != component.father) continue;
    const Step step{&way, Attribute().path, i};
    if (!features::ReadExternal(way, Attribute().path, int(i) + 1) && TakesPlace(step, component)) return step;
  }
  return {};
}

void FillGap(const Step& gap, Feature& component) {
  Feature* deleted = StepsOf(*gap.way, gap.path)[gap.number]->target;
  deleted ? LeadAllOver(*deleted, component) : LeadWay(gap, component);
}

// The ways by which parts of the assembly were drawn on others: to themselves, and to these.
std::vector<Feature*> ListWaysIn(Feature& product) {
  std::vector<Feature*> ways;
  for (Feature* reference : ListReferences(product))
    for (Feature* context : ContextsOf(*reference)) {
      ways.push_back(context);
      for (Feature* input : features::Components(*context))
        if (Feature* connector = features::Read<Feature*>(*input, Attribute().connector, 0)) ways.push_back(connector);
    }
  return ways;
}

// From whatever day: those of what showed the same product as the component, in the assemblies around it.
std::vector<Feature*> ListKeptConnectors(Feature& component) {
  std::vector<Feature*> kept;
  for (Feature* above = FatherOf(component); above; above = FatherOf(*above)) {
    Feature& reference = ReferenceOf(*above);
    for (int i = 1, count = features::Size(reference, Attribute().connectors); i <= count; ++i) {
      Feature* connector = features::Read<Feature*>(reference, Attribute().connectors, i);
      Feature* shown = connector ? features::Read<Feature*>(*connector, Attribute().deleted, 0) : nullptr;
      if (shown && &ReferenceOf(*shown) == &ReferenceOf(component)) kept.push_back(connector);
    }
  }
  return kept;
}

// It would go with the component. Nobody is to miss the file of the part that it leads to, which is no longer shown.
void KeepConnector(Feature& connector, Feature& component) {
  if (Feature* root = features::ReadExternal(connector, Attribute().path, 1)) HoldConnector(connector, *root);
  features::WriteLink(connector, Attribute().deleted, &StandIn(ReferenceOf(component), *connector.container), 0);
  SetOwnPlace(connector, OwnPlace(component));
  features::Clear(connector, Attribute().target);
}

// Where the source stood, as seen from the part: when that was drawn, and at last. People may have moved one of them
// since the last update.
std::vector<QORMathTransformation> ListPlacesOf(Feature& input, Feature& connector) {
  std::vector places{OwnPlace(input)};
  const features::Links& steps = StepsOf(connector, Attribute().path);
  const auto isKnown = [](const features::LinkPtr& step) { return step->target != nullptr; };
  const auto part = LastPlaceInContext(*input.father);
  if (part && !steps.empty() && std::ranges::all_of(steps, isKnown))
    places.push_back(part->Inverse() * PlaceOf({&connector, Attribute().path, steps.size() - 1}));
  return places;
}

using Sources = std::vector<std::pair<features::Ref<Feature>, Feature*>>;  // one for each input of a context

// What lies around the part as others did when it was drawn on them.
Sources ListSourcesAround(Feature& part, Feature& context) {
  const bool wasDrawnHere = ReadPath(context) == &part;
  Sources found;
  for (Feature* input : features::Components(context)) {
    Feature* connector = ConnectorOf(*input);
    Feature* source = connector && wasDrawnHere ? ReadPath(*connector) : nullptr;
    if (Feature* reference = connector && !source ? ShownBy(*connector) : nullptr)
      for (const QORMathTransformation& place : ListPlacesOf(*input, *connector))
        if (!source) source = FindAt(WorldPlace(part) * place, *reference, RootOf(part));
    if (source) found.emplace_back(input, source);
  }
  return found;
}

void DrawOn(const Sources& sources) {
  for (const auto& [input, source] : sources) {
    KeepAsSaved(*input->father);
    const features::Ref<Feature> connector(ConnectorOf(*input));
    if (ReadPath(*connector) == source) continue;
    features::Container& home = *RootOf(*source).container;
    if (connector->container == &home) {
      LeadConnector(*connector, *source);
      continue;
    }
    const auto made = features::Instanciate(*connector, "", home);
    features::AdoptReferences(*made);
    features::Clear(*made, Attribute().deleted);
    LeadConnector(*made, *source);
    ReplaceConnector(*input, *made);
    RemoveUnused(*connector);
  }
}

// The part is gone together with some of what it was drawn on, such as those that lay in one group with it. In another
// group it is drawn on these again, while the others stay where they were to the part that is gone.
bool DrawOnLost(Feature& context, Feature& part) {
  Sources sources = ListSourcesAround(part, context);
  std::erase_if(sources, [](const auto& found) { return ReadPath(*ConnectorOf(*found.first)); });
  if (sources.empty()) return false;
  const QORIProduct_var reference = QORBaseUnknown_var(context.father);
  const int own = reference->AddContext(QORBaseUnknown_var(&part));
  for (const auto& [input, source] : sources) reference->AddContextInput(QORBaseUnknown_var(&*input), own);
  DrawOn(sources);
  return true;
}

// When a part or what it was drawn on is gone, it is drawn from then on others that lie around it as those did. When
// the part itself is gone, this may be where it is shown once more: in the assembly where it was drawn, or in the given
// products. Other assemblies that happen to look alike are no concern of it.
void DrawElsewhere(Feature& context, const std::vector<Feature*>& products) {
  std::vector<Feature*> shown;
  if (Feature* part = ReadPath(context)) {
    shown.push_back(part);
  } else {
    if (Feature* assembly = features::ReadExternal(context, Attribute().path, 1))
      AddShown(*assembly, *context.father, shown);
    for (Feature* product : products) AddShown(*product, *context.father, shown);
  }
  for (Feature* part : shown) {
    const Sources sources = ListSourcesAround(*part, context);
    if (sources.empty() || sources.size() < features::Components(context).size()) continue;
    if (part != ReadPath(context)) WritePath(context, *part);
    return DrawOn(sources);
  }
  if (!ReadPath(context)) std::ranges::any_of(shown, [&](Feature* part) { return DrawOnLost(context, *part); });
}

struct Lost {
  features::Ref<Feature> way;
  features::Ref<Feature> assembly;  // where people were when they deleted its end, maybe around the one where it begins
};
}  // namespace

static std::vector<Lost>& WaysToDeleted() {
  static auto* ways = new std::vector<Lost>;
  return *ways;
}

static void Remember(const Lost& lost) {
  auto known = std::ranges::find(WaysToDeleted(), lost.way, &Lost::way);
  if (known == WaysToDeleted().end())
    WaysToDeleted().push_back(lost);
  else if (lost.assembly)
    *known = lost;
}

void NoteDeletion(Feature& component, features::Document* edited) {
  const features::Document* home = component.container->document;
  for (const Step& step : ListStepsAt(component)) {
    if (!Follows(*step.way)) continue;
    Remember({step.way, RecordOf(VMKGiveDocRootProduct(QORBaseUnknown_var(edited)))});
    const features::Document* assembly = step.way->container->document;
    if (step.way->IsAKindOf("CONNECTOR") && (assembly == home || assembly == edited))
      KeepConnector(*step.way, component);
  }
}

void SucceedDeleted(Feature& component) {
  std::vector<Feature*> ways = ListWaysIn(RootOf(component));
  std::ranges::copy(ListKeptConnectors(component), std::back_inserter(ways));
  for (Feature* way : ways)
    if (const std::optional<Step> gap = FindGap(*way, Behind(component))) FillGap(*gap, Behind(component));
  SucceedInTies(Behind(component));
}

static void FillGapIn(Feature& connector) {
  for (int i = 1, count = features::Size(connector, Attribute().path); i < count; ++i) {
    Feature* above = features::ReadExternal(connector, Attribute().path, i);
    for (Feature* component : above ? ComponentsOf(ReferenceOf(*above)) : std::vector<Feature*>())
      if (const std::optional<Step> gap = FindGap(connector, *component)) return FillGap(*gap, *component);
  }
}

// And no other part is in its place.
static bool HasLostPart(Feature& context) { return !ReadPath(context) && features::Size(context, Attribute().place); }

void FindSuccessor(Feature& connector, const std::vector<Feature*>& products) {
  if (!ReadPath(connector)) FillGapIn(connector);
  for (const auto& context : ListContextsOf(connector))
    if (!ReadPath(connector) || HasLostPart(*context)) DrawElsewhere(*context, products);
}

void FindSuccessors(const std::vector<Feature*>& pasted) {
  for (const Lost& lost : std::exchange(WaysToDeleted(), {})) {
    Feature& way = *lost.way;
    if (way.IsNull()) continue;
    std::vector<Feature*> around = pasted;
    if (lost.assembly && !lost.assembly->IsNull()) around.push_back(&*lost.assembly);
    if (way.IsAKindOf("CONNECTOR"))
      FindSuccessor(way, around);
    else if (HasLostPart(way))
      DrawElsewhere(way, around);
    if (ReadPath(way)) Remember(lost);  // for those who undo that
  }
}

void FindSuccessorsFor(Feature& component) {
  std::vector<Feature*> ways = ListWaysIn(component);
  std::ranges::copy(ListKeptConnectors(component), std::back_inserter(ways));
  for (Feature* way : ways)
    if (way->IsAKindOf("CONNECTOR") && !ReadPath(*way)) Remember({way, {}});
  FindSuccessors();
  SucceedInTies(component);
}
}  // namespace products
