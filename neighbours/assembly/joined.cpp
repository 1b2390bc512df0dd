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
  JoinedBody(const kinematics::Body& body, const std::vector<AsmTie>& ties, const Adjust& adjust) : adjust(adjust) {
    for (const auto& [component, from] : body) {
      Feature* record = products::RecordOf(component);
      order.push_back({record, products::RecordOf(from)});
      before.emplace(record, products::OwnPlace(*record));
    }
    for (const AsmTie& tie : ties)
      if (tie.elements.size() > 1 &&
          std::ranges::all_of(tie.elements, [&](const Feature* element) { return before.contains(element->father); }))
        inside.push_back(&tie);
  }

  bool Holds() const {
    return std::ranges::none_of(inside, [](const AsmTie* tie) { return IsViolated(tie->constraint); });
  }

  // True: all constraints between them hold again. Else all lie where they did.
  bool Settle() {
    const bool isSettled = SettleEach() && Holds();
    if (!isSettled) PutBack(before);
    return isSettled;
  }

 private:
  struct Step {
    Feature *component, *from;
  };

  bool SettleEach() {
    for (const Step& step : order)
      if (IsFixedComponent(QORBaseUnknown_var(step.component))) settled.push_back(step.component);
    if (settled.empty()) settled.push_back(order.front().component);
    while (settled.size() < order.size()) {
      const Step next = FindNext();
      Put(next.component, products::OwnPlace(*next.from) * before.at(next.from).Inverse() * before.at(next.component));
      settled.push_back(next.component);
      const QORListValQORBaseUnknown_var holding = ListHolding(next.component);
      if (std::ranges::any_of(holding, IsViolated) && !adjust(holding, next.component)) return false;
    }
    return true;
  }

  bool IsSettled(const Feature* component) const { return std::ranges::count(settled, component); }

  // Joints lead only where no constraint does.
  Step FindNext() const {
    for (Feature* from : settled)
      for (const AsmTie* tie : inside)
        for (const Feature* element : tie->elements)
          if (tie->Holds(from) && !IsSettled(element->father)) return {element->father, from};
    return *std::ranges::find_if(order, [&](const Step& step) { return !IsSettled(step.component); });
  }

  QORListValQORBaseUnknown_var ListHolding(const Feature* component) const {
    QORListValQORBaseUnknown_var holding;
    for (const AsmTie* tie : inside)
      if (tie->Holds(component) &&
          std::ranges::all_of(tie->elements, [&](const Feature* element) { return IsSettled(element->father); }))
        holding.Append(tie->constraint);
    return holding;
  }

  const Adjust& adjust;
  std::vector<Step> order;
  Places before;
  std::vector<const AsmTie*> inside;
  std::vector<Feature*> settled;
};
}  // namespace

void AdjustJoined(Feature& reference, const std::vector<kinematics::Body>& bodies, const Adjust& adjust) {
  if (bodies.empty()) return;
  const std::vector<AsmTie> ties = ListInForce(reference);
  for (const kinematics::Body& joined : bodies) {
    JoinedBody body(joined, ties, adjust);
    if (body.Holds()) continue;
    const kinematics::Loose joints{QORBaseUnknown_var(&reference)};
    if (body.Settle()) joints.KeepNewPlaces();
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
