// A part has one shape, which follows others as one of its components lies on them. Who copies that component together
// with what it stands on wants the copies to belong together, too. So the copy remembers which of them it stands on: it
// goes where that has it as the first one has the shape.
#include <algorithm>
#include <optional>

#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "products/drawn_on.h"
#include "products/successors.h"
#include "products/ways.h"

namespace products {
namespace {
// The product in the component to which the way led in another one of the same kind.
Feature* Descend(Feature& component, Feature& way) {
  Feature* product = &component;
  for (int i = 1, count = features::Size(way, Attribute().path); product && i <= count; ++i)
    if (Feature* step = features::ReadExternal(way, Attribute().path, i);
        step && step->father == &ReferenceOf(*product))
      product = FindBelow(*product, *step);
  return product;
}

// A tie as it is stored with a copy: by which input the component stands on which one beside it.
struct CopiedTie {
  Feature *input, *source;
  int number = 0;  // in the lists of the component
};

const features::Links& LinksOf(Feature& component, Name name) {
  static const features::Links none;
  const features::Slot* slot = component.Own(name);
  auto* links = slot ? std::get_if<features::Links>(&slot->value) : nullptr;
  return links ? *links : none;
}

// Also to what was cut.
std::vector<CopiedTie> ReadTies(Feature& component) {
  std::vector<CopiedTie> ties;
  for (int i = 1, count = int(LinksOf(component, Attribute().copiedSources).size()); i <= count; ++i)
    if (Feature* input = features::ReadExternal(component, Attribute().copiedInputs, i))
      ties.push_back({input, LinksOf(component, Attribute().copiedSources)[i - 1]->target, i});
  return ties;
}

// In whatever way the component belongs to others beside it.
std::vector<CopiedTie> ListSources(Feature& component) {
  if (component.IsNull()) return ReadTies(component);  // what was drawn here is led over
  if (IsReference(component)) return {};               // a whole product lies beside nothing
  std::vector<CopiedTie> sources;
  for (const DrawnOn& on : ListTies(*component.father))
    if (on.part == &component) sources.push_back({on.input, on.source});
  return sources;
}

void WriteTie(Feature& component, const CopiedTie& tie) {
  features::WriteLink(component, Attribute().copiedInputs, tie.input, 0);
  features::WriteLink(component, Attribute().copiedSources, tie.source, 0);
}

// Where the component has to stand for that; null when something is gone.
std::optional<DrawnOn> FindDrawnOn(Feature& component, const CopiedTie& tie) {
  const auto& [input, source, number] = tie;
  Feature* connector = ConnectorOf(*input);
  if (!source || source->IsNull() || source->father != component.father || !connector) return {};
  Feature *part = Descend(component, *input->father), *taken = Descend(*source, *connector);
  if (!part || !taken || !features::Size(*input, Attribute().place)) return {};
  const QORMathTransformation within = OwnPlace(component).Inverse() * WorldPlace(*part);
  const QORMathTransformation place = WorldPlace(*taken) * OwnPlace(*input).Inverse() * within.Inverse();
  return DrawnOn{DrawnOn::Copied, &component, source, connector, input, place};
}

// Of a tie whose source was deleted. What that was is known until the assembly closes; later, the place tells where the
// component stands to it as it was drawn. What the first one stands on belongs to that.
bool TakesPlace(Feature& other, Feature& component, const CopiedTie& tie) {
  Feature* connector = ConnectorOf(*tie.input);
  if (!connector || StepIn(*component.father, *connector) == &other) return false;
  if (tie.source)
    return tie.source->IsNull() && &ReferenceOf(*tie.source) == &ReferenceOf(other) &&
           IsSamePlace(OwnPlace(*tie.source), OwnPlace(other));
  const std::optional<DrawnOn> on = FindDrawnOn(component, {tie.input, &other});
  return on && ShownBy(*connector) == &ReferenceOf(*Descend(other, *connector)) &&
         IsSamePlace(on->place, OwnPlace(component));
}
}  // namespace

std::vector<DrawnOn> ListCopiedOn(Feature& component) {
  std::vector<DrawnOn> sources;
  for (const CopiedTie& tie : ReadTies(component))
    if (const std::optional<DrawnOn> on = FindDrawnOn(component, tie)) sources.push_back(*on);
  return sources;
}

void SucceedInTies(Feature& component) {
  if (IsReference(component) || !component.father) return;
  for (Feature* beside : ComponentsOf(*component.father))
    for (const CopiedTie& tie : ReadTies(*beside))
      if (beside != &component && TakesPlace(component, *beside, tie))
        features::WriteLink(*beside, Attribute().copiedSources, &component, tie.number);
}

void TieCopies(const std::vector<std::pair<Feature*, Feature*>>& pasted) {
  for (const auto& [original, copy] : pasted) {
    for (CopiedTie tie : ListSources(*original)) {
      auto source = std::ranges::find(pasted, tie.source, &std::pair<Feature*, Feature*>::first);
      if (source != pasted.end())
        tie.source = source->second;
      else if (!original->IsNull())
        continue;  // copied alone, it can be put anywhere
      if (tie.source && !tie.source->IsNull() && tie.source->father == copy->father) WriteTie(*copy, tie);
    }
  }
}
}  // namespace products
