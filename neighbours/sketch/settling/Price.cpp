#include "neighbours/sketch/settling/Price.h"

#include <cmath>

#include "neighbours/sketch/settling/mishaps.h"

namespace neighbours {
Price PriceOf(const Picture& before, const Picture& now) {
  const Mishaps mishaps = FindMishaps(before, now);
  Price price{mishaps.Weight(), int(mishaps.left.size())};
  for (int element : before.drawn) {
    const Drawn was = before.Look(element), is = now.Look(element);
    price.leaning += was.shape == Drawn::Line && was.IsStraight() && !is.IsStraight();
    for (std::size_t i = 0; i < was.numbers.size() / 2 * 2; ++i) {
      const bool hasMoved = std::abs(is.numbers[i] - was.numbers[i]) > Joined;
      price.astray += hasMoved && std::abs(was.numbers[i]) < Joined;
      price.moved += hasMoved;
    }
  }
  return price;
}
}  // namespace neighbours
