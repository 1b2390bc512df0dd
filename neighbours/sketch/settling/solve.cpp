#include "neighbours/sketch/settling/solve.h"

#include <algorithm>
#include <cmath>

#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/settling/Contradiction.h"
#include "neighbours/sketch/settling/Solving.h"
#include "neighbours/sketch/settling/followers.h"

namespace neighbours {
// Some conditions take another form where they could not be solved as they stand. A distance of 0 has no direction:
// both places are one then. What is parallel or at right angles stays so by measures that need no length. A steep line
// that becomes horizontal turns; it would vanish if its ends only met at one height.
static const Relation* Solvable(const Picture& picture, const Picture::Condition& condition) {
  auto& [relation, elements, value, side] = condition;
  Drawn first = picture.Look(elements[0]), second = picture.Look(elements[1]);
  if (relation->Has(Relation::KeepsApart) && value == 0 && elements[2] < 0) {
    const Relation* same = FindRelation(QOR2DCstType_Concentric);
    return same->Suits(first, second, {}) ? same : relation;
  }
  const bool holds = relation->whileItHolds && std::abs(relation->Measure(first, second, {})[0]) < Unchanged;
  if (holds) return relation->whileItHolds;
  if (!relation->Has(Relation::Directs) || relation->chosen > 1) return relation;
  QORMathVector2D line = first.Along(), axis = second.Along();
  return std::abs(line * axis) < std::abs(line ^ axis) ? FindRelation(QOR2DCstType_Parallel) : relation;
}

// Of two lines, the ends of one are measured from the other. From a short line far away they would hardly differ, so
// these are the ends of the shorter one, or of the one that can move.
static void MeasureFromLonger(const Picture& picture, Picture::Condition& condition) {
  auto& [relation, elements, value, side] = condition;
  if (!relation->Has(Relation::Aligns) || elements[2] >= 0) return;
  Drawn first = picture.Look(elements[0]), second = picture.Look(elements[1]);
  if (first.shape != Drawn::Line || second.shape != Drawn::Line) return;
  auto rank = [&](int element, const Drawn& line) {
    return std::pair(picture.isHeld[std::size_t(picture.elements[std::size_t(element)].places[0])], line.Limits().high);
  };
  if (rank(elements[0], first) < rank(elements[1], second)) std::swap(elements[0], elements[1]);
}

// Conditions in the form in which they are solved.
static void Prepare(Picture& picture) {
  for (auto& condition : picture.conditions) {
    condition.relation = Solvable(picture, condition);
    MeasureFromLonger(picture, condition);
  }
}

static Clash SolveAll(Picture& picture, const std::vector<int>& conditions) {
  Solving all(picture, conditions);
  if (all.Solve(Ways, 0)) return {};
  const std::vector<int> few = all.vanished >= 0 ? all.FindShrinking() : all.FindCore();  // from the start again
  return all.vanished >= 0 ? Clash{few, all.vanished} : Contradiction(picture, conditions).Find(few);
}

static Clash SolveAllStraight(Picture& picture, const std::vector<int>& conditions) {
  Solving all(picture, conditions, true);
  if (all.Solve(2, 0)) return {};
  return {all.vanished >= 0 ? all.FindShrinking() : all.FindCore(), all.vanished};
}

// In a large drawing most figures follow the others, and what contradicts itself is found much sooner among those few.
// What vanishes there may stay where it has to carry the rest.
static Clash FindClashOfFew(Picture picture, const std::vector<int>& few) {
  Solving some(picture, few);
  if (some.Solve(Ways, 0) || some.vanished >= 0) return {};
  return Contradiction(picture, few).Find(some.FindCore());
}

static Clash SolveAny(Picture& picture, const std::vector<int>& conditions, bool keepsSides) {
  const std::vector<int> few = WithoutFollowers(picture, conditions);
  if (4 * few.size() < conditions.size()) {
    const Numbers start = picture.numbers;
    if (Solving(picture, conditions, keepsSides).SolveAtOnce()) return {};
    picture.numbers = start;
    const Clash clash = FindClashOfFew(picture, few);
    if (!clash.conditions.empty()) return {clash.conditions, keepsSides ? -1 : clash.vanished};
  }
  return keepsSides ? SolveAllStraight(picture, conditions) : SolveAll(picture, conditions);
}

Clash Solve(Picture& picture) {
  Prepare(picture);
  const Numbers start = picture.numbers;
  for (auto& group : picture.Groups()) {
    const Clash clash = SolveAny(picture, group, false);
    if (clash.conditions.empty()) continue;
    picture.numbers = start;
    return clash;
  }
  return {};
}

Clash SolveStraight(Picture& picture) {
  Prepare(picture);
  for (auto& family : picture.Families()) {
    if (family.conditions.empty()) continue;
    const Clash clash = SolveAny(picture, family.conditions, true);
    if (!clash.conditions.empty()) return clash;
  }
  return {};
}
}  // namespace neighbours
