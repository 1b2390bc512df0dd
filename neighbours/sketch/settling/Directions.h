#pragma once
// In which directions a drawing can move: lists with a number for each unknown.
#include <vector>

#include "neighbours/sketch/settling/Relation.h"

namespace neighbours {
double LengthOf(const Numbers& direction);

// Directions at right angles to each other.
class Directions {
 public:
  // What none of them has in common with it.
  Numbers Beyond(Numbers direction) const;

  // Answers whether that much of it is new.
  bool Add(const Numbers& direction, double least);

 private:
  struct Part {
    std::size_t unknown;
    double share;
  };

  std::vector<std::vector<Part>> known;  // without zeros: most have little in common
};
}  // namespace neighbours
