// Which conditions are to blame where not all can hold.
#include "neighbours/sketch/settling/Solving.h"

#include <algorithm>
#include <cmath>

#include "neighbours/sketch/settling/Directions.h"

namespace neighbours {
namespace {
// Conditions whose directions determine something.
struct Determining {
  std::vector<std::pair<int, Numbers>> all;  // by condition

  // Leaves out each one without which the others still do.
  std::vector<int> Find(const Numbers& direction) {
    for (std::size_t left = all.size(); left-- > 0;) {
      Directions others;
      for (std::size_t i = 0; i < all.size(); ++i)
        if (i != left) others.Add(all[i].second, Determined);
      if (LengthOf(others.Beyond(direction)) < Determined) all.erase(all.begin() + std::ptrdiff_t(left));
    }
    std::vector<int> conditions;
    for (auto& [condition, slope] : all) conditions.push_back(condition);
    return conditions;
  }
};
}  // namespace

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
      determining.all.emplace_back(row.condition, direction);
      return;
    }
    if (Off(row) <= Unchanged * size) return;
    core = determining.Find(direction);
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
    determining.all.emplace_back(row.condition, DirectionOf(row, measure));
  });
  return Sorted(determining.Find(direction));
}
}  // namespace neighbours
