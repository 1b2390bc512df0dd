#pragma once
#include <algorithm>
#include <vector>

namespace neighbours {
// Of some that are enough for something, as few as still are: leaves out each one without which the others do, the
// first ones first. Mostly few are needed, so it tries to leave out more and more of them together.
template <class One, class Test>
std::vector<One> ListNeeded(const std::vector<One>& some, const Test& areEnough) {
  std::vector<One> needed;
  auto canStartAt = [&](auto first) {
    std::vector<One> left = needed;
    left.insert(left.end(), first, some.end());
    return areEnough(left);
  };
  for (auto first = some.begin(); first != some.end(); ++first) {
    std::ptrdiff_t step = 1;
    for (; step <= some.end() - first && canStartAt(first + step); step *= 2) first += step;
    while (step /= 2)
      if (step <= some.end() - first && canStartAt(first + step)) first += step;
    if (first == some.end()) break;
    needed.push_back(*first);
  }
  return needed;
}
}  // namespace neighbours
