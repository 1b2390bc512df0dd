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

struct ThriftyStep {
  Sum step;                     // of the unknowns
  std::vector<bool> untouched;  // the concerns that it leaves as they are
};

// Of all steps that reach the aims, the one by which the concerns change least, each by its own way times its weight.
// As ways add up and not their squares, it changes a few of them rather than a bit of each. Without any step that does,
// nothing is untouched.
ThriftyStep FindThriftyStep(const std::vector<Aim>& aims, const std::vector<Concern>& concerns);
}  // namespace solver
