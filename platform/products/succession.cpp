// A component that is moved to another product of its assembly is a copy there. Whatever led to it in that assembly
// leads to the copy from then on: so parts that are drawn on others follow these, whichever of them moved.
#include <algorithm>

#include "features/QORISuccession.h"
#include "features/records/attributes.h"
#include "products/QORIPrdFollower.h"
#include "products/QORIProduct.h"
#include "products/model.h"

namespace products {
namespace {
// The product as the root shows it at the same place.
Feature* FindFrom(Feature& root, Feature& product) {
  if (&ReferenceOf(product) == &root) return &root;
  Feature *father = FatherOf(product), *above = father ? FindFrom(root, *father) : nullptr;
  return above ? FindBelow(*above, Behind(product)) : nullptr;
}

// Where the way leads now; null when the root does not show the copy.
Feature* FindEnd(Feature& way, const Feature& original, Feature& copy) {
  auto* steps = std::get_if<features::Links>(&way.Read(Attribute().path));
  Feature* root = steps && !steps->empty() ? steps->front()->Get() : nullptr;
  if (!root) return nullptr;
  Feature* end = FindFrom(*root, copy);
  if (!end) end = RecordOf(QORIProduct_var(QORBaseUnknown_var(&copy))->InstanceUnder(QORBaseUnknown_var(root)));
  auto step = std::ranges::find(*steps, &original, [](const features::LinkPtr& link) { return link->target; });
  while (end && ++step != steps->end()) end = (*step)->Get() ? FindBelow(*end, *(*step)->Get()) : nullptr;
  return end;
}

bool IsDrawnOn(const Feature& connector) {
  return std::ranges::any_of(connector.pointing, [](const features::Link* link) {
    return link->owner->IsAKindOf("PRDCONTEXTINPUT") && !link->owner->IsNull();
  });
}

// Connectors went with a component that was cut, and come back. Constraints are not moved, nor are theirs.
void LeadWay(Feature& way, const Feature& original, Feature& copy) {
  const bool isConnector = way.IsAKindOf("CONNECTOR");
  if (isConnector ? !IsDrawnOn(way) : way.IsNull()) return;
  Feature* end = FindEnd(way, original, copy);
  if (!end) return;
  if (way.dead) way.Return();
  WritePath(way, *end);
  if (isConnector) HoldConnector(way, *end);
}

void LeadAllOver(Feature& original, Feature& copy) {
  std::vector<features::Ref<Feature>> owners;
  for (const features::Link* link : original.pointing) owners.push_back(link->owner);
  for (const auto& owner : owners)
    if (owner->IsAKindOf("PRDCONTEXT") || owner->IsAKindOf("CONNECTOR"))
      LeadWay(*owner, original, copy);
    else if (QORIPrdFollower_var follower = owner->IsNull() ? QORBaseUnknown_var() : QORBaseUnknown_var(&*owner))
      follower->Follow(QORBaseUnknown_var(&copy));
}

class QORPrdSuccession : public qor::Answers<qor::Object, QORISuccession> {
  QOR_CLASS(QORPrdSuccession, QORBaseUnknown)

  std::function<void()> LeadOver(const QORListValQORBaseUnknown_var& originals,
                                 const QORListValQORBaseUnknown_var& copies) override {
    for (int i = 1; i <= originals.Size(); ++i) {
      auto* original = dynamic_cast<Feature*>(originals[i].Get());  // it may have been cut
      Feature* copy = RecordOf(copies[i]);
      if (original && copy) LeadAllOver(Behind(*original), *copy);
    }
    return [] {};
  }
};
QOR_REGISTER(QORPrdSuccession, DataExtension, "QORProductStructure1", "QORProdCont")
QOR_ANSWERS(QORPrdSuccession, QORISuccession)

// Through which the way led, if that showed the same part at the same place.
Feature* FindDeleted(Feature& way, Feature& component) {
  auto* steps = std::get_if<features::Links>(&way.Read(Attribute().path));
  for (std::size_t i = 1; steps && i < steps->size(); ++i) {
    Feature *above = (*steps)[i - 1]->Get(), *step = (*steps)[i]->target;
    if (above && step && step->dead && &ReferenceOf(*above) == component.father &&
        &ReferenceOf(*step) == &ReferenceOf(component) && IsSamePlace(OwnPlace(*step), OwnPlace(component)))
      return step;
  }
  return nullptr;
}

// The ways by which parts of the assembly were drawn on others: to themselves, and to these.
std::vector<Feature*> ListWaysIn(Feature& root) {
  std::vector<Feature*> ways;
  for (Feature* reference : ListReferences(root))
    for (int i = 1, count = features::Size(*reference, Attribute().contexts); i <= count; ++i)
      if (Feature* context = features::Read<Feature*>(*reference, Attribute().contexts, i)) {
        ways.push_back(context);
        for (Feature* input : features::Components(*context))
          if (auto* connector = std::get_if<features::LinkPtr>(&input->Read(Attribute().connector)))
            if ((*connector)->target) ways.push_back((*connector)->target);
      }
  return ways;
}
}  // namespace

// So that nobody looks for them at each step of a drag before there are any.
static bool areSomeDeleted = false;

void NoteDeletion(const Feature& component) {
  areSomeDeleted |= std::ranges::any_of(component.pointing, [](const features::Link* link) {
    return link->owner->IsAKindOf("PRDCONTEXT") || (link->owner->IsAKindOf("CONNECTOR") && IsDrawnOn(*link->owner));
  });
}

void SucceedDeleted(Feature& component) {
  if (!areSomeDeleted) return;
  for (Feature* way : ListWaysIn(RootOf(component)))
    if (Feature* deleted = FindDeleted(*way, Behind(component))) LeadAllOver(*deleted, Behind(component));
}
}  // namespace products
