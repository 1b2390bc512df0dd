#include "neighbours/assembly/carriers.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/order.h"
#include "neighbours/shapes/ShapeKind.h"
#include "products/QORIProduct.h"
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

// Null for shapes that need none: they cut, change edges, or take in another body.
static QORBaseUnknown_var GroundOf(const QORISpecObject_var& feature) {
  const ShapeKind* kind = FindShapeKind(feature);
  const bool isSwept = kind && kind->support == ShapeKind::Sketch;
  if (kind && kind->ChangesSolid() && (!isSwept || kind->form == ShapeKind::Cuts)) return nullptr;
  QORISketch_var sketch = isSwept ? feature->GetAttribute("Profile")->GetSpecObject() : feature;
  return sketch ? sketch->GetSupport() : feature;
}

// Nothing when the part begins by itself. What comes later may lie on what is there.
static QORListValQORBaseUnknown_var ListImportsUnder(const QORIPrtPart_var& part) {
  QORListValQORBaseUnknown_var imports;
  for (const QORISpecObject_var& feature : ListStanding(part)) {
    const QORBaseUnknown_var ground = GroundOf(feature);
    if (ground && !(imports.Size() && QORIMfBRep_var(ground))) imports.Append(ListImportsBelow(ground));
    if (!imports.Size()) break;
  }
  return imports;
}

std::set<const Feature*> ListGround(Feature& component) {
  std::set<const Feature*> ground;
  auto add = [&](const QORIPrtPart_var& part) {
    for (const QORIMechanicalImport_var import : ListImportsUnder(part))
      ground.insert(features::FeatureOf(import->GetRelayFeature()));
  };
  for (Feature* reference : products::ListReferences(component))
    if (const QORIPrtPart_var part = QORIProduct_var(QORBaseUnknown_var(reference))->ContentOf(0))
      Flush(qor::Guard([&] { add(part); }));  // what is lost carries nothing
  return ground;
}

Standing::Standing(Feature& reference) {
  for (Feature* component : products::ComponentsOf(reference)) {
    std::vector<products::DrawnOn> sources = products::ListDrawnOn(*component);
    if (sources.empty()) continue;
    const std::set<const Feature*> ground = ListGround(*component);
    std::erase_if(sources, [&](const products::DrawnOn& source) { return !ground.contains(source.connector); });
    if (!sources.empty()) drawn[component] = sources;
  }
  if (!drawn.empty()) ties = ListInForce(reference);
}

std::vector<Feature*> Standing::ListCarriers(const Feature* component) const {
  std::vector<Feature*> carriers;
  auto known = drawn.find(component);
  if (known == drawn.end()) return carriers;
  for (const auto& [connector, source] : known->second)
    if (!AreTied(component, source, ties) && !std::ranges::count(carriers, source)) carriers.push_back(source);
  return carriers;
}
}  // namespace neighbours
