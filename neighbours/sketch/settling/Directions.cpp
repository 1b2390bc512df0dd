#include "neighbours/sketch/settling/Directions.h"

#include <cmath>
#include <numeric>

namespace neighbours {
double LengthOf(const Numbers& direction) {
  return std::sqrt(std::inner_product(direction.begin(), direction.end(), direction.begin(), 0.0));
}

Numbers Directions::Beyond(Numbers direction) const {
  for (int round = 0; round < 2; ++round)  // the second one takes out what rounding left
    for (auto& one : known) {
      double common = 0;
      for (auto& [unknown, share] : one) common += share * direction[unknown];
      if (common == 0) continue;
      for (auto& [unknown, share] : one) direction[unknown] -= common * share;
    }
  return direction;
}

bool Directions::Add(const Numbers& direction, double least) {
  Numbers beyond = Beyond(direction);
  double length = LengthOf(beyond);
  if (length < least) return false;
  auto& parts = known.emplace_back();
  for (std::size_t i = 0; i < beyond.size(); ++i)
    if (beyond[i] != 0) parts.push_back({i, beyond[i] / length});
  return true;
}
}  // namespace neighbours
