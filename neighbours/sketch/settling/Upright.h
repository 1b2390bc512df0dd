#pragma once
// An outline that was drawn at an angle follows its dimensions as the same outline along the axes does. So it is
// settled where it lies along them.
#include <set>

#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
// The angle at which a drawing lies as a whole, to the nearer axis: fewest places are left along both when it is turned
// back by that. 0 where much lies along the axes already.
double FindLeaning(const std::vector<Drawn>& drawing);

// As long as it lives, the picture is turned back by that angle, and what was typed along the axes lies along them.
class Upright {
 public:
  Upright(Picture& picture, double leaning);
  ~Upright();

 private:
  void Turn(double by);
  void Straighten();
  void LeaveUntouched();

  Picture& picture;
  const Picture before;
  const double leaning;
  std::set<int> points;   // the place of the first number of each
  std::size_t known = 0;  // so many elements have theirs there
};
}  // namespace neighbours
