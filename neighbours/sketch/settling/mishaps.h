#pragma once
// What goes wrong in a drawing that follows a new value while all else stays: lines pass each other, and figures run
// into others. Whoever knows of it can look for another way.
#include <set>
#include <utility>

#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
struct Mishaps {
  std::set<int> passed;                // lines of which one end passed the other one, and arcs that lost their radius
  std::set<int> reversed;              // lines that passed others, and arcs that run across something
  std::set<int> blocked;               // lines that ran into those of other figures
  std::set<std::pair<int, int>> left;  // what came out of another outline, with the side that passed it

  int Weight() const { return !passed.empty() ? 3 : !blocked.empty() ? 2 : !reversed.empty(); }

  bool IsWorseThan(const Mishaps& other) const {
    return std::pair(Weight(), left.size()) > std::pair(other.Weight(), other.left.size());
  }

  bool Add(const Mishaps& others);  // answers whether there are new ones
};

Mishaps FindMishaps(const Picture& before, const Picture& now);

// Nothing went wrong, and outlines lie to each other as they did.
bool IsSound(const Picture& before, const Picture& now);
}  // namespace neighbours
