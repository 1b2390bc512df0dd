#include "neighbours/assembly/carriers.h"

#include <algorithm>
#include <optional>
#include <set>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "neighbours/order.h"
#include "products/QORIConnector.h"
#include "system/errors.h"

namespace neighbours {
using products::Feature;

AsmTie::AsmTie(const QORBaseUnknown_var& constraint) : constraint(constraint) {
  static const features::Name elts = features::NameOf("elts"), blocs = features::NameOf("blocs");
  const Feature& record = static_cast<const Feature&>(*constraint->GetImpl());
  changed = record.changed;
  auto read = [&](const features::Link& link, bool isElement) {
    Feature* target = link.Get();
    if (!target || target == record.father) return;
    if (isElement) elements.push_back(target);
    changed = std::max({changed, target->changed, isElement ? products::LastChange(*target) : 0});
  };
  for (const features::Slot& slot : record.slots) {
    if (slot.name == blocs) continue;  // who carries the elements
    if (auto* link = std::get_if<features::LinkPtr>(&slot.value)) read(**link, false);
    if (auto* links = std::get_if<features::Links>(&slot.value))
      for (const features::LinkPtr& link : *links) read(*link, slot.name == elts);
  }
}

bool AsmTie::Holds(const Feature* component) const {
  return std::ranges::any_of(elements, [&](const Feature* element) { return element->father == component; });
}

bool IsInForce(const QORICst_var& constraint) {
  return constraint->GetCstMode() == QORCstVal_Mode_Constrained && !qor::IsInactive(constraint);
}

namespace {
// The constraints that hold the components of an assembly, seen from one of them.
class Ties {
 public:
  explicit Ties(const Feature& component);

  bool Join(const Feature* other) const;    // directly
  bool LeadTo(const Feature* other) const;  // over any number of others
  // Whether they hold it by a face or edge that was drawn on what that connector leads to.
  bool NeedWhatWasDrawnOn(const Feature* connector);

 private:
  std::set<const QORBaseUnknown*> ListWaysBelow() const;

  const Feature& component;
  std::vector<AsmTie> all;
  std::set<const Feature*> reached;
  std::optional<std::set<const QORBaseUnknown*>> below;  // connectors
};

Ties::Ties(const Feature& component) : component(component), reached{&component} {
  QORIBloc_var father = QORBaseUnknown_var(component.father);
  for (const QORBaseUnknown_var& constraint : father ? father->ListCsts() : QORListValQORBaseUnknown_var())
    if (IsInForce(constraint)) all.emplace_back(constraint);
  for (std::size_t size = 0; size != reached.size();) {
    size = reached.size();
    for (const AsmTie& tie : all)
      if (std::ranges::any_of(tie.elements, [&](const Feature* one) { return reached.contains(one->father); }))
        for (const Feature* element : tie.elements) reached.insert(element->father);
  }
}

bool Ties::Join(const Feature* other) const {
  return std::ranges::any_of(all, [&](const AsmTie& tie) { return tie.Holds(&component) && tie.Holds(other); });
}

bool Ties::LeadTo(const Feature* other) const { return reached.contains(other); }

bool Ties::NeedWhatWasDrawnOn(const Feature* connector) {
  if (!below) below = ListWaysBelow();
  return below->contains(connector);
}

std::set<const QORBaseUnknown*> Ties::ListWaysBelow() const {
  std::set<const QORBaseUnknown*> ways;
  for (const AsmTie& tie : all)
    for (Feature* element : tie.elements) {
      if (element->father != &component) continue;
      Flush(qor::Guard([&] {  // one that is lost holds nothing
        const QORIConnector_var connector = QORBaseUnknown_var(element);
        for (const QORIMechanicalImport_var import : ListImportsBelow(connector->GiveReferenceObject()))
          if (QORBaseUnknown_var way = import->GetRelayFeature()) ways.insert(way->GetImpl());
      }));
    }
  return ways;
}
}  // namespace

bool IsPlacedOn(Feature& component, const std::vector<Feature*>& others) {
  const Ties ties(component);
  return std::ranges::any_of(others, [&](const Feature* other) { return ties.Join(other); });
}

std::vector<Feature*> ListCarriers(Feature& component) {
  std::vector<Feature*> carriers;
  const auto sources = products::ListDrawnOn(component);
  if (sources.empty()) return carriers;
  Ties ties(component);
  for (const auto& [connector, source] : sources)
    if (!ties.Join(source) && (!ties.LeadTo(source) || ties.NeedWhatWasDrawnOn(connector)) &&
        !std::ranges::count(carriers, source))
      carriers.push_back(source);
  return carriers;
}
}  // namespace neighbours
