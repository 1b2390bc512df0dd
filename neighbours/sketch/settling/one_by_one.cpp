#include "neighbours/sketch/settling/one_by_one.h"

#include <deque>

#include "neighbours/sketch/settling/mishaps.h"

namespace neighbours {
namespace {
class OneByOne {
 public:
  OneByOne(const Picture& start, const Settle& settle);

  bool Run();

  Picture reached;  // with the values that hold so far

 private:
  bool Goes(int condition, double value);
  bool GoesInStages(int condition, double value);
  bool Reaches(int condition);

  const Picture& start;
  const Settle& settle;
  std::deque<int> waiting;  // conditions whose new value is still to come
};

OneByOne::OneByOne(const Picture& start, const Settle& settle) : reached(start), start(start), settle(settle) {
  const Picture former = start.WithFormerEdges();
  for (int i = 0; i < int(start.conditions.size()); ++i) {
    Picture::Condition& condition = reached.conditions[std::size_t(i)];
    if (condition.relation->value == Relation::None || former.Holds(condition)) continue;
    condition.value = former.Measure(condition)[0];
    waiting.push_back(i);
  }
}

// What is asked without a value comes first. A value that cannot be reached yet waits for the others. When all that
// wait were missed in a row, none of them will be reached.
bool OneByOne::Run() {
  if (reached.AsksForChange() && !settle(reached)) return false;
  for (std::size_t missed = 0; !waiting.empty();) {
    const int condition = waiting.front();
    waiting.pop_front();
    if (Reaches(condition)) {
      missed = 0;
      continue;
    }
    waiting.push_back(condition);
    if (++missed == waiting.size()) return false;
  }
  return true;
}

bool OneByOne::Goes(int condition, double value) {
  Picture next = reached;
  next.conditions[std::size_t(condition)].value = value;
  for (auto& [edge, before] : next.edges) before = next.Look(edge);  // these have arrived
  if (!settle(next)) return false;
  reached = next;
  return true;
}

// What is drawn in a figure does not go along with it here: it would do so in some of the stages only.
bool OneByOne::GoesInStages(int condition, double value) {
  constexpr int Stages = 4;
  const double from = reached.conditions[std::size_t(condition)].value;
  reached.isStage = true;
  for (int stage = 1; stage <= Stages; ++stage)
    if (!Goes(condition, from + (value - from) * stage / Stages)) return false;
  reached.isStage = false;
  return true;
}

// One step may be too far, as for a window which has to push the sides of its plate.
bool OneByOne::Reaches(int condition) {
  const double value = start.conditions[std::size_t(condition)].value;
  const Picture before = reached;
  const bool isReached = Goes(condition, value);
  if (isReached && !FindMishaps(before, reached).IsWorseThan({})) return true;
  const Picture there = std::exchange(reached, before);
  if (GoesInStages(condition, value)) return true;
  reached = there;
  return isReached;
}
}  // namespace

std::optional<Picture> SettleOneByOne(const Picture& start, const Settle& settle) {
  OneByOne values(start, settle);
  if (!values.Run()) return std::nullopt;
  return values.reached;
}
}  // namespace neighbours
