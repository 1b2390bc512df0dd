#include "neighbours/sketch/settling/Phases.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/settling/Figures.h"
#include "neighbours/sketch/settling/Price.h"
#include "neighbours/sketch/settling/Upright.h"
#include "neighbours/sketch/settling/keep_still.h"
#include "neighbours/sketch/settling/keep_straight.h"
#include "neighbours/sketch/settling/mishaps.h"
#include "neighbours/sketch/settling/take_along.h"
#include "neighbours/sketch/settling/turning.h"

namespace neighbours {
namespace {
// Whether a drawing that grows by this factor begins too far from its new size for any way.
bool IsFar(double growth) { return std::max(growth, 1 / growth) >= 2; }

// What lies far from a short line could hardly tell where that leads.
Drawn Longer(const Drawn& drawn, double reach) {
  if (drawn.shape != Drawn::Line) return drawn;
  QORMathVector2D along = drawn.Along(), more = reach / along.Norm() * along;
  QORMathPoint2D start = drawn.At(0) - more, end = drawn.At(1) + more;
  return {Drawn::Line, {start.GetX(), start.GetY(), end.GetX(), end.GetY()}};
}

// Whether the distance is a size that is measured from an edge which moved.
bool IsSizeFromMoved(const Picture& picture, const Picture& former, const Picture::Condition& condition) {
  auto isMoved = [&](int one) {
    return picture.edges.contains(one) && !AreNear(former.Look(one).numbers, picture.Look(one).numbers);
  };
  const auto& elements = condition.elements;
  const auto edge = std::ranges::find_if(elements, isMoved);
  if (edge == elements.end()) return false;
  const Figures figures(former);
  return std::ranges::any_of(
      elements, [&](int one) { return picture.drawn.contains(one) && figures.IsSizedFrom(former, *edge, one); });
}

// Answers whether one of them is measured from an edge that moved.
bool PutFormerSizes(Picture& picture) {
  const Picture there = picture, former = there.WithFormerEdges();
  auto isDrawn = [&](int one) { return one < 0 || there.drawn.contains(one); };
  bool standsOnMoved = false;
  for (Picture::Condition& condition : picture.conditions) {
    if (condition.relation->value != Relation::Length || former.Holds(condition)) continue;
    const bool isFromMoved = IsSizeFromMoved(there, former, condition);
    if (isFromMoved || std::ranges::all_of(condition.elements, isDrawn)) condition.value = former.Measure(condition)[0];
    standsOnMoved |= isFromMoved;
  }
  return standsOnMoved;
}
}  // namespace

// What is tied to geometry that moved goes with it, all the way from its old place: in one step that could pass it, and
// what lay on one side would be on the other. What has nothing else in common does so apart. A drawing that grew starts
// at a place that grew as well.
void Phases::LeadFromOldPlaces(double growth) {
  auto [low, high] = std::ranges::minmax(picture.numbers);
  const double reach = high - low;
  for (auto& group : picture.Groups()) {
    std::map<int, int> leaders;
    for (int condition : group)
      for (std::size_t i = 0; i < 3; ++i) {
        int element = picture.conditions[std::size_t(condition)].elements[i];
        const auto edge = picture.edges.find(element);
        if (edge == picture.edges.end()) continue;
        Drawn before = edge->second, now = picture.Look(element);
        for (double& number : before.numbers) number *= growth;
        if (AreNear(before.numbers, now.numbers)) continue;
        auto [leader, isNew] = leaders.try_emplace(element, int(picture.elements.size()));
        picture.conditions[std::size_t(condition)].elements[i] = leader->second;
        if (!isNew) continue;
        int first = picture.Add(Longer(before, reach)), last = picture.AddHeld(Longer(now, reach));
        picture.conditions.push_back({&HasArrived, {first, last, -1}});
        picture.led.insert(first);
      }
  }
}

Clash Phases::SolveFromOldPlaces(double growth, Clash (&solve)(Picture&)) {
  const Picture there = picture;
  LeadFromOldPlaces(growth);
  Clash clash = solve(picture);
  if (!clash.conditions.empty() || picture.elements.size() == there.elements.size()) return clash;
  // What was led has arrived but for a trace.
  Numbers arrived(picture.numbers.begin(), picture.numbers.begin() + std::ptrdiff_t(there.numbers.size()));
  picture = there;
  picture.numbers = arrived;
  return solve(picture);
}

// On the way to where all conditions hold, lines may lean a bit, and the ends of a line that does so cannot pass each
// other. So a step could not get higher than its neighbour where no line is said to be horizontal. Where no way leads
// there, lines along an axis stay so from the beginning.
bool Phases::SolveAlongAxes(const Picture& there, const Clash& clash, const std::function<Clash()>& solve) {
  if (clash.vanished >= 0 || IsFar(GrowthOf(FamilyOf(clash)))) return false;
  const Picture failed = std::exchange(picture, there);
  if (SolveWith(FindStillStraight(there, there), picture, solve).conditions.empty()) return true;
  picture = failed;
  return false;
}

Clash Phases::TryToSettle(double growth) {
  const Upright upright(picture, FindLeaning(picture.Seen()));
  const Picture there = picture;
  auto solveStraight = [&] { return SolveFromOldPlaces(growth, SolveStraight); };
  const Clash clash = SolveFromOldPlaces(growth, neighbours::Solve);
  if (!clash.conditions.empty() && !SolveAlongAxes(there, clash, solveStraight)) return clash;
  listener("All constraints hold", there, picture);
  const Clash vanishing = KeepStraight(there, picture, solveStraight);
  if (!vanishing.conditions.empty()) return vanishing;
  listener("Straight lines stay so", there, picture);
  haveWishesHeld = KeepStill(there, picture, solveStraight);
  listener("As little as possible moves", there, picture);
  const Numbers solved = picture.numbers;
  haveTakenAlong = !picture.isStage && TakeAlong(there, picture);
  if (picture.numbers == solved) return {};
  haveWishesHeld = true;
  listener("Figures take along what is drawn in them", there, picture);
  return {};
}

// More is wished now than people asked for. When that cannot hold, all is there again.
bool Phases::Settles(const Picture& there, const std::function<Clash()>& settle) {
  const bool holds = settle().conditions.empty();
  const Numbers numbers = std::exchange(picture, there).numbers;
  if (holds) std::copy_n(numbers.begin(), picture.numbers.size(), picture.numbers.begin());
  return holds;
}

// What moves as a whole does so before anything gets another size, or the holes of a plate would not know which of its
// sides to go along with. What stands on an edge that moved goes there first, too. Where neither is the case, all
// values come at once.
bool Phases::SettleMoved() {
  const Picture there = picture;
  const bool standsOnMoved = PutFormerSizes(picture);
  if (picture == there) return false;
  haveTakenAlong = false;
  const bool haveMoved =
      picture.AsksForChange() && SettleAsExpected(1).conditions.empty() && (haveTakenAlong || standsOnMoved);
  picture.conditions = there.conditions;
  for (auto& [edge, before] : picture.edges) before = picture.Look(edge);
  const bool holds = haveMoved && SettleAsExpected(1).conditions.empty() && IsSound(there, picture) &&
                     !PriceOf(there, picture).leaning;
  if (!holds) picture = there;
  picture.edges = there.edges;
  return holds;
}

// What a drawing turns about stays on its line as long as the rest can follow: a shaft that gets another radius is to
// have no bore.
bool Phases::SettleAboutAxis(double growth) {
  const int axis = picture.turningAxis;
  if (axis < 0) return false;
  const Picture there = picture;
  const int line = picture.AddHeld(picture.Look(axis));
  picture.conditions.push_back({FindRelation(QOR2DCstType_On), {axis, line, -1}});
  return Settles(there, [&] { return TryToSettle(growth); });
}

// What a line takes along when it gets another direction has turned before anything else moves.
bool Phases::SettleTurned(double growth) {
  const Picture there = picture;
  if (picture.turningAxis >= 0 || !TurnFigures(picture)) return false;
  listener("Figures turn as a whole", there, picture);
  if (picture.HoldsAsIn(there) || TryToSettle(growth).conditions.empty()) return true;
  picture = there;
  return false;
}

Clash Phases::SettleAsExpected(double growth) {
  return SettleTurned(growth) || SettleAboutAxis(growth) ? Clash() : TryToSettle(growth);
}

// In which something contradicts itself.
Picture::Family Phases::FamilyOf(const Clash& clash) const {
  const auto families = picture.Families();
  return *std::ranges::find_if(families,
                               [&](auto& one) { return std::ranges::count(one.conditions, clash.conditions[0]) > 0; });
}

// By which factor the lengths that are asked for are larger, all together, than those that are drawn.
double Phases::GrowthOf(const Picture::Family& family) const {
  double wanted = 0, drawn = 0;
  for (int condition : family.conditions) {
    auto& asked = picture.conditions[std::size_t(condition)];
    if (asked.relation->value != Relation::Length) continue;
    wanted += asked.value;
    drawn += picture.Measure(asked)[0];
  }
  return wanted > 0 && drawn > 0 ? wanted / drawn : 1;
}

bool Phases::SettleAtNewSize(const Clash& clash) {
  const Picture::Family family = FamilyOf(clash);
  const double growth = GrowthOf(family);
  if (!IsFar(growth)) return false;
  std::set<int> places;
  for (int element : family.elements)
    for (int place : picture.FreePlacesOf(element)) places.insert(place);
  for (int place : places) picture.numbers[std::size_t(place)] *= growth;
  return SettleAsExpected(growth).conditions.empty();
}
}  // namespace neighbours
