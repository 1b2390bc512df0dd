// A part that was drawn on others keeps its shape when its component is deleted, for others may show it. Another
// component tells where it would stand by now: its stand-in.
#include <algorithm>

#include "features/records/attributes.h"
#include "products/successors.h"

namespace products {
std::optional<QORMathTransformation> LastPlaceInContext(Feature& context) {
  if (Feature* part = ReadPath(context)) return WorldPlace(*part);
  Feature* standIn = ReadPath(context, Attribute().standIn);
  if (!standIn) return {};
  return WorldPlace(*standIn) * OwnPlace(context);
}

std::optional<QORMathTransformation> PlaceInContext(Feature& context) {
  Feature* standIn = ReadPath(context) ? nullptr : ReadPath(context, Attribute().standIn);
  if (standIn && !Holds(ReferenceOf(*standIn), *context.father)) return {};
  return LastPlaceInContext(context);
}

static Feature* FindIn(Feature& product, Feature& reference) {
  if (&ReferenceOf(product) == &reference) return &product;
  for (Feature* below : Below(product))
    if (Feature* found = FindIn(*below, reference)) return found;
  return nullptr;
}

// The same part at the same place, such as a copy that nobody has moved: the nearest one.
static Feature* FindTwin(Feature& father, Feature& reference, const QORMathTransformation& place, Feature& leaving) {
  std::vector<Feature*> components = Below(father);
  std::erase_if(components, [&](Feature* component) { return &Behind(*component) == &leaving; });
  for (Feature* component : components)
    if (&ReferenceOf(*component) == &reference && IsSamePlace(WorldPlace(*component), place)) return component;
  for (Feature* component : components)
    if (Feature* found = FindTwin(*component, reference, place, leaving)) return found;
  return nullptr;
}

// Only while the part itself is gone does the other one matter.
static Name PathInUse(Feature& context) { return ReadPath(context) ? Attribute().path : Attribute().standIn; }

void FindStandIns(Feature& component, const std::function<std::vector<Feature*>(Feature&)>& listHeldAlike) {
  std::vector<features::Ref<Feature>> contexts;
  for (const features::Link* link : component.pointing)
    if (!link->owner->IsNull() && link->owner->IsAKindOf("PRDCONTEXT") && link->slot == PathInUse(*link->owner))
      contexts.push_back(link->owner);
  for (const auto& context : contexts) {
    Feature* part = ReadPath(*context, PathInUse(*context));
    const std::optional<QORMathTransformation> place = PlaceInContext(*context);
    if (!part || !place) continue;
    Feature *standIn = nullptr, *father = part;
    while (&ReferenceOf(*father) != component.father) father = FatherOf(*father);
    for (Feature* beside : listHeldAlike(component))
      if (Feature* other = FindIn(*FindBelow(*father, *beside), *context->father)) standIn = other;
    Feature* twin = nullptr;
    for (Feature* above = FatherOf(*part); above && !standIn && !twin; above = FatherOf(*above))
      twin = FindTwin(*above, *context->father, *place, component);
    if (!standIn) standIn = twin ? twin : &RootOf(*part);
    WritePath(*context, *standIn, Attribute().standIn);
    SetOwnPlace(*context, WorldPlace(*standIn).Inverse() * *place);
    if (twin) features::Clear(*context, Attribute().place);  // it has no other place
  }
}

void NoteHeld(Feature& component) {
  for (features::Link* link : std::vector(component.pointing)) {
    Feature& context = *link->owner;
    if (link->slot != Attribute().standIn || context.IsNull() || features::Size(context, Attribute().place)) continue;
    Feature* twin = ReadPath(context, Attribute().standIn);
    if (!twin || &Behind(*twin) != &component) continue;
    WritePath(context, RootOf(*twin), Attribute().standIn);
    SetOwnPlace(context, WorldPlace(*twin));
  }
}
}  // namespace products
