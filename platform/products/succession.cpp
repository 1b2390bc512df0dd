// A component that is moved to another product of its assembly is a copy there. Whatever led to it in that assembly
// leads to the copy from then on: so parts that are drawn on others follow these, whichever of them moved. The ways
// between them begin in the smallest assembly that holds both, so in another one when one of them leaves that, and
// again when it comes back.
#include <algorithm>
#include <iterator>

#include "features/QORIFollower.h"
#include "features/QORISuccession.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/records/attributes.h"
#include "features/records/copy.h"
#include "products/belongings.h"
#include "products/drawn_on.h"
#include "products/successors.h"
#include "products/ways.h"

namespace products {
namespace {
// The product as the root shows it at the same place.
Feature* FindFrom(Feature& root, Feature& product) {
  if (&ReferenceOf(product) == &root) return &root;
  Feature *father = FatherOf(product), *above = father ? FindFrom(root, *father) : nullptr;
  return above ? FindBelow(*above, Behind(product)) : nullptr;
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

// For a component that comes into the holder, at that place, out of the assembly where the way begins: this assembly,
// as the smallest one that holds both shows it. Null when it does not lie around the component as it did.
Feature* FindLeft(const Step& step, Feature& holder, const QORMathTransformation& place) {
  Feature* root = StepsOf(*step.way, step.path).front()->Get();
  const QORMathTransformation rootPlace = place * PlaceOf(step).Inverse();
  for (Feature* above = root ? &holder : nullptr; above; above = FatherOf(*above))
    if (Feature* found = FindAt(rootPlace, *root, *above)) return FindFrom(ReferenceOf(*above), *found);
  return nullptr;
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

}  // namespace

void LeadWay(const Step& step, Feature& copy) {
  Feature* end = FindEnd(step, copy);
  if (!end) return;
  step.way->IsAKindOf("CONNECTOR") ? LeadConnector(*step.way, *end) : WritePath(*step.way, *end, step.path);
}

void LeadAllOver(Feature& original, Feature& copy) {
  const auto followers = qor::FollowersOf(&original);
  for (const Step& step : ListStepsAt(original))
    if (Follows(*step.way)) LeadWay(step, copy);
  for (const auto& follower : followers)
    if (!follower->IsNull()) follower->Follow(&copy);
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
}  // namespace products
