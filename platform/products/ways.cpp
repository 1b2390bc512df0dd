#include "products/ways.h"

#include <algorithm>

#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/records/attributes.h"
#include "features/update/Basis.h"
#include "features/update/Spread.h"
#include "features/update/Update.h"
#include "products/drawn_on.h"

namespace products {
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

// Constraints are not moved, nor are their connectors.
bool Follows(const Feature& way) {
  return !way.IsNull() && (way.IsAKindOf("CONNECTOR") ? IsDrawnOn(way) : way.IsAKindOf("PRDCONTEXT"));
}

Feature* ShownBy(Feature& connector) {
  const features::Links& steps = StepsOf(connector, Attribute().path);
  Feature* last = steps.empty() ? nullptr : steps.back()->target;
  if (!last) last = features::Read<Feature*>(connector, Attribute().deleted, 0);
  return last ? &ReferenceOf(*last) : nullptr;
}

Contexts ListContextsOf(Feature& way) {
  if (!way.IsAKindOf("CONNECTOR")) return {&way};
  Contexts contexts;
  for (const features::Link* link : way.pointing)
    if (link->slot == Attribute().connector && !link->owner->IsNull()) contexts.push_back(link->owner->father);
  return contexts;
}

void AddShown(Feature& product, Feature& reference, std::vector<Feature*>& shown) {
  if (&ReferenceOf(product) == &reference) return shown.push_back(&product);
  for (Feature* below : Below(product)) AddShown(*below, reference, shown);
}

Feature* FindAt(const QORMathTransformation& place, Feature& reference, Feature& product) {
  if (&ReferenceOf(product) == &reference) return IsSamePlace(WorldPlace(product), place) ? &product : nullptr;
  for (Feature* below : Below(product))
    if (Feature* found = FindAt(place, reference, *below)) return found;
  return nullptr;
}

void LeadConnector(Feature& connector, Feature& end) {
  WritePath(connector, end);
  HoldConnector(connector, end);
  const auto identifier = features::Read<_SEQUENCE_octet>(connector, Attribute().shapeConnector, 0);
  if (Feature* target = features::FindNamesake(identifier, *QORDocument::Of(&ReferenceOf(end))))
    features::WriteLink(connector, Attribute().target, target, 0);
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
}  // namespace products
