#pragma once
// Numbers as the graphs of the Delete command answer them.
#include <algorithm>
#include <unordered_set>
#include <vector>

// A new array for the caller, null when there are none.
inline void QORMcoGiveNumbers(const std::vector<int>& numbers, int*& result, int& count) {
  count = int(numbers.size());
  result = count ? new int[count] : nullptr;
  std::ranges::copy(numbers, result);
}

// Each once, in the order in which they came.
inline std::vector<int> QORMcoOnce(const std::vector<int>& numbers) {
  std::unordered_set<int> seen;
  std::vector<int> kept;
  for (int number : numbers)
    if (seen.insert(number).second) kept.push_back(number);
  return kept;
}
