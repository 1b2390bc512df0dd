#pragma once
// The kinds of constraints that a sketch understands.
#include <array>

#include "neighbours/sketch/settling/Drawn.h"
#include "solver/vectors.h"
#include "system/text.h"

namespace neighbours {
using Numbers = std::vector<double>;

// A number and how it changes with the six numbers of each of three elements.
using Sloped = solver::Sloped<18>;

// An element as constraints see it, in numbers with or without slopes.
template <class Number>
struct Seen {
  using Vector = solver::Vector<Number>;

  explicit operator bool() const { return shape != Drawn::Nothing; }

  bool IsRound() const { return shape == Drawn::Circle || shape == Drawn::Arc; }

  Vector At(int i) const { return {numbers[std::size_t(2 * i)], numbers[std::size_t(2 * i) + 1], 0}; }

  Drawn::Shape shape = Drawn::Nothing;
  std::array<Number, 6> numbers{};
};

template <class Number>
using Three = std::array<Seen<Number>, 3>;  // elements may be missing from the end

struct Relation {
  int type;          // a QOR2DCstType
  const char* name;  // late type of its start-up in the feature catalog

  enum Value { None, Length, Angle } value;

  // How many elements people choose for it. A line after them is a direction of the axis: lengths and distances can be
  // measured along one, and horizontal and vertical lines run along theirs.
  int chosen;

  // The constraint holds when each of these is equal to its value, or 0 when it has none. Many can hold on either side,
  // 1 or -1: to the left or right of a line, in one or the other direction, outside or inside. Nothing: the elements
  // cannot be related in this way.
  template <class Number>
  using Measures = std::vector<Number> (*)(const Three<Number>&, int side);

  Measures<double> measure;
  Measures<Sloped> measureSlopes;

  // What is special about a type, all together. Whoever settles a drawing asks for this and never for the type.
  enum Trait {
    Directs = 1,      // lines, to each other or to the axis
    Aligns = 2,       // two lines: they run along each other, and the ends of one are measured from the other
    HasTwoSides = 4,  // of a line something can lie on either one, and change places
    Turns = 8,        // what is off by it is an angle
    Lays = 16,        // one element on the other one
    KeepsApart = 32,  // two elements, on the side where they are
    SizesRound = 64,  // a round curve
    Mirrors = 128     // one element across the third one, to the other one
  };

  int traits = 0;

  // The same as distances, where people would see nothing of what the measures still tell. Null: these are enough.
  Measures<double> measureGaps = nullptr;

  const Relation* whileItHolds = nullptr;  // takes its place then; null: it stands as it is

  // On the side where the elements lie.
  Numbers Measure(const Drawn& first, const Drawn& second, const Drawn& third) const;

  bool IsMet(const Drawn& first, const Drawn& second, const Drawn& third, double value) const;  // as people see it

  int SideOf(const Drawn& first, const Drawn& second, const Drawn& third) const;  // 0 where both are as good

  // The element stays where it is; that is no matter of measures.
  bool Fixes() const { return !measure; }

  bool Has(int trait) const { return traits & trait; }

  bool Suits(const Drawn& first, const Drawn& second, const Drawn& third) const;
  // One of the elements is an endless line, which is drawn with ends: whether it does not matter where these are.
  bool SuitsEndless(std::array<Drawn, 3> elements, std::size_t line) const;
};

// Lines that run parallel or at right angles already. These measures have no end where one of them has no length, so
// its ends can pass each other.
extern const Relation StaysParallel, StaysPerpendicular;
extern const Relation StaysLevel, StaysUpright;  // one line, or the ends of an arc
extern const Relation StaysAsHigh, StaysAbove;   // two starts of lines, or centres
extern const Relation StaysAsLarge;              // two round curves
extern const Relation ArcIsRound;                // both ends lie equally far from its centre
extern const Relation HasArrived;  // the first element lies in the place of the second one, which has the same shape

const std::vector<Relation>& Relations();  // the ones people mostly want first
const Relation* FindRelation(int type);    // null when a sketch does not know it
const Relation* FindRelation(const QORUnicodeString& name);
}  // namespace neighbours
