#include "neighbours/sketch/keep_round.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/keep_straight.h"
#include "neighbours/sketch/solve_sketch.h"

namespace neighbours {
namespace {
// What people expect without having asked for it. Where not all can be had, the first kinds are given up first.
struct Wish {
  enum Kind { Size, Centre, Smooth } kind;

  Picture::Condition condition;
};

void WishSizes(const Picture& picture, std::vector<Wish>& wishes) {
  for (int i = 0; i < int(picture.elements.size()); ++i) {
    const Drawn drawn = picture.Look(i);
    const bool isDragged = drawn.shape == Drawn::Arc && std::abs(ArcIsRound.Measure(drawn, {}, {})[0]) > Joined;
    if (drawn.IsRound() && !isDragged)
      wishes.push_back({Wish::Size, {FindRelation(QOR2DCstType_Radius), {i, -1, -1}, drawn.Radius()}});
  }
}

void WishCentres(const Picture& picture, std::vector<Wish>& wishes) {
  std::vector<int> known;  // one for each centre
  for (int i = 0; i < int(picture.elements.size()); ++i) {
    const Drawn drawn = picture.Look(i);
    if (!drawn.IsRound()) continue;
    const auto same = std::ranges::find_if(
        known, [&](int other) { return picture.Look(other).At(0).DistanceTo(drawn.At(0)) < Joined; });
    if (same == known.end())
      known.push_back(i);
    else
      wishes.push_back({Wish::Centre, {FindRelation(QOR2DCstType_Concentric), {*same, i, -1}}});
  }
}

// A trace by which they were drawn askew stays as well, so that what nobody touches does not move.
void WishSmoothJoints(const Picture& picture, std::vector<Wish>& wishes) {
  const Relation* tangent = FindRelation(QOR2DCstType_Tangent);
  std::map<int, std::vector<int>> corners;  // those that end there
  for (int i = 0; i < int(picture.elements.size()); ++i) {
    auto& places = picture.elements[std::size_t(i)].places;
    for (std::size_t k = 0; k < places.size(); k += 2) {
      auto& others = corners[places[k]];
      for (int other : others) {
        const Numbers askew = tangent->Measure(picture.Look(other), picture.Look(i), {});
        if (!askew.empty() && std::abs(askew[0]) < Joined)
          wishes.push_back({Wish::Smooth, {tangent, {other, i, -1}, askew[0]}});
      }
      others.push_back(i);
    }
  }
}

// Solving takes the cube of their number. With more, people would wait for it: the shortest way has to do there.
constexpr std::size_t Many = 200;

bool IsMet(const Picture& picture, const Wish& wish) {
  return std::ranges::all_of(picture.Measure(wish.condition),
                             [&](double now) { return std::abs(now - wish.condition.value) < Joined; });
}

// Of those that have a part in the clash, or of all when none has.
void GiveUp(std::vector<Wish>& wishes, const Clash& clash, std::size_t first) {
  std::vector<bool> isInvolved(wishes.size());
  for (int condition : clash.conditions)
    if (std::size_t(condition) - first < wishes.size()) isInvolved[std::size_t(condition) - first] = true;
  if (!std::ranges::count(isInvolved, true)) isInvolved.assign(wishes.size(), true);
  Wish::Kind least = Wish::Smooth;
  for (std::size_t i = 0; i < wishes.size(); ++i)
    if (isInvolved[i]) least = std::min(least, wishes[i].kind);
  std::size_t i = 0;
  std::erase_if(wishes, [&](const Wish& wish) { return isInvolved[i++] && wish.kind == least; });
}
}  // namespace

void KeepRound(const Picture& before, Picture& picture, const std::function<Clash()>& settle) {
  std::vector<Wish> wishes;
  WishSizes(before, wishes);
  WishCentres(before, wishes);
  WishSmoothJoints(before, wishes);
  if (wishes.size() > Many || std::ranges::all_of(wishes, [&](const Wish& wish) { return IsMet(picture, wish); }))
    return;
  const Picture free = picture;
  const std::set<int> straight = FindStillStraight(before, free);
  while (!wishes.empty()) {
    picture = before;
    for (const Wish& wish : wishes) picture.conditions.push_back(wish.condition);
    const Clash clash = SettleWith(straight, picture, settle);
    if (clash.conditions.empty()) {
      picture.conditions = free.conditions;
      return;
    }
    GiveUp(wishes, clash, before.conditions.size());
  }
  picture = free;
}
}  // namespace neighbours
