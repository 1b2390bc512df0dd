#include "neighbours/sketch/feature/FormerDrawings.h"

#include <algorithm>
#include <cmath>

#include "features/QORIDescendants.h"
#include "features/stored_values.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "neighbours/sketch/feature/settle_sketch.h"

namespace neighbours {
namespace {
constexpr const char* Former = "FormerDrawings";

// People correct what they typed a moment ago. A large drawing remembers less, so that its file stays small.
constexpr std::size_t Most = 10, MostNumbers = 5000;

bool AreEqual(const std::vector<double>& some, const std::vector<double>& others) {
  return std::ranges::equal(some, others, [](double a, double b) { return std::abs(a - b) < Joined; });
}

// With one of its constraints of today.
bool WasSolved(const QORISpecObject_var& sketch) {
  return std::ranges::any_of(qor::ChildrenOf(sketch, QORI2DConstraint::ClassName()), [&](auto& constraint) {
    return constraint->GetUpdateStamp() && constraint->IsOlderThan(sketch);
  });
}
}  // namespace

// The number of constraints comes first, then one drawing after the other. Documents may come from a time when none was
// remembered: the last one is known all the same.
FormerDrawings::FormerDrawings(const QORISpecObject_var& sketch, int constraints, const std::vector<double>& now)
    : sketch(sketch), constraints(constraints) {
  const QORISpecAttribute_var known = sketch->GetAttribute(Former);
  if (!known && WasSolved(sketch)) drawings = {now};
  const std::vector<double> stored = qor::ReadNumbers(known);
  if (stored.empty() || now.empty() || stored[0] > constraints || (stored.size() - 1) % now.size()) return;
  for (auto one = stored.begin() + 1; one != stored.end(); one += std::ptrdiff_t(now.size()))
    drawings.emplace_back(one, one + std::ptrdiff_t(now.size()));
  if (!drawings.empty() && !AreEqual(drawings.back(), now)) drawings.clear();
}

void FormerDrawings::Forget(const QORISpecObject_var& sketch) {
  if (const QORISpecAttribute_var stored = sketch->GetAttribute(Former)) qor::WriteNumbers(stored, {});
}

void FormerDrawings::Remember(const std::vector<double>& drawing) {
  drawings.erase(std::ranges::find_if(drawings, [&](auto& one) { return AreEqual(one, drawing); }), drawings.end());
  drawings.push_back(drawing);  // one that came back has no more after it
  const std::size_t most = std::min(Most, 1 + MostNumbers / (drawing.size() + 1));
  if (drawings.size() > most) drawings.erase(drawings.begin(), drawings.end() - std::ptrdiff_t(most));
  std::vector<double> stored = {double(constraints)};
  for (auto& one : drawings) stored.insert(stored.end(), one.begin(), one.end());
  const QORISpecAttribute_var list = sketch->AddAttribute(Former, tk_list, tk_double, sp_NEUTRAL);
  if (qor::ReadNumbers(list) != stored) qor::WriteNumbers(list, stored);
}
}  // namespace neighbours
