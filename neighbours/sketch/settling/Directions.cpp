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
      double common = std::inner_product(one.begin(), one.end(), direction.begin(), 0.0);
      for (std::size_t i = 0; i < one.size(); ++i) direction[i] -= common * one[i];
    }
  return direction;
}

bool Directions::Add(const Numbers& direction, double least) {
  Numbers beyond = Beyond(direction);
  double length = LengthOf(beyond);
  if (length < least) return false;
  for (double& number : beyond) number /= length;
  known.push_back(beyond);
  return true;
}
}  // namespace neighbours
