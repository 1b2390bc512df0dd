#pragma once
// Tells what can stay as it is when something has to change.
#include <map>
#include <vector>

namespace solver {
using Sum = std::map<int, double>;  // of unknowns, each times its factor

struct Aim {
  Sum sum;
  double value;
};

struct Concern {
  double weight;
  std::vector<Sum> sums;  // that stay or change together
};

// Of all steps that reach the aims there is one by which the concerns change least, each by its own way times its
// weight. As ways add up and not their squares, it changes a few of them rather than a bit of each. Answers which ones
// it leaves as they are; none when there is no such step.
std::vector<bool> FindUntouched(const std::vector<Aim>& aims, const std::vector<Concern>& concerns);
}  // namespace solver
