#pragma once
// What new values cost the rest of a drawing. Of two drawings with the same values, people expect the cheaper one.
#include <compare>

#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
// What stands first counts most.
struct Price {
  int mishaps = 0;  // by their weight
  int left = 0;     // outlines that came out of others
  int leaning = 0;  // lines that ran along an axis of the sketch
  int astray = 0;   // numbers of places that lay on such an axis, and left it
  int moved = 0;    // numbers of any place

  auto operator<=>(const Price&) const = default;

  bool IsHigh() const { return mishaps || left || leaning || astray; }
};

Price PriceOf(const Picture& before, const Picture& now);
}  // namespace neighbours
