#include "neighbours/sketch/keep_still.h"

#include <algorithm>
#include <cmath>

#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/keep_straight.h"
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

// Wishes that can all be had, as far as slopes tell.
std::vector<Wish> Grant(const Picture& picture, const std::vector<Wish>& wishes) {
  std::vector<solver::Aim> aims;
  for (auto& condition : picture.conditions) AddSums(picture, condition, aims);
  std::vector<solver::Concern> concerns;
  for (const Wish& wish : wishes) concerns.push_back(ConcernOf(picture, wish));
  const std::vector<bool> untouched = solver::FindUntouched(aims, concerns);
  std::vector<Wish> granted;
  for (std::size_t i = 0; i < wishes.size(); ++i)
    if (untouched[i]) granted.push_back(wishes[i]);
  return granted;
}

// Lines along an axis stay so unless a smooth joint or a common centre would be lost, as where a strap has to tilt.
std::vector<Wish> GrantStraight(const Picture& picture, const std::vector<Wish>& wishes) {
  std::vector<Wish> strict = wishes;
  for (Wish& wish : strict)
    if (wish.kind == Wish::Straight) wish.weight *= 30;
  const std::vector<Wish> granted = Grant(picture, strict);
  auto isAbove = [](const Wish& wish) { return wish.kind > Wish::Straight; };
  const bool keepsAll = std::ranges::count_if(granted, isAbove) == std::ranges::count_if(wishes, isAbove);
  return keepsAll ? granted : Grant(picture, wishes);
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

// Whether they have something in common besides a corner that they share.
static bool Cross(const Drawn& line, const Drawn& other) {
  const QORMathVector2D along = line.At(1) - line.At(0), its = other.At(1) - other.At(0);
  auto isBetween = [](const QORMathVector2D& way, const QORMathVector2D& from, const QORMathVector2D& to) {
    const double one = way ^ from, last = way ^ to, least = Joined * way.Norm();
    return std::min(one, last) < -least && std::max(one, last) > least;
  };
  if (std::abs(along ^ its) < 1e-6 * along.Norm() * its.Norm() &&
      std::abs(along ^ (other.At(0) - line.At(0))) < Joined * along.Norm()) {
    const double from = along * (other.At(0) - line.At(0)), to = along * (other.At(1) - line.At(0));
    return std::min(along * along, std::max(from, to)) - std::max(0.0, std::min(from, to)) > Joined * along.Norm();
  }
  return isBetween(along, other.At(0) - line.At(0), other.At(1) - line.At(0)) &&
         isBetween(its, line.At(0) - other.At(0), line.At(1) - other.At(0));
}

// Lines of which one end passed the other one, and now cross others, or the next ones do.
static std::vector<int> FindPassed(const Picture& before, const Picture& now) {
  std::vector<int> lines, passed, near;
  for (int i = 0; i < int(before.elements.size()); ++i)
    if (before.elements[std::size_t(i)].shape == Drawn::Line) lines.push_back(i);
  for (int line : lines) {
    const Drawn was = before.Look(line), is = now.Look(line);
    if ((was.At(1) - was.At(0)) * (is.At(1) - is.At(0)) <= 0) passed.push_back(line);
  }
  for (int line : lines)
    if (std::ranges::any_of(passed, [&](int one) {
          auto &its = before.elements[std::size_t(one)].places, &places = before.elements[std::size_t(line)].places;
          return std::ranges::find_first_of(its, places) != its.end();
        }))
      near.push_back(line);
  auto countCrossings = [&](const Picture& picture) {
    int count = 0;
    for (int line : near)
      for (int other : lines) count += other != line && Cross(picture.Look(line), picture.Look(other));
    return count;
  };
  return countCrossings(now) > countCrossings(before) ? passed : std::vector<int>();
}

// False when not even the most important wishes can be had together.
static bool SettleWishing(std::vector<Wish> wishes, const Picture& wished, Picture& picture,
                          const std::function<Clash()>& settle) {
  const Picture free = picture;
  while (!wishes.empty()) {
    picture = wished;
    const std::set<int> straight = Ask(wishes, picture);
    const bool holds = SettleWith(straight, picture, settle).conditions.empty();
    const Numbers numbers = std::exchange(picture, free).numbers;
    if (holds) {
      std::copy_n(numbers.begin(), picture.numbers.size(), picture.numbers.begin());
      return true;
    }
    const Wish::Kind least = std::ranges::min_element(wishes, {}, &Wish::kind)->kind;
    std::erase_if(wishes, [&](const Wish& wish) { return wish.kind == least; });
  }
  return false;
}

// Bores whose distances from each other form a ring lean to one side when one of these changes alone. The shortest way
// of all leads back as soon as the others follow.
static bool LeavesRing(const std::vector<Wish>& wishes, const std::vector<Wish>& granted) {
  return std::ranges::count(wishes, Wish::Tie, &Wish::kind) > std::ranges::count(granted, Wish::Tie, &Wish::kind);
}

void KeepStill(const Picture& before, Picture& picture, const std::function<Clash()>& settle) {
  const Picture free = picture;
  const std::set<int> straight = FindStillStraight(before, free);
  for (std::set<int> pushed;;) {
    Picture wished = before;
    const std::vector<Wish> wishes = ListWishes(wished, straight, pushed), granted = GrantStraight(wished, wishes);
    if (LeavesRing(wishes, granted) || !SettleWishing(granted, wished, picture, settle)) return;
    const std::vector<int> passed = FindPassed(before, picture);
    if (passed.empty()) return;
    picture = free;
    const std::size_t known = pushed.size();
    pushed.insert(passed.begin(), passed.end());
    if (pushed.size() == known) return;
  }
}
}  // namespace neighbours
