#pragma once
#include <vector>

#include "neighbours/sketch/settling/solve.h"

namespace neighbours {
// Looks for conditions that cannot all hold, and for none beside them. A drawing in which some hold proves for good
// that these can; that there is none is only known from a long search. So all drawings that were found are remembered.
class Contradiction {
 public:
  Contradiction(Picture& picture, const std::vector<int>& all) : picture(picture), all(all), start(picture.numbers) {}

  Clash Find(const std::vector<int>& core);

 private:
  struct Found {
    Numbers numbers;
    std::vector<int> broken;  // the conditions that do not hold there
    bool isInsideOut;
  };

  static constexpr int Long = 30;  // attempts

  std::vector<int> WithArcs(std::vector<int> some) const;
  const Found* Known(const std::vector<int>& some) const;
  bool CanHold(const std::vector<int>& some, int attempts);
  bool Remember(const std::vector<int>& some, bool isInsideOut);
  bool CanSolve(const std::vector<int>& some);
  std::vector<int> Shrink(const std::vector<int>& some, int attempts);

  Picture& picture;
  const std::vector<int>& all;
  const Numbers start;
  std::vector<Found> known;
  int vanished = -1;
  bool mayBeInsideOut = true;
};
}  // namespace neighbours
