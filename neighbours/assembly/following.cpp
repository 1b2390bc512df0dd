#include "neighbours/assembly/following.h"

#include <algorithm>
#include <map>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/kinematics/rigid_joints.h"

namespace neighbours {
using products::Feature;

namespace {
std::uint64_t LastMove(const Feature& component) {
  for (const features::Slot& slot : component.slots)
    if (slot.name == products::Attribute().place) return slot.changed;
  return 0;
}

bool IsAway(const products::DrawnOn& on, bool isJoined) {
  const bool hasLeft = on.source && LastMove(*on.part) >= LastMove(*on.source);
  const QORMathTransformation now = products::OwnPlace(*on.part);
  return products::GoesBack(
      {.component = *on.part, .from = on.place, .to = now, .hasLeft = hasLeft, .isHeld = isJoined});
}

// Somebody moved a component away from what it is drawn on, as far as constraints leave it free.
std::vector<products::DrawnOn> ListTakenAway(Feature& reference, const std::vector<products::DrawnOn>& ties) {
  std::vector<products::DrawnOn> away;
  const auto mayBeAway = [](const products::DrawnOn& on) {
    return on.tie != products::DrawnOn::Elsewhere && products::IsDrawnHere(*on.part) && IsAway(on, true);
  };
  if (std::ranges::none_of(ties, mayBeAway)) return away;  // mostly, and what all stand on takes long to find
  const Standing standing(reference);
  for (Feature* component : products::ComponentsOf(reference)) {
    const products::DrawnOn* on = standing.FindAgreeing(component);
    if (!on || IsFixedComponent(QORBaseUnknown_var(component)) || kinematics::ListJoinedTo(component).Size()) continue;
    if (IsAway(*on, standing.AreJoined(component, on->source))) away.push_back(*on);
  }
  return away;
}
}  // namespace

std::vector<products::DrawnOn> ListToFollow(Feature& reference) {
  const std::vector<products::DrawnOn> known = products::ListTies(reference);
  std::vector<products::DrawnOn> following = ListTakenAway(reference, known);
  std::map<Feature*, std::vector<products::DrawnOn>> drawn;
  for (const products::DrawnOn& on : known)
    if (on.part->father == &reference && !products::IsDrawnHere(*on.part)) drawn[on.part].push_back(on);
  if (drawn.empty()) return following;
  const std::vector<AsmConstraint> constraints = ListInForce(reference);
  for (auto& [part, all] : drawn) {
    const std::set<const Feature*> ground = ListGround(*part);
    std::erase_if(all, [&](const auto& one) {
      return !ground.contains(one.connector) || AreConstrained(one.part, one.source, constraints);
    });
    if (all.empty()) continue;
    const QORMathTransformation& place = all.front().place;
    if (products::IsSamePlace(place, products::OwnPlace(*part)) ||
        !std::ranges::all_of(all, [&](const auto& one) { return products::IsSamePlace(one.place, place); }) ||
        IsFixedComponent(QORBaseUnknown_var(part)) || kinematics::ListJoinedTo(part).Size())
      continue;
    following.push_back(all.front());
  }
  return following;
}
}  // namespace neighbours
