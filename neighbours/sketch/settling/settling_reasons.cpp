// Which conditions are to blame where not all can hold.
#include "neighbours/sketch/settling/Settling.h"

#include <algorithm>
#include <cmath>

#include "neighbours/sketch/settling/Directions.h"

namespace neighbours {
namespace {
// Conditions whose directions settle something.
struct Settlers {
  std::vector<std::pair<int, Numbers>> all;  // by condition

  // Leaves out each one without which the others still do.
  std::vector<int> Find(const Numbers& direction) {
    for (std::size_t left = all.size(); left-- > 0;) {
      Directions others;
      for (std::size_t i = 0; i < all.size(); ++i)
        if (i != left) others.Add(all[i].second, Settled);
      if (LengthOf(others.Beyond(direction)) < Settled) all.erase(all.begin() + std::ptrdiff_t(left));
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

// A condition that changed and those that settle it already, as few as do. All, when none is settled.
std::vector<int> Settling::FindCore() {
  picture.numbers = start;
  ChooseSides();
  std::ranges::stable_partition(rows, [&](const Row& row) { return Off(row) <= Unchanged * size; });
  Directions known;
  Settlers settlers;
  std::vector<int> core;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    Numbers direction = DirectionOf(row, measure);
    if (!core.empty()) return;
    if (known.Add(direction, Settled)) {
      settlers.all.emplace_back(row.condition, direction);
      return;
    }
    if (Off(row) <= Unchanged * size) return;
    core = settlers.Find(direction);
    core.push_back(row.condition);
  });
  return core.empty() ? conditions : Sorted(core);
}

// The conditions that settle the size of what vanishes, as few as do.
std::vector<int> Settling::FindShrinking() {
  picture.numbers = start;
  ChooseSides();
  const Numbers direction = squeezed.empty() ? GrowthOf(vanished) : GrowthOf(squeezed);
  Settlers settlers;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    settlers.all.emplace_back(row.condition, DirectionOf(row, measure));
  });
  return Sorted(settlers.Find(direction));
}
}  // namespace neighbours
