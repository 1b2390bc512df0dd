#include "neighbours/sketch/keep_still.h"

#include <algorithm>
#include <cmath>

#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/keep_straight.h"
#include "neighbours/sketch/mishaps.h"
#include "neighbours/sketch/wishes.h"
#include "solver/untouched.h"

namespace neighbours {
namespace {
// Angles count as ways of what turns.
void AddSums(const Picture& picture, const Picture::Condition& condition, std::vector<solver::Aim>& aims) {
  const bool isAngle = condition.relation->Directs() || condition.relation->type == QOR2DCstType_Tangent;
  for (auto& [off, slopes] : picture.MeasureSlopes(condition)) {
    double square = 0;
    for (auto& [place, slope] : slopes) square += picture.isHeld[std::size_t(place)] ? 0 : slope * slope;
    const double scale = isAngle && square > 1e-12 ? 1 / std::sqrt(square) : 1;
    solver::Aim& aim = aims.emplace_back();
    aim.value = -scale * off;
    for (auto& [place, slope] : slopes)
      if (!picture.isHeld[std::size_t(place)]) aim.sum[place] = scale * slope;
  }
}

solver::Concern ConcernOf(const Picture& picture, const Wish& wish) {
  solver::Concern concern{wish.weight, {}};
  for (int place : wish.places)
    if (!picture.isHeld[std::size_t(place)]) concern.sums.push_back({{place, 1}});
  std::vector<solver::Aim> aims;
  if (wish.condition) AddSums(picture, *wish.condition, aims);
  for (solver::Aim& aim : aims) concern.sums.push_back(aim.sum);
  return concern;
}

// Wishes that can all be had, as far as slopes tell, and the picture to which these lead.
struct Granted {
  std::vector<Wish> wishes;
  Picture ahead;
};

Granted Grant(const Picture& picture, const std::vector<Wish>& wishes) {
  std::vector<solver::Aim> aims;
  for (auto& condition : picture.conditions) AddSums(picture, condition, aims);
  std::vector<solver::Concern> concerns;
  for (const Wish& wish : wishes) concerns.push_back(ConcernOf(picture, wish));
  const solver::ThriftyStep found = solver::FindThriftyStep(aims, concerns);
  Granted granted{{}, picture};
  for (std::size_t i = 0; i < wishes.size(); ++i)
    if (found.untouched[i]) granted.wishes.push_back(wishes[i]);
  for (auto& [place, way] : found.step) granted.ahead.numbers[std::size_t(place)] += way;
  return granted;
}

// Lines along an axis stay so unless that loses a smooth joint or a common centre, as where a strap has to tilt.
Granted GrantStraight(const Picture& picture, const std::vector<Wish>& wishes) {
  std::vector<Wish> strict = wishes;
  for (Wish& wish : strict)
    if (wish.kind == Wish::Straight) wish.weight *= 30;
  const Granted granted = Grant(picture, strict);
  auto countAbove = [](const std::vector<Wish>& some) {
    return std::ranges::count_if(some, [](const Wish& wish) { return wish.kind > Wish::Straight; });
  };
  if (countAbove(granted.wishes) == countAbove(wishes)) return granted;
  const Granted leaning = Grant(picture, wishes);
  return countAbove(leaning.wishes) > countAbove(granted.wishes) ? leaning : granted;
}

// Answers the lines that stay along their axis: they ask for it without a condition.
std::set<int> Ask(const std::vector<Wish>& wishes, Picture& picture) {
  for (const Wish& wish : wishes)
    for (int place : wish.places) picture.isHeld[std::size_t(place)] = true;
  auto isHeld = [&](int element) {
    return element < 0 || std::ranges::all_of(picture.elements[std::size_t(element)].places,
                                              [&](int place) { return picture.isHeld[std::size_t(place)]; });
  };
  std::set<int> straight;
  for (const Wish& wish : wishes)
    if (wish.kind == Wish::Straight)
      straight.insert(wish.condition->elements[0]);
    else if (wish.condition && !std::ranges::all_of(wish.condition->elements, isHeld))
      picture.conditions.push_back(*wish.condition);
  return straight;
}
}  // namespace

static bool SettleWishing(const std::vector<Wish>& wishes, const Picture& wished, Picture& picture,
                          const std::function<Clash()>& settle) {
  if (wishes.empty()) return false;
  const Picture free = std::exchange(picture, wished);
  const std::set<int> straight = Ask(wishes, picture);
  const bool holds = SettleWith(straight, picture, settle).conditions.empty();
  const Numbers numbers = std::exchange(picture, free).numbers;
  if (holds) std::copy_n(numbers.begin(), picture.numbers.size(), picture.numbers.begin());
  return holds;
}

// False when not even the most important wishes can be had together.
static bool SettleWishingLess(std::vector<Wish> wishes, const Picture& wished, Picture& picture,
                              const std::function<Clash()>& settle) {
  while (!wishes.empty()) {
    const Wish::Kind least = std::ranges::min_element(wishes, {}, &Wish::kind)->kind;
    std::erase_if(wishes, [&](const Wish& wish) { return wish.kind == least; });
    if (SettleWishing(wishes, wished, picture, settle)) return true;
  }
  return false;
}

// Where wishes cannot be had after all, the place to which slopes lead tells why.
void KeepStill(const Picture& before, Picture& picture, const std::function<Clash()>& settle) {
  const Picture free = picture;
  const std::set<int> straight = FindStillStraight(before, free);
  for (Mishaps known;; picture = free) {
    Picture wished = before;
    const std::vector<Wish> wishes = ListWishes(wished, straight, known);
    const auto [granted, ahead] = GrantStraight(wished, wishes);
    if (!SettleWishing(granted, wished, picture, settle)) {
      if (known.Add(FindMishaps(before, ahead))) continue;
      if (!SettleWishingLess(granted, wished, picture, settle)) return;
    }
    const Mishaps left = FindMishaps(before, picture);
    if (known.Add(left)) continue;
    if (!left.passed.empty()) picture = free;
    return;
  }
}
}  // namespace neighbours
