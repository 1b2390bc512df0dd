#pragma once
// Finds the shape of a drawing in which its constraints hold. It knows numbers only, no features.
#include <array>
#include <map>
#include <set>
#include <vector>

#include "neighbours/sketch/Relation.h"

namespace neighbours {
struct Picture {
  // An element has its numbers among those of the whole drawing, where corners are shared.
  struct Element {
    Drawn::Shape shape;
    std::vector<int> places;
  };

  struct Condition {
    const Relation* relation;
    std::array<int, 3> elements;  // -1: none
    double value = 0;             // in millimetres or radians
  };

  // How far a condition is off in one of its measures, and by how much that grows with each number.
  struct Slant {
    double off;
    std::map<int, double> slopes;
  };

  Numbers numbers;
  std::vector<bool> isHeld;  // for each number
  std::vector<Element> elements;
  std::vector<Condition> conditions;
  std::set<int> edges = {};  // elements that are edges of the solid

  Drawn Look(int element) const;  // nothing for -1
  Numbers Measure(const Condition& condition) const;
  std::vector<Slant> MeasureSlopes(const Condition& condition) const;  // on the side where less is off
  int Add(const Drawn& drawn);                                         // answers the element, which shares no corner
  int AddHeld(const Drawn& drawn);                                     // the same for one that stays
  std::vector<std::vector<int>> Groups() const;  // of conditions that have something in common to move
};

struct Clash {
  std::vector<int> conditions;  // without any of them the others would hold; none: all is well
  int vanished = -1;            // an element that would have to shrink to nothing
};

// Moves the numbers as little as it takes until all conditions hold. What turns keeps its length, what lies on one side
// stays there where it can, and the way back leads to where it began. Nothing moves when the conditions clash.
Clash Settle(Picture& picture);

// The same for drawings whose lines along an axis stay so: these neither shrink to nothing nor point the other way as
// long as others can give way, and a value that was changed for once leads back. Without a long search: some drawings
// are not found then, and a clash may name more conditions than it takes.
Clash SettleStraight(Picture& picture);
}  // namespace neighbours
