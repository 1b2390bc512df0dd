#pragma once
// The kinds of constraints that a sketch understands.
#include "neighbours/sketch/Drawn.h"

namespace neighbours {
using Numbers = std::vector<double>;

struct Relation {
  int type;          // a QOR2DCstType
  const char* name;  // late type of its start-up in the feature catalog

  enum Value { None, Length, Angle } value;

  // How many elements people choose for it. A line after them is a direction of the axis: lengths and distances can be
  // measured along one, and horizontal and vertical lines run along theirs.
  int chosen;

  // The constraint holds when each of these is equal to its value, or 0 when it has none. Nothing: the elements cannot
  // be related in this way. Elements may be missing from the end.
  Numbers (*measure)(const Drawn& first, const Drawn& second, const Drawn& third);

  // The element stays where it is; that is no matter of measures.
  bool Holds() const { return !measure; }

  bool Suits(const Drawn& first, const Drawn& second, const Drawn& third) const;
};

const std::vector<Relation>& Relations();  // the ones people mostly want first
const Relation* FindRelation(int type);    // null when a sketch does not know it
const Relation* FindRelation(const QORUnicodeString& name);
}  // namespace neighbours
