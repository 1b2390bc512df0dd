#include "neighbours/sketch/place/Footing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <span>

#include "NumKit/QORMathBox.h"
#include "features/stored_values.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/place/position.h"

namespace neighbours {
// No start-up declares this attribute, so earlier versions of the program open documents that have it.
static constexpr const char* Kept = "Stands";

namespace {
// From where to where the shape reached at some time, and where the sketch stood then. Both are seen from the place of
// the sketch now, so whatever else moves that disturbs nothing.
struct Stand {
  QORCrvLimits reach;
  double place = 0;
};

// The elements between which it stands, by their places in the drawing of the shape; -1 where the end of all counts.
using Sides = std::array<int, 2>;

struct Known {
  Sides sides{-1, -1};
  std::vector<Stand> stands;  // with the last value, before that and so on; at last as it was drawn
};

// With three former ones, both values that move a shape can be corrected once. More would fit by chance.
constexpr std::size_t Remembered = 5, NumbersOfKnown = 2 + 3 * Remembered;

QORCrvLimits SeenFrom(double place, const QORCrvLimits& reach) { return {reach.low - place, reach.high - place}; }

bool IsSame(const QORCrvLimits& one, const QORCrvLimits& other) {
  return std::abs(one.low - other.low) < Joined && std::abs(one.high - other.high) < Joined;
}

// Whether something of that half width stands within the shape.
bool Contains(const QORCrvLimits& reach, double place, double half) {
  return reach.low < place - half + Joined && reach.high > place + half - Joined;
}

// As far as both sides went.
double WayOfBoth(const QORCrvLimits& before, const QORCrvLimits& now) {
  const auto [least, most] = std::minmax({now.low - before.low, now.high - before.high});
  return std::clamp(0., least, most);
}

// People type one value after the other. Where both sides have gone as far since then, these belong together: the shape
// was moved, and the sketch with it, or got other margins around the sketch.
std::optional<double> PlaceByPair(const Stand& former, const QORCrvLimits& now) {
  const double low = now.low - former.reach.low, high = now.high - former.reach.high;
  if (std::abs(low) < Joined) return {};
  if (std::abs(low - high) < Joined) return former.place + low;
  return std::abs(low + high) < Joined ? std::optional(former.place) : std::nullopt;
}

// Where the sketch comes to stand, seen from where it stood. It usually goes that way, if that leads to a sound place.
double FindPlace(const std::vector<Stand>& stands, const QORCrvLimits& now, double usual,
                 const std::function<bool(double)>& isSound) {
  const Stand& drawn = stands.back();
  for (const Stand& former : std::span(stands).first(stands.size() - 1))
    if (const auto place = PlaceByPair(former, now); place && isSound(*place)) return *place;
  if (isSound(usual)) return usual;
  // One side after the other went away from it. Where just one comes so near that it cuts the sketch, that stays.
  return WayOfBoth(SeenFrom(drawn.place, drawn.reach), now);
}

double PlaceOf(const QORMathPoint2D& point, const QORMathVector2D& axis) { return (point - QORMathPoint2D()) * axis; }

QORCrvLimits ReachOf(const Footing::Shape& shape, const Sides& sides) {
  double low = HUGE_VAL, high = -HUGE_VAL;
  for (int i = 0; i < int(shape.drawing.size()); ++i) {
    const Drawn& drawn = shape.drawing[std::size_t(i)];
    for (int k = 0; k < int(drawn.numbers.size() / 2); ++k) {
      const double place = PlaceOf(drawn.At(k), shape.axis);
      if (sides[0] < 0 || sides[0] == i) low = std::min(low, place);
      if (sides[1] < 0 || sides[1] == i) high = std::max(high, place);
    }
  }
  return {low, high};
}

// On each side the nearest element that runs past all of what stands there, which reaches so far along the axis and
// across it. A slot between two holes of one sketch is no side of theirs.
Sides FindSides(const Footing::Shape& shape, const QORCrvLimits& own, const QORCrvLimits& across) {
  const QORMathVector2D aside(-shape.axis.GetY(), shape.axis.GetX());
  Sides sides{-1, -1};
  double low = -HUGE_VAL, high = HUGE_VAL;
  for (int i = 0; i < int(shape.drawing.size()); ++i) {
    const Drawn& drawn = shape.drawing[std::size_t(i)];
    if (drawn.shape != Drawn::Line && drawn.shape != Drawn::Arc) continue;
    const int last = int(drawn.numbers.size() / 2) - 1;
    const QORMathPoint2D start = drawn.At(last - 1), end = drawn.At(last);
    const double from = PlaceOf(start, aside), to = PlaceOf(end, aside);
    if (std::min(from, to) > across.low - Joined || std::max(from, to) < across.high + Joined) continue;
    const double ratio = ((across.low + across.high) / 2 - from) / (to - from);
    const double place = PlaceOf(start + ratio * (end - start), shape.axis);
    if (place < own.low + Joined && place > low) low = place, sides[0] = i;
    if (place > own.high - Joined && place < high) high = place, sides[1] = i;
  }
  return sides;
}

Known Read(const std::vector<double>& numbers, int number) {
  Known known;
  std::size_t at = NumbersOfKnown * std::size_t(number);
  if (at + NumbersOfKnown > numbers.size()) return known;
  for (int& side : known.sides) side = int(numbers[at++]);
  for (; known.stands.size() < Remembered; at += 3)
    known.stands.push_back({{numbers[at], numbers[at + 1]}, numbers[at + 2]});
  return known;
}

void Write(const Known& known, int number, std::vector<double>& numbers) {
  std::size_t at = NumbersOfKnown * std::size_t(number);
  numbers.resize(std::max(numbers.size(), at + NumbersOfKnown));
  for (int side : known.sides) numbers[at++] = side;
  for (const auto& [reach, place] : known.stands)
    for (double one : {reach.low, reach.high, place}) numbers[at++] = one;
}
}  // namespace

QORCrvLimits Footing::FindExtent(const QORMathVector& direction) const {
  const QORMathBox extent = ExtentOfDrawing(sketch);
  std::vector<double> places;
  for (double x : {extent.GetStartPoint().GetX(), extent.GetEndPoint().GetX()})
    for (double y : {extent.GetStartPoint().GetY(), extent.GetEndPoint().GetY()})
      places.push_back((frame * QORMathPoint(x, y, 0) - QORMathO) * direction);
  const auto [low, high] = std::ranges::minmax(places);
  return {low, high};
}

double Footing::Follow(int number, const QORMathVector& direction, const Shape& before, const Shape& now,
                       const std::optional<double>& way) const {
  const QORCrvLimits own = FindExtent(direction), across = FindExtent(QORMathK ^ direction);
  const double middle = (own.low + own.high) / 2, half = (own.high - own.low) / 2;
  const QORISpecObject_var keeper = AxisOf(sketch);
  std::vector<double> numbers = qor::ReadNumbers(keeper->GetAttribute(Kept));
  Known known = Read(numbers, number);
  auto& [sides, stands] = known;
  auto isKnown = [&] {
    return !stands.empty() && IsSame(stands.front().reach, SeenFrom(middle, ReachOf(before, sides)));
  };
  if (!isKnown()) sides = FindSides(before, own, across);  // elements may have gone
  if (!isKnown()) stands.assign(Remembered, {SeenFrom(middle, ReachOf(before, sides))});
  const QORCrvLimits from = stands.front().reach, to = SeenFrom(middle, ReachOf(now, sides));
  if (IsSame(from, to)) return 0;
  if (IsSame(from, SeenFrom(to.low - from.low, to))) return to.low - from.low;  // and all that is remembered with it

  // What was drawn within the shape is in the air elsewhere, also where it lay so for a moment.
  const bool wasInside = Contains(stands.back().reach, stands.back().place, half);
  auto isSound = [&](double place) { return !wasInside || Contains(to, place, half); };
  auto isBackAt = [&](const Stand& former) { return IsSame(former.reach, to) && isSound(former.place); };
  const auto same = std::ranges::find_if(stands, isBackAt);
  const bool isBack = same != stands.end();
  const double gone = isBack ? same->place : FindPlace(stands, to, way.value_or(WayOfBoth(from, to)), isSound);
  if (isBack) {
    stands.erase(stands.begin(), same);  // what was tried in between is forgotten
  } else {
    stands.insert(stands.begin(), {to, gone});
    stands.erase(stands.end() - 2);
  }
  stands.resize(Remembered, stands.back());
  for (auto& [reach, place] : stands) reach = SeenFrom(gone, reach), place -= gone;
  Write(known, number, numbers);
  qor::WriteNumbers(keeper->AddAttribute(Kept, tk_list, tk_double, sp_NEUTRAL), numbers);
  return gone;
}

void Footing::Forget(const QORISpecObject_var& axis) {
  if (const QORISpecAttribute_var kept = axis->GetAttribute(Kept)) kept->ClearValue();
}
}  // namespace neighbours
