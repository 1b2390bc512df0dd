#include "neighbours/sketch/place/Footing.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "NumKit/QORMathBox.h"
#include "features/stored_values.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/place/position.h"

namespace neighbours {
// No start-up declares this attribute, so earlier versions of the program open documents that have it.
static constexpr const char* Kept = "Footing";

namespace {
// From where to where the shape reached, seen from the middle of what stands there: when that was drawn, before the
// last value, and with it.
enum Time { AsDrawn, Earlier, Last, Times };

using Known = std::array<QORCrvLimits, Times>;

double SizeOf(const QORCrvLimits& reach) { return reach.high - reach.low; }

QORCrvLimits SeenFrom(double place, const QORCrvLimits& reach) { return {reach.low - place, reach.high - place}; }

bool IsSame(const QORCrvLimits& one, const QORCrvLimits& other) {
  return std::abs(one.low - other.low) < Joined && std::abs(one.high - other.high) < Joined;
}

bool Contains(const QORCrvLimits& reach, double half) {
  return reach.low < Joined - half && reach.high > half - Joined;
}

Known Read(const std::vector<double>& numbers, int number) {
  Known known;
  for (std::size_t i = 0, at = known.size() * std::size_t(2 * number); i < known.size(); ++i, at += 2)
    if (at + 1 < numbers.size()) known[i] = {numbers[at], numbers[at + 1]};
  return known;
}

void Write(const Known& known, int number, std::vector<double>& numbers) {
  std::size_t at = known.size() * std::size_t(2 * number);
  numbers.resize(std::max(numbers.size(), at + 2 * known.size()));
  for (const QORCrvLimits& reach : known) numbers[at++] = reach.low, numbers[at++] = reach.high;
}
}  // namespace

double WayOfBoth(const QORCrvLimits& before, const QORCrvLimits& now) {
  const auto [least, most] = std::minmax({now.low - before.low, now.high - before.high});
  return std::clamp(0., least, most);
}

QORCrvLimits Footing::FindReach(const QORMathVector& direction) const {
  const QORMathBox extent = ExtentOfDrawing(sketch);
  std::vector<double> places;
  for (double x : {extent.GetStartPoint().GetX(), extent.GetEndPoint().GetX()})
    for (double y : {extent.GetStartPoint().GetY(), extent.GetEndPoint().GetY()})
      places.push_back((frame * QORMathPoint(x, y, 0) - QORMathO) * direction);
  const auto [low, high] = std::ranges::minmax(places);
  return {low, high};
}

double Footing::Follow(int number, const QORMathVector& direction, const Change& shape) const {
  if (IsSame(shape.before, shape.now)) return 0;
  const QORCrvLimits own = FindReach(direction);
  const double middle = (own.low + own.high) / 2, half = SizeOf(own) / 2;
  const QORCrvLimits before = SeenFrom(middle, shape.before), now = SeenFrom(middle, shape.now);
  const QORISpecAttribute_var kept = AxisOf(sketch)->AddAttribute(Kept, tk_list, tk_double, sp_NEUTRAL);
  std::vector<double> numbers = qor::ReadNumbers(kept);
  Known known = Read(numbers, number);
  if (!IsSame(known[Last], before)) known.fill(before);

  double way = shape.way;
  const auto same = std::ranges::find_if(
      known, [&](const QORCrvLimits& reach) { return std::abs(SizeOf(reach) - SizeOf(now)) < Joined; });
  if (same != known.end())
    way = now.low - same->low;
  else if (Contains(known[AsDrawn], half) && !Contains(SeenFrom(way, now), half))
    way = WayOfBoth(known[AsDrawn], now);  // one side after the other went away from there

  known[Earlier] = before;
  known[Last] = SeenFrom(way, now);
  Write(known, number, numbers);
  qor::WriteNumbers(kept, numbers);
  return way;
}

void Footing::Forget(const QORISpecObject_var& axis) {
  if (const QORISpecAttribute_var kept = axis->GetAttribute(Kept)) kept->ClearValue();
}
}  // namespace neighbours
