#include "neighbours/sketch/settling/turning.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "NumKit/QORMathConstants.h"
#include "NumKit/plane/QORMathBox2D.h"
#include "neighbours/sketch/settling/Figures.h"
#include "neighbours/sketch/settling/Whole.h"
#include "neighbours/sketch/settling/mishaps.h"
#include "solver/descent.h"

namespace neighbours {
namespace {
// Lines that lie on each other or keep a distance are parallel as well.
bool Directs(const Picture& picture, const Picture::Condition& condition) {
  auto& [relation, elements, value, side] = condition;
  return relation->Has(Relation::Directs) || (relation->Has(Relation::Aligns) && elements[2] < 0 &&
                                              picture.IsLine(elements[0]) && picture.IsLine(elements[1]));
}

// Of both elements, what can turn.
std::set<int> FindFree(const Picture& picture, const Picture::Condition& condition) {
  std::set<int> free;
  for (int element : {condition.elements[0], condition.elements[1]})
    if (element >= 0 && !picture.IsHeld(element)) free.insert(element);
  return free;
}

}  // namespace

bool AsksToTurn(const Picture& picture, const Picture::Condition& condition) {
  const Numbers drawn = picture.Measure(condition);
  if (!condition.relation->Has(Relation::Directs)) return std::abs(drawn.front() - drawn.back()) > Joined;
  if (condition.relation->value != Relation::Angle) return std::abs(drawn[0]) > Joined;
  return std::abs(std::cos(drawn[0]) - std::cos(condition.value)) > 1e-9;  // on either side
}

int ChooseTurning(const Picture& picture, const Picture::Condition& condition) {
  const int first = condition.elements[0], second = condition.elements[1];
  const std::set<int> free = FindFree(picture, condition);
  if (free.size() < 2) return free.empty() ? -1 : *free.begin();
  return picture.Look(second).IsStraight() && !picture.Look(first).IsStraight() ? first : second;
}

namespace {
// A part of the drawing that moves as one rigid thing.
class Body {
 public:
  Body(Picture& picture, int line, int base);  // from which its angle is measured

  bool Contains(int element) const { return elements.contains(element); }

  bool CanTurn() const;
  bool TurnsWith(int line, const Picture::Condition& condition) const;
  bool Turn();

  double Size() const { return std::max(1.0, extent.GetLow().DistanceTo(extent.GetHigh())); }

 private:
  bool LiesOn(int base, const QORMathPoint2D& corner) const;
  QORMathPoint2D FindPivot(int line, int base) const;
  void Join(int line);
  void TakeContentsAlong();
  std::set<int> SidesOf(int arc) const;
  std::set<int> FollowersOf(int line) const;

  Picture& picture;
  const Figures figures;
  const std::vector<int>& figure;  // that of the line
  std::set<int> elements;
  QORMathBox2D extent;  // of its corners and centres
  QORMathPoint2D pivot;
};

Body::Body(Picture& picture, int line, int base) : picture(picture), figures(picture), figure(figures.Around(line)) {
  Join(line);
  TakeContentsAlong();
  for (int element : elements) {
    const Drawn drawn = picture.Look(element);
    for (int i = 0; i < int(drawn.numbers.size()) / 2; ++i) extent.AddInside(drawn.At(i));
  }
  pivot = FindPivot(line, base);
}

bool Body::LiesOn(int base, const QORMathPoint2D& corner) const {
  const Drawn drawn = picture.Look(base);
  const QORMathVector2D along = drawn.Along();
  return std::abs((corner - drawn.At(0)) ^ along) < Joined * along.Norm();
}

// A corner that lies at the origin of the sketch stays there, and else one on the base, as the foot of a strut. Any
// other figure turns about its middle.
QORMathPoint2D Body::FindPivot(int line, int base) const {
  for (int element : elements) {
    const Drawn drawn = picture.Look(element);
    for (int i = 0; i < int(drawn.numbers.size()) / 2; ++i)
      if (drawn.At(i).DistanceTo(QORMathPoint2D()) < Joined) return {};
  }
  for (int end : {0, 1})
    if (const QORMathPoint2D corner = picture.Look(line).At(end); LiesOn(base, corner)) return corner;
  return (extent.GetLow() + extent.GetHigh()) / 2;
}

// The figure of the line, and those that keep their place to it.
void Body::Join(int line) {
  Picture still = picture;
  std::erase_if(still.conditions, [this](auto& condition) { return !picture.Holds(condition); });
  for (auto& family : still.Families())
    if (std::ranges::count(family.elements, line)) elements.insert(family.elements.begin(), family.elements.end());
}

// Unless they have their own place.
void Body::TakeContentsAlong() {
  for (auto& other : figures.All()) {
    const bool isTied = std::ranges::any_of(picture.conditions, [&](auto& condition) {
      return std::ranges::any_of(condition.elements, [&](int one) { return std::ranges::count(other, one); });
    });
    if (!isTied && figures.LiesAround(figures.Of(figure[0]), figures.Of(other[0])))
      elements.insert(other.begin(), other.end());
  }
}

// A closed outline, or part of one, that nothing holds in its place.
bool Body::CanTurn() const {
  auto isHeld = [this](int place) { return picture.isHeld[std::size_t(place)]; };
  return figure.size() > 2 && std::ranges::none_of(elements, [&](int element) {
           return std::ranges::any_of(picture.elements[std::size_t(element)].places, isHeld);
         });
}

// The lines at a round end, as those of a slot: they go on being parallel.
std::set<int> Body::SidesOf(int arc) const {
  const Drawn drawn = picture.Look(arc);
  std::set<int> sides;
  if (drawn.shape != Drawn::Arc || std::abs(drawn.Limits().high - drawn.Limits().low - QORPI) > 1e-3) return sides;
  const std::vector<int>& ends = picture.elements[std::size_t(arc)].places;
  for (int one : figure)
    for (std::size_t end : {2, 4})
      if (picture.IsLine(one) && std::ranges::count(picture.elements[std::size_t(one)].places, ends[end]))
        sides.insert(one);
  return sides;
}

std::set<int> Body::FollowersOf(int line) const {
  std::set<int> turning = {line};
  for (std::size_t known = 0; known < turning.size();) {
    known = turning.size();
    turning = WithFollowers(picture, turning);
    for (int arc : figure) {
      const std::set<int> sides = SidesOf(arc);
      if (std::ranges::any_of(sides, [&](int side) { return turning.contains(side); }))
        turning.insert(sides.begin(), sides.end());
    }
  }
  return turning;
}

// From an axis of the sketch people measure the slope of one side. That is all that turns as well where a side is laid
// on an edge, as others get longer then, and where it was slanted before: what lies along the axes stays so, unless it
// is tied to that side or most of the figure lies askew. What stands on the edge with a side goes on doing so.
bool Body::TurnsWith(int line, const Picture::Condition& condition) const {
  const int other = condition.elements[condition.elements[0] == line];
  const bool isToAxis = !picture.edges.contains(other) && figures.Around(other).size() == 1;
  if (!isToAxis && !condition.relation->Has(Relation::Lays) && picture.Look(line).IsStraight()) return true;
  auto standsOn = [&](int one) {
    return picture.IsLine(one) && LiesOn(other, picture.Look(one).At(0)) && LiesOn(other, picture.Look(one).At(1));
  };
  if (std::ranges::any_of(figure, standsOn)) return false;
  const std::set<int> turning = FollowersOf(line);
  int going = 0, staying = 0;
  for (int one : figure)
    if (!picture.IsLine(one) || one == line)
      continue;
    else if (picture.Look(one).IsStraight() && !turning.contains(one))
      ++staying;
    else if (turning.contains(one) || !isToAxis)
      ++going;
  return !staying || going > staying;
}

// Until all that ties it to the rest holds.
bool Body::Turn() {
  const Picture before = picture;
  if (Whole(picture, elements, pivot, Size()).Go({}, true) < Joined / 10) {
    const Mishaps found = FindMishaps(before, picture);
    if (found.blocked.empty() && found.left.empty()) return true;
  }
  picture.numbers = before.numbers;
  return false;
}
}  // namespace

std::set<int> WithFollowers(const Picture& picture, std::set<int> turning) {
  for (std::size_t known = 0; known < turning.size();) {
    known = turning.size();
    for (auto& condition : picture.conditions) {
      if (!Directs(picture, condition) || AsksToTurn(picture, condition)) continue;
      const std::set<int> free = FindFree(picture, condition);
      if (std::ranges::any_of(free, [&](int line) { return turning.contains(line); }))
        turning.insert(free.begin(), free.end());
    }
  }
  return turning;
}

// A drawing that is turned as a whole needs no attempt for each of its lines.
std::set<int> FindTurning(const Picture& picture) {
  std::set<int> turning;
  for (auto& condition : picture.conditions)
    if (Directs(picture, condition) && AsksToTurn(picture, condition))
      turning.insert(ChooseTurning(picture, condition));
  return WithFollowers(picture, turning);
}

// Of two figures that are free, the smaller one: a window in its plate, or a boss beside it.
static int ChooseLeading(Picture& picture, const Picture::Condition& condition) {
  const int line = ChooseTurning(picture, condition), other = condition.elements[condition.elements[0] == line];
  if (line < 0 || picture.IsHeld(other)) return line;
  const Body body(picture, line, other), its(picture, other, line);
  return its.CanTurn() && (!body.CanTurn() || its.Size() < 0.99 * body.Size()) ? other : line;
}

// A line that stands alone and is laid on another one keeps its length, as nobody asked for another. Its nearer end
// goes straight there.
static bool LayOn(Picture& picture, const Picture::Condition& condition) {
  const int line = ChooseTurning(picture, condition);
  if (!picture.IsLine(condition.elements[0]) || !picture.IsLine(condition.elements[1]) || line < 0) return false;
  const std::vector<int>& places = picture.elements[std::size_t(line)].places;
  const bool isAlone = std::ranges::count_if(picture.elements, [&](auto& one) {
                         return std::ranges::find_first_of(one.places, places) != one.places.end();
                       }) == 1;
  if (!isAlone || std::ranges::any_of(places, [&](int place) { return picture.isHeld[std::size_t(place)]; }))
    return false;

  const Drawn base = picture.Look(condition.elements[condition.elements[0] == line]), drawn = picture.Look(line);
  const QORMathVector2D way = base.Along(), along = 1 / way.Norm() * way, own = drawn.Along();
  auto heightOf = [&](int end) { return along ^ (drawn.At(end) - base.At(0)); };
  const int near = std::abs(heightOf(1)) < std::abs(heightOf(0));
  const QORMathPoint2D foot = base.At(0) + ((drawn.At(near) - base.At(0)) * along) * along;
  const double length = own * along < 0 ? -own.Norm() : own.Norm();
  const QORMathPoint2D end = foot + (near ? -length : length) * along;
  const QORMathPoint2D &first = near ? end : foot, &last = near ? foot : end;
  const double numbers[] = {first.GetX(), first.GetY(), last.GetX(), last.GetY()};
  for (std::size_t i = 0; i < 4; ++i) picture.numbers[std::size_t(places[i])] = numbers[i];
  return true;
}

bool TurnFigures(Picture& picture) {
  bool hasTurned = false;
  for (int laid : picture.laying) {
    const Picture::Condition& condition = picture.conditions[std::size_t(laid)];
    if (Directs(picture, condition) && AsksToTurn(picture, condition)) hasTurned |= LayOn(picture, condition);
  }
  for (auto& condition : picture.conditions) {
    if (!Directs(picture, condition) || !AsksToTurn(picture, condition)) continue;
    const int line = ChooseLeading(picture, condition);
    if (line < 0) continue;
    const int base = condition.elements[condition.elements[0] == line];
    Body body(picture, line, base);
    const bool isInside = body.Contains(base);
    if (!isInside && body.CanTurn() && body.TurnsWith(line, condition)) hasTurned |= body.Turn();
  }
  return hasTurned;
}
}  // namespace neighbours
