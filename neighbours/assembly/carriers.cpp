#include "neighbours/assembly/carriers.h"

#include <algorithm>
#include <optional>
#include <set>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "neighbours/kinematics/rigid_joints.h"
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

std::vector<AsmTie> ListInForce(Feature& reference) {
  std::vector<AsmTie> ties;
  for (const QORBaseUnknown_var& constraint : QORIBloc_var(QORBaseUnknown_var(&reference))->ListCsts())
    if (IsInForce(constraint)) ties.emplace_back(constraint);
  return ties;
}

bool AreTied(const Feature* one, const Feature* other, const std::vector<AsmTie>& ties) {
  return std::ranges::any_of(ties, [&](const AsmTie& tie) { return tie.Holds(one) && tie.Holds(other); });
}

Standing::Standing(Feature& reference) {
  for (Feature* component : products::ComponentsOf(reference))
    if (auto sources = products::ListDrawnOn(*component); !sources.empty()) drawn[component] = sources;
  if (drawn.empty()) return;
  ties = ListInForce(reference);
  for (Feature* component : products::ComponentsOf(reference)) {
    Features& body = bodies.emplace_back(Features{component});
    for (const QORBaseUnknown_var& other : kinematics::ListTiedTo(component)) body.insert(products::RecordOf(other));
  }
}

// All that constraints join to the body, over any number of others that may be drawn on each other. Null is what never
// moves.
Standing::Features Standing::ListHeldWith(const Features& body) const {
  std::vector<Features> groups = bodies;
  for (const AsmTie& tie : ties) {
    Features& group = groups.emplace_back();
    for (const Feature* element : tie.elements) group.insert(element->father);
    if (QORICst_var(tie.constraint)->GetCstType() == CstType_Reference) group.insert(nullptr);
  }
  for (const auto& [other, sources] : drawn) {
    if (body.contains(other)) continue;
    Features& group = groups.emplace_back(Features{other});
    for (const products::DrawnOn& source : sources) group.insert(source.component);
  }
  Features found = body;
  for (std::size_t size = 0; size != found.size();) {
    size = found.size();
    std::erase_if(groups, [&](const Features& group) {
      const bool isHeld = std::ranges::any_of(group, [&](const Feature* one) { return found.contains(one); });
      if (isHeld) found.insert(group.begin(), group.end());
      return isHeld;
    });
  }
  return found;
}

// The connectors to what those faces and edges were drawn on by which constraints hold the component.
Standing::Features Standing::ListDrawnOnBelow(const Feature* component) const {
  Features connectors;
  for (const AsmTie& tie : ties)
    for (Feature* element : tie.elements) {
      if (element->father != component) continue;
      Flush(qor::Guard([&] {  // one that is lost holds nothing
        const QORIConnector_var connector = QORBaseUnknown_var(element);
        for (const QORIMechanicalImport_var import : ListImportsBelow(connector->GiveReferenceObject()))
          connectors.insert(features::FeatureOf(import->GetRelayFeature()));
      }));
    }
  return connectors;
}

std::vector<Feature*> Standing::ListCarriers(const Feature* component) const {
  std::vector<Feature*> carriers;
  auto known = drawn.find(component);
  if (known == drawn.end()) return carriers;
  const Features& body = *std::ranges::find_if(bodies, [&](const Features& one) { return one.contains(component); });
  const Features heldWith = ListHeldWith(body);
  std::optional<Features> below;
  for (const auto& [connector, source] : known->second) {
    if (AreTied(component, source, ties) || std::ranges::count(carriers, source)) continue;
    const bool isHeld = heldWith.contains(source) && !body.contains(source);
    if (isHeld && !below) below = ListDrawnOnBelow(component);
    if (!isHeld || below->contains(connector)) carriers.push_back(source);
  }
  return carriers;
}
}  // namespace neighbours
