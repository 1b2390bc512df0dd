#pragma once
// The way back to a former drawing: to one that fits again, or from one that led better.
#include <functional>

#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
class WayBack {
 public:
  using Settle = std::function<Clash()>;

  WayBack(Picture& picture, const std::vector<Numbers>& former) : picture(picture), former(former) {}

  // To the last drawing in which all constraints hold as they are now, and what is fixed lies where it is. Tells by
  // which ones it came there.
  bool Return(const std::function<void()>& pass);

  // Of several values that have to follow each other, the first one may pull a drawing askew. The last one then finds
  // it as it was before, with all new values at once.
  void Mend(const Settle& settle);

  // While only some of several new values are typed, a line may have to vanish, and something takes its other side. The
  // last one then finds the drawing as it was before, with all new values at once.
  bool TakeSidesAgain(const Settle& settle);

  // The first drawing that is known tells which side is the right one. What left it for once must not become that when
  // the ones before are forgotten.
  bool HasLeftSidesOf(const Numbers& one) const { return HasLeftSides(With(one), picture); }

  Picture With(const Numbers& one) const;

 private:
  static bool HasLeftSides(const Picture& before, const Picture& now);

  Picture& picture;
  const std::vector<Numbers>& former;
};
}  // namespace neighbours
