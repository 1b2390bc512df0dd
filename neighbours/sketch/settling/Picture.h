#pragma once
// A drawing in numbers, with what is asked of it. It knows no features.
#include <array>
#include <cmath>
#include <map>
#include <set>
#include <type_traits>
#include <vector>

#include "NumKit/QORMathConstants.h"
#include "neighbours/sketch/settling/Relation.h"

namespace neighbours {
struct Picture {
  // An element has its numbers among those of the whole drawing, where corners are shared.
  struct Element {
    Drawn::Shape shape;
    std::vector<int> places;

    bool operator==(const Element&) const = default;
  };

  struct Condition {
    const Relation* relation;
    std::array<int, 3> elements;  // -1: none
    double value = 0;             // in millimetres or radians
    int side = 0;                 // on which it has to hold; 0: on the nearer one

    bool operator==(const Condition&) const = default;
  };

  // How far a condition is off in one of its measures, and by how much that grows with each number.
  struct Slant {
    double off;
    std::map<int, double> slopes;
  };

  // What has to do with each other, by all that is drawn or asked between.
  struct Family {
    std::vector<int> conditions, elements;
  };

  Numbers numbers;
  std::vector<bool> isHeld;  // for each number
  std::vector<Element> elements;
  std::vector<Condition> conditions;
  std::set<int> drawn = {};         // elements that people drew: all others are part of the axis, or
  std::map<int, Drawn> edges = {};  // edges of the solid, with the places where the drawing knew them last
  std::set<int> endless = {};       // those that come from planes, of which only a piece is drawn
  std::set<int> led = {};           // elements that come from their old places to where they are held
  std::set<int> laying = {};        // conditions that lay one element on the other one for the first time
  std::vector<int> profile = {};    // elements whose outlines go on lying to each other as they do
  int turningAxis = -1;             // about which a shape of it turns
  bool isStage = false;             // on the way to a value, where nothing goes along

  bool operator==(const Picture&) const = default;

  Drawn Look(int element) const;  // nothing for -1
  bool IsLine(int element) const;
  bool IsHeld(int element) const;  // all of it
  bool Holds(const Condition& condition) const;
  bool HoldsAsIn(const Picture& there) const;    // all of them, and what is held lies where it does there
  bool KeepsHeldOf(const Picture& there) const;  // only that
  bool HaveEdgesMoved() const;                   // since the drawing knew them last
  Picture WithFormerEdges() const;               // where it knew them
  bool AsksForChange() const;                    // else it can stay as it is
  std::vector<Drawn> Seen() const;               // what people drew
  std::vector<int> ListRemembered() const;       // that and the edges: their places make the reference
  Numbers Measure(const Condition& condition) const;
  std::vector<Slant> MeasureSlopes(const Condition& condition) const;  // on its side, or where less is off
  int NearerSide(Condition condition) const;

  // By how much each of its measures is off on that side, with or without slopes. Lines of which the last argument says
  // so are read from their other end.
  template <class Number, class Test>
  std::vector<Number> MeasureOff(const Condition& condition, int side, const Test& isReversed) const;
  void Shift(const QORMathVector2D& way);
  int Add(const Drawn& drawn);      // answers the element, which shares no corner
  int AddHeld(const Drawn& drawn);  // the same for one that stays
  std::vector<Family> Families() const;
  std::vector<std::vector<int>> Groups() const;  // of conditions that have something in common to move

  std::vector<int> FreePlacesOf(int element) const;  // of numbers that may change

 private:
  std::vector<std::vector<int>> ListConcerned() const;  // by each condition
};

template <class Number, class Test>
std::vector<Number> Picture::MeasureOff(const Condition& condition, int side, const Test& isReversed) const {
  constexpr bool isSloped = std::is_same_v<Number, Sloped>;
  Three<Number> seen;
  for (std::size_t i = 0; i < 3; ++i) {
    const int element = condition.elements[i];
    if (element < 0) continue;
    auto& [shape, places] = elements[std::size_t(element)];
    seen[i].shape = shape;
    const std::size_t first = isReversed(element) ? 2 : 0;
    for (std::size_t k = 0; k < places.size(); ++k) {
      const std::size_t read = first ? (k + first) % 4 : k;
      Number& number = seen[i].numbers[k] = numbers[std::size_t(places[read])];
      if constexpr (isSloped) number.slopes[6 * i + read] = 1;
    }
  }
  std::vector<Number> measured;
  if constexpr (isSloped)
    measured = condition.relation->measureSlopes(seen, side);
  else
    measured = condition.relation->measure(seen, side);
  for (Number& one : measured) {
    using solver::ValueOf;
    double off = ValueOf(one) - condition.value;
    if (condition.relation->value == Relation::Angle) off = std::remainder(off, QOR2PI);
    if constexpr (isSloped)
      one.value = off;
    else
      one = off;
  }
  return measured;
}
}  // namespace neighbours
