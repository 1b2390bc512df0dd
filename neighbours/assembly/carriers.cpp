#include "neighbours/assembly/carriers.h"

#include <algorithm>
#include <optional>

#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "features/update/Spread.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/order.h"
#include "neighbours/shapes/ShapeKind.h"
#include "products/QORIConnector.h"
#include "products/QORIProduct.h"
#include "system/errors.h"

namespace neighbours {
using products::Feature;

// Of a constraint: the connectors to what it holds.
static features::Name Elements() {
  static const features::Name name = features::NameOf("elts");
  return name;
}

AsmConstraint::AsmConstraint(const QORBaseUnknown_var& constraint) : feature(constraint) {
  static const features::Name blocs = features::NameOf("blocs"), assembly = features::NameOf("father");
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
    auto* link = std::get_if<features::LinkPtr>(&slot.value);
    if (link) read(**link, false);
    if (link && slot.name == assembly) order = (*link)->serial;
    if (auto* links = std::get_if<features::Links>(&slot.value))
      for (const features::LinkPtr& link : *links) read(*link, slot.name == Elements());
  }
}

bool AsmConstraint::Holds(const Feature* component) const {
  return std::ranges::any_of(elements, [&](const Feature* element) { return element->father == component; });
}

bool IsInForce(const QORICst_var& constraint) {
  return constraint->GetCstMode() == QORCstVal_Mode_Constrained && !qor::IsInactive(constraint);
}

bool IsViolated(const QORICst_var& constraint) {
  if (!IsInForce(constraint)) return false;
  const QORCstStatus status = constraint->ReadStatus();
  return status != CstStatus_True && status != CstStatus_False_Broken;
}

std::vector<AsmConstraint> ListInForce(Feature& reference) {
  std::vector<AsmConstraint> constraints;
  for (const QORBaseUnknown_var& constraint : QORIBloc_var(QORBaseUnknown_var(&reference))->ListCsts())
    if (IsInForce(constraint)) constraints.emplace_back(constraint);
  return constraints;
}

QORListValQORBaseUnknown_var ListConstraintsOn(Feature& component) {
  const bool isAssembly = products::IsReference(component);
  const features::Name list = isAssembly ? products::Attribute().connectors : products::Attribute().ownConnectors;
  const Feature* assembly = isAssembly ? &component : component.father;
  QORListValQORBaseUnknown_var constraints;
  for (int i = 1, count = features::Size(component, list); i <= count; ++i)
    if (const Feature* connector = features::Read<Feature*>(component, list, i))
      for (const features::Link* link : connector->pointing)
        if (link->slot == Elements() && !link->owner->IsNull() && link->owner->father == assembly)
          constraints.AppendOnce(link->owner);
  return constraints;
}

// Of an assembly.
static features::Name Constraints() {
  static const features::Name name = features::NameOf("Constraints");
  return name;
}

int CountConstraints(Feature& reference) { return features::Size(reference, Constraints()); }

bool HaveAllChanged(Feature& reference, std::uint64_t since) {
  for (int i = 1, count = CountConstraints(reference); i <= count; ++i)
    if (Feature* constraint = features::Read<Feature*>(reference, Constraints(), i))
      if (AsmConstraint(constraint).changed <= since) return false;
  return true;
}

// The constraints that read something that changed: a value or connector of theirs, or a component on the way of that.
// Nothing when it may be any of them, as something else changed, such as the shape of a part.
static std::optional<std::set<Feature*>> ListReached(const Feature& reference, std::uint64_t since) {
  const auto changed = features::ListChanged(*reference.container, since);
  if (!changed) return {};
  std::set<Feature*> reached = *changed;
  for (const Feature* feature : *changed) {
    if (feature == &reference) continue;  // where their ways begin
    if (products::IsReference(*feature)) return {};
    for (const features::Link* link : feature->pointing) {
      reached.insert(link->owner);
      if (link->slot != products::Attribute().path) continue;
      for (const features::Link* further : link->owner->pointing) reached.insert(further->owner);
    }
  }
  std::erase_if(
      reached, [&](const Feature* one) { return one->father != &reference || one->IsNull() || !one->Own(Elements()); });
  return reached;
}

std::vector<AsmConstraint> ListChanged(Feature& reference, std::uint64_t since) {
  std::vector<AsmConstraint> changed;
  if (!CountConstraints(reference)) return changed;
  if (const auto reached = ListReached(reference, since))
    for (Feature* constraint : *reached) changed.emplace_back(constraint);
  else
    for (const QORBaseUnknown_var& constraint : QORIBloc_var(QORBaseUnknown_var(&reference))->ListCsts())
      changed.emplace_back(constraint);
  std::erase_if(changed, [&](const AsmConstraint& constraint) { return constraint.changed <= since; });
  std::ranges::sort(changed, {}, &AsmConstraint::order);
  return changed;
}

bool AreConstrained(const Feature* one, const Feature* other, const std::vector<AsmConstraint>& constraints) {
  return std::ranges::any_of(
      constraints, [&](const AsmConstraint& constraint) { return constraint.Holds(one) && constraint.Holds(other); });
}

namespace {
using Element = std::tuple<Feature*, Feature*, std::string>;  // a product, and what was picked there

std::set<Element> ListHolding(const Feature* component, const std::vector<AsmConstraint>& constraints) {
  std::set<Element> holding;
  for (const AsmConstraint& constraint : constraints)
    for (Feature* element : constraint.elements) {
      if (element->father == component || !constraint.Holds(component)) continue;
      const auto picked = features::Read<_SEQUENCE_octet>(*element, products::Attribute().shapeConnector, 0);
      holding.emplace(products::ReadPath(*element), features::ReadExternal(*element, products::Attribute().target, 0),
                      std::string(picked.begin(), picked.end()));
    }
  return holding;
}
}  // namespace

std::vector<Feature*> ListHeldAlike(Feature& component) {
  std::vector<Feature*> alike;
  if (products::IsReference(component) || !component.father) return alike;
  const std::vector<AsmConstraint> constraints = ListInForce(*component.father);
  const std::set<Element> holding = ListHolding(&component, constraints);
  if (!holding.empty())
    for (Feature* beside : products::ComponentsOf(*component.father))
      if (beside != &component && ListHolding(beside, constraints) == holding) alike.push_back(beside);
  return alike;
}

// Those in force. A body that begins with another one begins as that does.
static QORListValQORISpecObject_var ListShapes(const QORIMechanicalTool_var& body) {
  QORIShapeFeatureBody_var first = body ? body->GetFirstShapeFeature() : nullptr;
  if (!first) return {};
  QORListValQORISpecObject_var all{first}, shapes;
  all.Append(first->ListNextShapeFeatures());
  for (const QORISpecObject_var& shape : all)
    if (!qor::IsInactive(shape)) shapes.Append(shape);
  QORIPrtBooleanOperation_var operation = shapes.Size() ? shapes[1] : nullptr;
  return operation ? ListShapes(operation->GetSecondOperand()) : shapes;
}

// The first body that has shapes tells where a part stands, or else the first thing that was drawn, or taken from
// others.
static QORListValQORISpecObject_var ListStanding(const QORIPrtPart_var& part) {
  QORListValQORISpecObject_var bodies{part->GetMainTool()}, taken;
  bodies.Append(part->ListTools());
  for (const QORISpecObject_var& body : bodies)
    if (auto shapes = ListShapes(body); shapes.Size()) return shapes;
  for (const QORISpecObject_var& tool : qor::ChildrenOf(part, QORIBasicTool::ClassName()))
    for (const QORISpecObject_var& element : qor::ChildrenOf(tool)) {
      if (!QORIMechanicalImport_var(element)) return {element};
      taken.Append(element);
    }
  return taken;
}

// What a sketch lies on and is tied to. Nothing for shapes that need none: they cut, change edges, or take in another
// body.
static QORListValQORBaseUnknown_var ListBelow(const QORISpecObject_var& feature) {
  const ShapeKind* kind = FindShapeKind(feature);
  const bool isSwept = kind && kind->support == ShapeKind::Sketch;
  if (kind && kind->ChangesSolid() && (!isSwept || kind->form == ShapeKind::Cuts)) return {};
  const QORISpecObject_var drawn = isSwept ? feature->GetAttribute("Profile")->GetSpecObject() : feature;
  QORIAncestry_var sketch = QORISketch_var(drawn) ? drawn : nullptr;
  return sketch ? sketch->GetAncestry() : QORListValQORBaseUnknown_var{feature};
}

// Nothing when the part begins by itself. What comes later may lie on what is there.
static QORListValQORBaseUnknown_var ListImportsUnder(const QORIPrtPart_var& part) {
  QORListValQORBaseUnknown_var imports;
  for (const QORISpecObject_var& feature : ListStanding(part)) {
    const QORListValQORBaseUnknown_var below = ListBelow(feature);
    if (!imports.Size() || (below.Size() && !QORIMfBRep_var(below[1])))
      for (const QORBaseUnknown_var& one : below) imports.Append(ListImportsBelow(one));
    if (!imports.Size()) break;
  }
  return imports;
}

// The constraints of the part move its shapes when these move.
static QORListValQORBaseUnknown_var ListImportsHolding(const QORIBloc_var& part) {
  QORListValQORBaseUnknown_var imports;
  for (const QORICst_var constraint : part->ListCsts()) {
    if (!IsInForce(constraint)) continue;
    for (const QORBaseUnknown_var& element : constraint->GetElements())
      if (QORIMechanicalImport_var import = ImportBehind(element)) imports.Append(import);
  }
  return imports;
}

std::set<const Feature*> ListGround(Feature& component) {
  std::set<const Feature*> ground;
  auto add = [&](const QORIPrtPart_var& part) {
    QORListValQORBaseUnknown_var imports = ListImportsUnder(part);
    imports.Append(ListImportsHolding(part));
    for (const QORIMechanicalImport_var import : imports) ground.insert(features::FeatureOf(import->GetRelayFeature()));
  };
  for (Feature* reference : products::ListReferences(component))
    if (const QORIPrtPart_var part = QORIProduct_var(QORBaseUnknown_var(reference))->ContentOf(0))
      Flush(qor::Guard([&] { add(part); }));  // what is lost carries nothing
  return ground;
}

// Those below the faces and edges by which constraints hold the component: these go wherever their sources go.
static std::set<const Feature*> ListGroundOfConstraints(const Feature* component,
                                                        const std::vector<AsmConstraint>& constraints) {
  std::set<const Feature*> ground;
  for (const AsmConstraint& constraint : constraints)
    for (Feature* element : constraint.elements) {
      if (element->father != component) continue;
      Flush(qor::Guard([&] {  // one that is lost holds nothing
        const QORIConnector_var connector = QORBaseUnknown_var(element);
        for (const QORIMechanicalImport_var import : ListImportsBelow(connector->GiveReferenceObject()))
          ground.insert(features::FeatureOf(import->GetRelayFeature()));
      }));
    }
  return ground;
}

Standing::Standing(Feature& reference) {
  for (Feature* component : products::ComponentsOf(reference))
    if (auto sources = products::ListDrawnOn(*component); !sources.empty()) drawn[component] = sources;
  if (drawn.empty()) return;
  constraints = ListInForce(reference);
  for (auto& [component, sources] : drawn) {
    std::set<const Feature*> ground = ListGround(*component);
    ground.merge(ListGroundOfConstraints(component, constraints));
    std::erase_if(sources, [&](const products::DrawnOn& source) { return !ground.contains(source.connector); });
  }
}

std::vector<Feature*> Standing::ListCarriers(Feature* component) const {
  std::vector<Feature*> carriers;
  auto known = drawn.find(component);
  if (known == drawn.end()) return carriers;
  for (const products::DrawnOn& one : known->second) {
    if (AreConstrained(component, one.source, constraints)) continue;
    Feature* carrier = one.isBeside ? nullptr : one.source;
    if (!std::ranges::count(carriers, carrier)) carriers.push_back(carrier);
  }
  return carriers;
}

template <class Agree>  // bool Agree(const products::DrawnOn&, const products::DrawnOn&)
const products::DrawnOn* Standing::FindSource(Feature* component, const Agree& agree) const {
  auto known = drawn.find(component);
  if (known == drawn.end()) return nullptr;
  for (bool areJoined : {false, true}) {
    const products::DrawnOn* first = nullptr;
    for (const products::DrawnOn& one : known->second) {
      if (!one.source || one.isBeside || AreJoined(component, one.source) != areJoined) continue;
      if (first && !agree(*first, one)) return nullptr;
      if (!first) first = &one;
    }
    if (first) return first;
  }
  return nullptr;
}

const products::DrawnOn* Standing::FindOnlySource(Feature* component) const {
  return FindSource(component, [](auto& one, auto& other) { return one.source == other.source; });
}

const products::DrawnOn* Standing::FindAgreeing(Feature* component) const {
  return FindSource(component, [](auto& one, auto& other) {
    return one.source == other.source || products::IsSamePlace(one.place, other.place);
  });
}
}  // namespace neighbours
