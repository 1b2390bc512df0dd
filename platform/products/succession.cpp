// A component that is moved to another product of its assembly is a copy there. Whatever led to it in that assembly
// leads to the copy from then on: so parts that are drawn on others follow these, whichever of them moved. The ways
// between them begin in the smallest assembly that holds both, so in another one when one of them leaves that, and
// again when it comes back.
#include <algorithm>
#include <iterator>
#include <optional>
#include <utility>

#include "features/QORIFollower.h"
#include "features/QORISuccession.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/records/attributes.h"
#include "features/records/copy.h"
#include "features/update/Basis.h"
#include "features/update/Spread.h"
#include "features/update/Update.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIProduct.h"
#include "products/belongings.h"
#include "products/drawn_on.h"
#include "products/services.h"

namespace products {
namespace {
// The product as the root shows it at the same place.
Feature* FindFrom(Feature& root, Feature& product) {
  if (&ReferenceOf(product) == &root) return &root;
  Feature *father = FatherOf(product), *above = father ? FindFrom(root, *father) : nullptr;
  return above ? FindBelow(*above, Behind(product)) : nullptr;
}

struct Step {
  features::Ref<Feature> way;
  Name path;           // under which the way is kept
  std::size_t number;  // 0 is the root
};

const features::Links& StepsOf(Feature& way, Name path) {
  static const features::Links none;
  auto* steps = std::get_if<features::Links>(&way.Read(path));
  return steps ? *steps : none;
}

std::vector<Step> ListStepsAt(const Feature& component) {
  std::vector<Step> found;
  for (const features::Link* link : component.pointing) {
    if (link->slot != Attribute().path && link->slot != Attribute().standIn) continue;
    const features::Links& steps = StepsOf(*link->owner, link->slot);
    auto at = std::ranges::find(steps, link, [](const features::LinkPtr& step) { return step.get(); });
    found.push_back({link->owner, link->slot, std::size_t(at - steps.begin())});
  }
  return found;
}

// Where the component of that step stands, or stood when it was cut, as seen from the root of the way.
QORMathTransformation PlaceOf(const Step& step) {
  const features::Links& steps = StepsOf(*step.way, step.path);
  QORMathTransformation place;
  for (std::size_t i = 1; i <= step.number; ++i)
    if (steps[i]->target) place = place * OwnPlace(*steps[i]->target);
  return place;
}

void AddShown(Feature& product, Feature& reference, std::vector<Feature*>& shown) {
  if (&ReferenceOf(product) == &reference) return shown.push_back(&product);
  for (Feature* below : Below(product)) AddShown(*below, reference, shown);
}

std::vector<Feature*> ListShown(Feature& product, Feature& reference) {
  std::vector<Feature*> shown;
  AddShown(product, reference, shown);
  return shown;
}

// The product above the component of that step; null when it is gone.
Feature* FindAbove(const Step& step) {
  const features::Links& steps = StepsOf(*step.way, step.path);
  Feature* above = steps.front()->Get();
  for (std::size_t i = 1; above && i < step.number; ++i)
    above = steps[i]->Get() ? FindBelow(*above, *steps[i]->Get()) : nullptr;
  return above;
}

// For a component that comes into the holder, at that place there: the holder as the way leads through it from then on,
// null when it cannot. Where an assembly is used several times, its component leaves all of these, but only the way
// through one of them led to where the component lies now.
Feature* FindHolder(const Step& step, Feature& holder, const QORMathTransformation& place) {
  Feature *root = StepsOf(*step.way, step.path).front()->Get(), *above = FindAbove(step);
  if (!root) return nullptr;
  if (above && &ReferenceOf(*above) == &ReferenceOf(holder)) return above;
  const std::vector<Feature*> shown = ListShown(*root, ReferenceOf(holder));
  const QORMathTransformation before = PlaceOf(step);
  for (Feature* one : shown)
    if (IsSamePlace(WorldPlace(*one) * place, before)) return one;
  if (shown.empty() || (above && ListShown(*root, ReferenceOf(*above)).size() > 1)) return nullptr;
  Feature* same = FindFrom(*root, holder);
  return same ? same : shown.front();
}

// Where the way would lead with the component at that step; null when it cannot.
Feature* FindEnd(const Step& step, Feature& component) {
  const features::Links& steps = StepsOf(*step.way, step.path);
  Feature* holder = FindHolder(step, *FatherOf(component), OwnPlace(component));
  Feature* end = holder ? FindBelow(*holder, Behind(component)) : nullptr;
  for (std::size_t i = step.number + 1; end && i < steps.size(); ++i)
    end = steps[i]->Get() ? FindBelow(*end, *steps[i]->Get()) : nullptr;
  return end;
}

// Constraints are not moved, nor are their connectors.
bool Follows(const Feature& way) {
  return !way.IsNull() && (way.IsAKindOf("CONNECTOR") ? IsDrawnOn(way) : way.IsAKindOf("PRDCONTEXT"));
}

void LeadConnector(Feature& connector, Feature& end) {
  WritePath(connector, end);
  HoldConnector(connector, end);
  const auto identifier = features::Read<_SEQUENCE_octet>(connector, Attribute().shapeConnector, 0);
  if (Feature* target = features::FindNamesake(identifier, *QORDocument::Of(&ReferenceOf(end))))
    features::WriteLink(connector, Attribute().target, target, 0);
}

void LeadWay(const Step& step, Feature& copy) {
  Feature* end = FindEnd(step, copy);
  if (!end) return;
  step.way->IsAKindOf("CONNECTOR") ? LeadConnector(*step.way, *end) : WritePath(*step.way, *end, step.path);
}

Feature* FindAt(const QORMathTransformation& place, Feature& reference, Feature& product) {
  if (&ReferenceOf(product) == &reference) return IsSamePlace(WorldPlace(product), place) ? &product : nullptr;
  for (Feature* below : Below(product))
    if (Feature* found = FindAt(place, reference, *below)) return found;
  return nullptr;
}

// For a component that comes into the holder, at that place, out of the assembly where the way begins: this assembly,
// as the smallest one that holds both shows it. Null when it does not lie around the component as it did.
Feature* FindLeft(const Step& step, Feature& holder, const QORMathTransformation& place) {
  Feature* root = StepsOf(*step.way, step.path).front()->Get();
  const QORMathTransformation rootPlace = place * PlaceOf(step).Inverse();
  for (Feature* above = root ? &holder : nullptr; above; above = FatherOf(*above))
    if (Feature* found = FindAt(rootPlace, *root, *above)) return FindFrom(ReferenceOf(*above), *found);
  return nullptr;
}

// The input is as it was built, since that was from the same.
void ReplaceConnector(Feature& input, Feature& connector) {
  const bool isBuilt = input.clean;
  features::WriteLink(input, Attribute().connector, &connector, 0);
  if (!isBuilt) return;
  features::SetUpToDate(connector, true);
  input.SetBuilt(input.stamp, features::BasisOf(input));
  features::FindStates(features::ReachedFrom({&input}));
}

// The ways of a context begin in one assembly. When that becomes another one, "lead" has to make each begin there.
// Connectors are made anew, since they lie in the file of that assembly.
void BeginIn(Feature& root, Feature& context, const std::function<void(Feature& way, Name path)>& lead) {
  KeepAsSaved(context);
  lead(context, Attribute().path);
  for (Feature* input : features::Components(context)) {
    Feature* connector = ConnectorOf(*input);
    if (!connector) continue;
    auto made = features::Instanciate(*connector, "", *root.container);
    features::AdoptReferences(*made);
    if (Feature* deleted = features::Read<Feature*>(*connector, Attribute().deleted, 0))
      features::WriteLink(*made, Attribute().deleted, &StandIn(ReferenceOf(*deleted), *root.container), 0);
    lead(*made, Attribute().path);
    Feature* component = features::ReadExternal(*made, Attribute().path, 2);
    HoldConnector(*made, component ? *component : root);
    ReplaceConnector(*input, *made);
    RemoveUnused(*connector);
  }
}

// Through the assembly where the ways began, as the new root shows it.
void BeginAbove(Feature& assembly, Feature& context) {
  if (features::ReadExternal(context, Attribute().path, 1) != &ReferenceOf(assembly)) return;  // it is done
  auto lead = [&](Feature& way, Name path) {
    features::WriteLink(way, path, &RootOf(assembly), 1);
    for (Feature* step = &assembly; FatherOf(*step); step = FatherOf(*step))
      features::InsertLink(way, path, &Behind(*step), 2);
  };
  BeginIn(RootOf(assembly), context, lead);
  if (features::Size(context, Attribute().standIn)) lead(context, Attribute().standIn);
}

// Where the ways part: nothing above that matters to them.
void BeginBelow(Feature& context) {
  const features::Links& steps = StepsOf(context, Attribute().path);
  std::size_t common = ReadPath(context) ? steps.size() : 0;
  for (Feature* input : features::Components(context)) {
    Feature* connector = ConnectorOf(*input);
    if (!connector || !ReadPath(*connector)) return;
    auto isSame = [](const features::LinkPtr& one, const features::LinkPtr& other) {
      return one->Get() == other->Get();
    };
    auto parting = std::ranges::mismatch(steps, StepsOf(*connector, Attribute().path), isSame).in1;
    common = std::min(common, std::size_t(parting - steps.begin()));
  }
  if (common < 2 || common == steps.size()) return;
  Feature& root = ReferenceOf(*steps[common - 1]->Get());
  BeginIn(root, context, [&](Feature& way, Name path) {
    for (std::size_t i = 1; i < common; ++i) way.Erase(path, 1);
    features::WriteLink(way, path, &root, 1);
  });
  features::Clear(context, Attribute().standIn);  // only needed while the part is gone
}

using Contexts = std::vector<features::Ref<Feature>>;

Contexts ListContextsOf(Feature& way) {
  if (!way.IsAKindOf("CONNECTOR")) return {&way};
  Contexts contexts;
  for (const features::Link* link : way.pointing)
    if (link->slot == Attribute().connector && !link->owner->IsNull()) contexts.push_back(link->owner->father);
  return contexts;
}

// Out of the assembly where a part was drawn on others goes the part, or one of these.
void WidenContexts(Feature& original, Feature& copy) {
  std::vector<std::pair<Feature*, Contexts>> left;  // by the assembly
  for (const Step& step : ListStepsAt(original)) {
    if (step.path != Attribute().path || !Follows(*step.way) || FindEnd(step, copy)) continue;
    if (Feature* assembly = FindLeft(step, *FatherOf(copy), WorldPlace(copy)))
      left.emplace_back(assembly, ListContextsOf(*step.way));
  }
  for (auto& [assembly, contexts] : left)
    for (const auto& context : contexts) BeginAbove(*assembly, *context);
}

void NarrowContexts(Feature& component) {
  Contexts concerned;
  for (const Step& step : ListStepsAt(component))
    if (step.path == Attribute().path && Follows(*step.way))
      std::ranges::copy(ListContextsOf(*step.way), std::back_inserter(concerned));
  for (const auto& context : concerned) BeginBelow(*context);
}

void LeadAllOver(Feature& original, Feature& copy) {
  const auto followers = qor::FollowersOf(&original);
  for (const Step& step : ListStepsAt(original))
    if (Follows(*step.way)) LeadWay(step, copy);
  for (const auto& follower : followers)
    if (!follower->IsNull()) follower->Follow(&copy);
}

class QORPrdSuccession : public qor::Answers<qor::Object, QORISuccession> {
  QOR_CLASS(QORPrdSuccession, QORBaseUnknown)

  std::function<void()> LeadOver(const QORListValQORBaseUnknown_var& originals,
                                 const QORListValQORBaseUnknown_var& copies) override {
    for (int i = 1; i <= originals.Size(); ++i) {
      auto* original = dynamic_cast<Feature*>(originals[i].Get());  // it may have been cut
      Feature* copy = RecordOf(copies[i]);
      if (!original || !copy) continue;
      WidenContexts(Behind(*original), *copy);
      LeadAllOver(Behind(*original), *copy);
      if (Feature* assembly = Behind(*original).father) LeadBelongings(*assembly, *copy);
      NarrowContexts(Behind(*copy));
    }
    return [] {};
  }
};
QOR_REGISTER(QORPrdSuccession, DataExtension, "QORProductStructure1", "QORProdCont")
QOR_ANSWERS(QORPrdSuccession, QORISuccession)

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
}  // namespace

Feature* ShownBy(Feature& connector) {
  const features::Links& steps = StepsOf(connector, Attribute().path);
  Feature* last = steps.empty() ? nullptr : steps.back()->target;
  if (!last) last = features::Read<Feature*>(connector, Attribute().deleted, 0);
  return last ? &ReferenceOf(*last) : nullptr;
}

std::vector<Feature*> ListWaysLost(Feature& component, Feature& holder) {
  std::vector<Feature*> lost;
  for (const Step& step : ListStepsAt(Behind(component))) {
    if (step.path != Attribute().path || !Follows(*step.way)) continue;
    const QORMathTransformation place = WorldPlace(component);
    if (StepsOf(*step.way, step.path).front()->Get() &&
        !FindHolder(step, holder, WorldPlace(holder).Inverse() * place) && !FindLeft(step, holder, place))
      lost.push_back(step.way);
  }
  return lost;
}

namespace {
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
