#include "neighbours/sketch/settling/Contradiction.h"

#include <algorithm>
#include <cmath>

#include "neighbours/sketch/settling/Solving.h"
#include "neighbours/sketch/settling/needed.h"

namespace neighbours {
// Arcs that have other conditions are round as well, or these could hold where nothing can be drawn.
std::vector<int> Contradiction::WithArcs(std::vector<int> some) const {
  auto elementsOf = [&](int condition) { return picture.conditions[std::size_t(condition)].elements; };
  auto isRoundness = [&](int condition) { return picture.conditions[std::size_t(condition)].relation == &ArcIsRound; };
  const std::vector<int> others = some;
  for (int round : all) {
    auto needsIt = [&](int other) {
      return !isRoundness(other) && std::ranges::count(elementsOf(other), elementsOf(round)[0]);
    };
    if (isRoundness(round) && !std::ranges::count(others, round) && std::ranges::any_of(others, needsIt))
      some.push_back(round);
  }
  return some;
}

const Contradiction::Found* Contradiction::Known(const std::vector<int>& some) const {
  auto found = std::ranges::find_if(known, [&](const Found& one) {
    return mayBeInsideOut >= one.isInsideOut &&
           std::ranges::none_of(one.broken, [&](int condition) { return std::ranges::count(some, condition); });
  });
  return found == known.end() ? nullptr : &*found;
}

bool Contradiction::Remember(const std::vector<int>& some, bool isInsideOut) {
  known.push_back({picture.numbers, Solving(picture, all).FindOthers(some), isInsideOut});
  return true;
}

bool Contradiction::CanHold(const std::vector<int>& some, int attempts) {
  if (some.empty() || Known(some)) return true;
  picture.numbers = start;
  Solving settling(picture, some);
  settling.mayBeInsideOut = mayBeInsideOut;
  bool found = settling.CanHold(attempts);
  vanished = settling.vanished;
  return found && Remember(some, mayBeInsideOut && settling.IsInsideOut());
}

// The same, and where it is likely to be the nearest place.
bool Contradiction::CanSolve(const std::vector<int>& some) {
  if (Known(some)) return true;
  picture.numbers = start;
  return Solving(picture, some).Solve(Ways, 8) ? Remember(some, false) : CanHold(some, Long);
}

// Leaves out each one without which the others still cannot hold.
std::vector<int> Contradiction::Shrink(const std::vector<int>& some, int attempts) {
  return WithArcs(ListNeeded(some, [&](const std::vector<int>& rest) { return !CanHold(WithArcs(rest), attempts); }));
}

// When a few conditions can hold alone, those that do not hold there join them. Most of what is left out then needs no
// long search; when it did, the rest is found to hold after all. Only when all would hold turned inside out does that
// not count.
Clash Contradiction::Find(const std::vector<int>& core) {
  std::vector<int> few = core;
  for (;;) {
    while (few = WithArcs(few), CanSolve(few)) {
      const Found& found = *Known(few);
      picture.numbers = found.numbers;
      few.insert(few.end(), found.broken.begin(), found.broken.end());
      if (!found.broken.empty()) continue;
      if (!found.isInsideOut) return {};
      mayBeInsideOut = false;
      few = core;
    }
    std::vector<int> least = few;
    for (int attempts : {4, 16, 64}) {
      least = Shrink(few, attempts);
      if (!CanSolve(least)) break;
      least = few;
    }
    if (Known(least)) continue;
    std::ranges::sort(least);
    return {least, vanished};
  }
}
}  // namespace neighbours
