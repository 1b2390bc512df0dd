#include "neighbours/assembly/joined.h"

#include <algorithm>
#include <map>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/carriers.h"
#include "products/QORIMovable.h"

namespace neighbours {
using products::Feature;

namespace {
using Places = std::map<Feature*, QORMathTransformation>;

void Put(Feature* component, const QORMathTransformation& place) {
  if (!products::IsSamePlace(place, products::OwnPlace(*component)))
    QORIMovable_var(QORBaseUnknown_var(component))->PutAt(place, nullptr, 0);
}

void PutBack(const Places& before) {
  for (const auto& [component, place] : before) Put(component, place);
}

class JoinedBody {
 public:
  JoinedBody(const kinematics::Body& body, const std::vector<AsmConstraint>& constraints, const Adjust& adjust)
      : adjust(adjust) {
    for (const auto& [component, from] : body) {
      Feature* record = products::RecordOf(component);
      order.push_back({record, products::RecordOf(from)});
      before.emplace(record, products::OwnPlace(*record));
    }
    for (const AsmConstraint& constraint : constraints)
      if (constraint.elements.size() > 1 && std::ranges::all_of(constraint.elements, [&](const Feature* element) {
            return before.contains(element->father);
          }))
        inside.push_back(&constraint);
  }

  bool Holds() const {
    return std::ranges::none_of(inside,
                                [](const AsmConstraint* constraint) { return IsViolated(constraint->feature); });
  }

  // True: all constraints between them hold again. Else all lie where they did.
  bool PlaceAll() {
    const bool isPlaced = PlaceEach() && Holds();
    if (!isPlaced) PutBack(before);
    return isPlaced;
  }

 private:
  struct Step {
    Feature *component, *from;
  };

  bool PlaceEach() {
    for (const Step& step : order)
      if (IsFixedComponent(QORBaseUnknown_var(step.component))) placed.push_back(step.component);
    if (placed.empty()) placed.push_back(order.front().component);
    while (placed.size() < order.size()) {
      const Step next = FindNext();
      Put(next.component, products::OwnPlace(*next.from) * before.at(next.from).Inverse() * before.at(next.component));
      placed.push_back(next.component);
      const QORListValQORBaseUnknown_var holding = ListHolding(next.component);
      if (std::ranges::any_of(holding, IsViolated) && !adjust(holding, next.component)) return false;
    }
    return true;
  }

  bool IsPlaced(const Feature* component) const { return std::ranges::count(placed, component); }

  // Joints lead only where no constraint does.
  Step FindNext() const {
    for (Feature* from : placed)
      for (const AsmConstraint* constraint : inside)
        for (const Feature* element : constraint->elements)
          if (constraint->Holds(from) && !IsPlaced(element->father)) return {element->father, from};
    return *std::ranges::find_if(order, [&](const Step& step) { return !IsPlaced(step.component); });
  }

  QORListValQORBaseUnknown_var ListHolding(const Feature* component) const {
    QORListValQORBaseUnknown_var holding;
    for (const AsmConstraint* constraint : inside)
      if (constraint->Holds(component) &&
          std::ranges::all_of(constraint->elements, [&](const Feature* element) { return IsPlaced(element->father); }))
        holding.Append(constraint->feature);
    return holding;
  }

  const Adjust& adjust;
  std::vector<Step> order;
  Places before;
  std::vector<const AsmConstraint*> inside;
  std::vector<Feature*> placed;
};
}  // namespace

void AdjustJoined(Feature& reference, const std::vector<kinematics::Body>& bodies, const Adjust& adjust) {
  if (bodies.empty()) return;
  const std::vector<AsmConstraint> constraints = ListInForce(reference);
  for (const kinematics::Body& joined : bodies) {
    JoinedBody body(joined, constraints, adjust);
    if (body.Holds()) continue;
    const kinematics::Loose joints{QORBaseUnknown_var(&reference)};
    if (body.PlaceAll()) joints.KeepNewPlaces();
  }
}

QORUnicodeString ListJointsInTheWay(Feature& reference, const std::function<bool()>& solve) {
  Places before;
  for (Feature* component : products::ComponentsOf(reference)) before[component] = products::OwnPlace(*component);
  const kinematics::Loose joints{QORBaseUnknown_var(&reference)};
  if (!solve()) return {};
  const QORUnicodeString names = joints.ListBroken();
  PutBack(before);
  return names;
}
}  // namespace neighbours
