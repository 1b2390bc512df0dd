// Which conditions are to blame where not all can hold.
#include "neighbours/sketch/settling/Solving.h"

#include <algorithm>
#include <cmath>

#include "neighbours/sketch/settling/Directions.h"
#include "neighbours/sketch/settling/needed.h"

namespace neighbours {
// Conditions with their directions.
using Determining = std::vector<std::pair<int, Numbers>>;

// Of those that determine a direction, as few as do.
static std::vector<int> FindDetermining(Determining all, const Numbers& direction) {
  std::ranges::reverse(all);  // the last ones are left out first
  const Determining needed = ListNeeded(all, [&](const Determining& some) {
    Directions known;
    for (auto& [condition, one] : some) known.Add(one, Determined);
    return LengthOf(known.Beyond(direction)) < Determined;
  });
  std::vector<int> conditions;
  for (auto& [condition, one] : needed) conditions.push_back(condition);
  return conditions;
}

static std::vector<int> Sorted(std::vector<int> conditions) {
  std::ranges::sort(conditions);
  conditions.erase(std::unique(conditions.begin(), conditions.end()), conditions.end());
  return conditions;
}

// A condition that changed and those that determine it already, as few as do. All, when none is.
std::vector<int> Solving::FindCore() {
  picture.numbers = start;
  ChooseSides();
  std::ranges::stable_partition(rows, [&](const Row& row) { return Off(row) <= Unchanged * size; });
  Directions known;
  Determining determining;
  std::vector<int> core;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    Numbers direction = DirectionOf(row, measure);
    if (!core.empty()) return;
    if (known.Add(direction, Determined)) {
      determining.emplace_back(row.condition, direction);
      return;
    }
    if (Off(row) <= Unchanged * size) return;
    core = FindDetermining(determining, direction);
    core.push_back(row.condition);
  });
  return core.empty() ? conditions : Sorted(core);
}

// The conditions that determine the size of what vanishes, as few as do.
std::vector<int> Solving::FindShrinking() {
  picture.numbers = start;
  ChooseSides();
  const Numbers direction = squeezed.empty() ? GrowthOf(vanished) : GrowthOf(squeezed);
  Determining determining;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    determining.emplace_back(row.condition, DirectionOf(row, measure));
  });
  return Sorted(FindDetermining(determining, direction));
}
}  // namespace neighbours
