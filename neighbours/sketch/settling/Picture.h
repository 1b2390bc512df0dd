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

  // What has to do with each other, by all that is drawn or asked between.
  struct Family {
    std::vector<int> conditions, elements;
  };

  Numbers numbers;
  std::vector<bool> isHeld;  // for each number
  std::vector<Element> elements;
  std::vector<Condition> conditions;
  std::set<int> drawn = {};                      // elements that people drew: all others are part of the axis, or
  std::map<int, Drawn> edges = {};               // edges of the solid, with the places where the drawing knew them last
  std::set<int> led = {};                        // elements that come from their old places to where they are held
  std::set<int> laying = {};                     // conditions that lay one element on the other one for the first time
  std::map<int, QORMathVector2D> headings = {};  // by condition: from one place to the other, before they became one
  std::vector<int> profile = {};                 // elements whose outlines go on lying to each other as they do
  int turningAxis = -1;                          // about which a shape of it turns

  Drawn Look(int element) const;  // nothing for -1
  bool IsLine(int element) const;
  bool IsHeld(int element) const;  // all of it
  bool Holds(const Condition& condition) const;
  bool HoldsAsIn(const Picture& there) const;    // all of them, and what is held lies where it does there
  bool KeepsHeldOf(const Picture& there) const;  // only that
  std::vector<Drawn> Seen() const;               // what people drew
  std::vector<int> ListRemembered() const;       // that and the edges: whose places make a former drawing
  Numbers Measure(const Condition& condition) const;
  std::vector<Slant> MeasureSlopes(const Condition& condition) const;  // on its side, or where less is off
  int NearerSide(Condition condition) const;
  int Add(const Drawn& drawn);      // answers the element, which shares no corner
  int AddHeld(const Drawn& drawn);  // the same for one that stays
  std::vector<Family> Families() const;
  std::vector<std::vector<int>> Groups() const;  // of conditions that have something in common to move

  std::vector<int> FreePlacesOf(int element) const;  // of numbers that may change

 private:
  std::vector<std::vector<int>> ListConcerned() const;  // by each condition
};
}  // namespace neighbours
