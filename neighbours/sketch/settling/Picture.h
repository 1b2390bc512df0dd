#pragma once
// A drawing in numbers, with what is asked of it. It knows no features.
#include <array>
#include <map>
#include <set>
#include <vector>

#include "neighbours/sketch/settling/Relation.h"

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
    int side = 0;                 // on which it has to hold; 0: on the nearer one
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
  std::set<int> edges = {};       // elements that are edges of the solid
  std::set<int> led = {};         // elements that come from their old places to where they are held
  std::set<int> laying = {};      // conditions that lay one element on the other one for the first time
  std::vector<int> profile = {};  // elements whose outlines go on lying to each other as they do

  Drawn Look(int element) const;  // nothing for -1
  Numbers Measure(const Condition& condition) const;
  std::vector<Slant> MeasureSlopes(const Condition& condition) const;  // on its side, or where less is off
  int Add(const Drawn& drawn);                                         // answers the element, which shares no corner
  int AddHeld(const Drawn& drawn);                                     // the same for one that stays
  std::vector<std::vector<int>> Groups() const;  // of conditions that have something in common to move
};
}  // namespace neighbours
