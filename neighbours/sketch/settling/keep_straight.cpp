#include "neighbours/sketch/settling/keep_straight.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <set>
#include <utility>

#include "neighbours/sketch/settling/turning.h"

namespace neighbours {
namespace {
std::set<int> FindStraight(const Picture& picture) {
  std::set<int> straight;
  for (int i = 0; i < int(picture.elements.size()); ++i)
    if (picture.IsLine(i) && picture.Look(i).IsStraight()) straight.insert(i);
  return straight;
}

// Whether it lay along an axis and leans more than before.
bool HasSlanted(const Picture& before, const Picture& now, int line) {
  const QORMathVector2D was = before.Look(line).Along(), is = now.Look(line).Along();
  return before.Look(line).IsLevel() ? std::abs(is.GetY()) > std::abs(was.GetY()) + 1e-7
                                     : std::abs(is.GetX()) > std::abs(was.GetX()) + 1e-7;
}

// Lines stay along their axis as both ends have one number for their place across it. So they ask nothing of whoever
// solves the picture, and cannot lean by a trace.
class Joint {
 public:
  Joint(Picture& picture, const std::set<int>& lines) : leaders(picture.numbers.size()) {
    std::iota(leaders.begin(), leaders.end(), 0);
    for (int line : lines) {
      auto [first, second] = PlacesAcross(picture, line);
      if (picture.isHeld[std::size_t(Find(first))]) std::swap(first, second);
      if (!picture.isHeld[std::size_t(Find(first))]) leaders[std::size_t(Find(first))] = Find(second);
    }
    for (auto& element : picture.elements)
      for (int& place : element.places) place = Find(place);
  }

  int Find(int place) const {
    while (leaders[std::size_t(place)] != place) place = leaders[std::size_t(place)];
    return place;
  }

 private:
  std::vector<int> leaders;
};

// Numbers on which it depends what the condition measures.
std::set<int> FindMeasured(const Picture& picture, const Picture::Condition& condition) {
  std::set<int> measured;
  for (auto& slant : picture.MeasureSlopes(condition))
    for (auto& [place, slope] : slant.slopes)
      if (std::abs(slope) > 1e-3) measured.insert(place);
  return measured;
}

// Of the straight lines, those that join what the clash asks to part.
std::set<int> FindParted(const Picture& before, const std::set<int>& straight, const Clash& clash) {
  Picture joined = before;
  const Joint joint(joined, straight);
  std::set<int> measured;
  for (int condition : clash.conditions)
    if (std::size_t(condition) < before.conditions.size())
      measured.merge(FindMeasured(before, before.conditions[std::size_t(condition)]));
  std::map<int, int> counts;  // by leader
  for (int place : measured) ++counts[joint.Find(place)];
  std::set<int> parted;
  for (int line : straight)
    if (counts[joint.Find(PlacesAcross(before, line).first)] > 1) parted.insert(line);
  return parted;
}
}  // namespace

std::pair<int, int> PlacesAcross(const Picture& picture, int line) {
  const std::size_t across = picture.Look(line).IsLevel();
  auto& places = picture.elements[std::size_t(line)].places;
  return {places[across], places[across + 2]};
}

std::set<int> FindStillStraight(const Picture& before, const Picture& now) {
  std::set<int> straight = FindStraight(before);
  std::erase_if(straight, [&](int line) { return HasSlanted(before, now, line); });
  return straight;
}

Clash SolveWith(const std::set<int>& straight, Picture& picture, const std::function<Clash()>& solve) {
  const Picture parted = picture;
  const Joint joint(picture, straight);
  const Clash clash = solve();
  if (!clash.conditions.empty()) return clash;
  const Numbers numbers = std::exchange(picture, parted).numbers;
  for (std::size_t i = 0; i < numbers.size(); ++i) picture.numbers[i] = numbers[std::size_t(joint.Find(int(i)))];
  return {};
}

Clash KeepStraight(const Picture& before, Picture& picture, const std::function<Clash()>& solve) {
  const Picture free = picture;
  std::set<int> straight = FindStraight(before), turning = FindTurning(before);
  auto giveUp = [&] { std::erase_if(straight, [&](int line) { return turning.contains(line); }); };
  giveUp();
  if (std::ranges::none_of(straight, [&](int line) { return HasSlanted(before, free, line); })) return {};
  while (!straight.empty()) {
    picture = before;
    const Clash clash = SolveWith(straight, picture, solve);
    if (clash.vanished >= 0 || clash.conditions.empty()) return clash;
    const std::set<int> parted = FindParted(before, straight, clash);
    if (parted.empty()) break;
    turning.insert(parted.begin(), parted.end());
    turning = WithFollowers(before, turning);
    giveUp();
  }
  picture = free;
  return {};
}
}  // namespace neighbours
