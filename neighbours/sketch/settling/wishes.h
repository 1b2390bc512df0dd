#pragma once
// What people expect of a drawing without having asked for it: that a new value changes what it measures, and of the
// rest as little as it can.
#include <optional>
#include <set>
#include <vector>

#include "neighbours/sketch/settling/mishaps.h"
#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
struct Wish {
  // Where not all can be had, the first kinds are given up first.
  enum Kind { Row, Corner, Side, Form, Origin, Tie, Wall, Radius, Straight, Centre, Smooth } kind;

  double weight;
  std::vector<int> places = {};                      // of numbers that stay, or else
  std::optional<Picture::Condition> condition = {};  // that goes on to hold
};

// Those that hold in the picture, where these lines run along an axis and can go on doing so. The picture gets a copy
// of each slanted line, which that one is to stay on. What passed others on the last way goes along rather than get
// smaller, and what ran into others does not move as a whole.
std::vector<Wish> ListWishes(Picture& picture, const std::set<int>& straight, const Mishaps& known);
}  // namespace neighbours
