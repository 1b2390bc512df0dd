#include "neighbours/sketch/settling/turning.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>

#include "NumKit/QORMathConstants.h"
#include "NumKit/plane/QORMathBox2D.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/settling/mishaps.h"
#include "solver/descent.h"

namespace neighbours {
namespace {
bool IsLine(const Picture& picture, int element) {
  return element >= 0 && picture.elements[std::size_t(element)].shape == Drawn::Line;
}

bool IsHeld(const Picture& picture, int element) {
  return std::ranges::all_of(picture.elements[std::size_t(element)].places,
                             [&](int place) { return picture.isHeld[std::size_t(place)]; });
}

// Lines that lie on each other or keep a distance are parallel as well.
bool Directs(const Picture& picture, const Picture::Condition& condition) {
  auto& [relation, elements, value, side] = condition;
  const bool isBeside = relation->type == QOR2DCstType_Distance || relation->type == QOR2DCstType_On;
  return relation->Directs() ||
         (isBeside && elements[2] < 0 && IsLine(picture, elements[0]) && IsLine(picture, elements[1]));
}

// Of both elements, what can turn.
std::set<int> FindFree(const Picture& picture, const Picture::Condition& condition) {
  std::set<int> free;
  for (int element : {condition.elements[0], condition.elements[1]})
    if (element >= 0 && !IsHeld(picture, element)) free.insert(element);
  return free;
}

}  // namespace

bool IsTurned(const Picture& picture, const Picture::Condition& condition) {
  const Numbers drawn = picture.Measure(condition);
  if (!condition.relation->Directs()) return std::abs(drawn.front() - drawn.back()) > Joined;
  if (condition.relation->value != Relation::Angle) return std::abs(drawn[0]) > Joined;
  return std::abs(std::cos(drawn[0]) - std::cos(condition.value)) > 1e-9;  // on either side
}

int ChooseTurning(const Picture& picture, const Picture::Condition& condition) {
  const int first = condition.elements[0], second = condition.elements[1];
  const std::set<int> free = FindFree(picture, condition);
  if (free.size() < 2) return free.empty() ? -1 : *free.begin();
  return IsStraight(picture, second) && !IsStraight(picture, first) ? first : second;
}

namespace {
// A part of the drawing that moves as one rigid thing.
class Body : public solver::System {
 public:
  Body(Picture& picture, int line, int base);  // from which its angle is measured

  bool Contains(int element) const { return elements.contains(element); }

  bool CanTurn() const;
  bool LiesAround(int element) const;
  bool TurnsWith(int line, const Picture::Condition& condition) const;
  bool Turn();

  std::vector<double> Errors() override;
  std::vector<solver::Slope> Slopes() override;

  void Keep() override { kept = picture.numbers; }

  void Step(const std::vector<double>& step) override;

 private:
  const std::vector<int>& FigureOf(int element) const;
  bool LiesOn(int base, const QORMathPoint2D& corner) const;
  QORMathPoint2D FindPivot(int line, int base) const;
  void Join(int line);
  void TakeContentsAlong();
  QORMathBox2D ExtentOf(const std::vector<int>& some) const;
  std::set<int> SidesOf(int arc) const;
  std::set<int> FollowersOf(int line) const;
  template <class Function>
  void ForEachSlant(const Function& call) const;

  Picture& picture;
  std::vector<std::vector<int>> figures;
  std::vector<int> figure;  // that of the line
  std::set<int> elements;
  std::set<std::pair<int, int>> corners;        // places of their numbers
  std::vector<const Picture::Condition*> ties;  // to the rest
  QORMathPoint2D pivot;
  Numbers kept;
};

Body::Body(Picture& picture, int line, int base) : picture(picture) {
  std::vector<std::vector<int>> places;
  for (auto& element : picture.elements) places.push_back(element.places);
  figures = solver::Group(places, int(picture.numbers.size()));
  figure = FigureOf(line);
  Join(line);
  TakeContentsAlong();
  for (int element : elements) {
    auto& its = picture.elements[std::size_t(element)].places;
    for (std::size_t i = 0; i + 1 < its.size(); i += 2) corners.emplace(its[i], its[i + 1]);
  }
  for (auto& condition : picture.conditions) {
    const auto count = std::ranges::count_if(condition.elements, [&](int one) { return Contains(one); });
    if (count && count < 3 - std::ranges::count(condition.elements, -1)) ties.push_back(&condition);
  }
  const QORMathBox2D extent = ExtentOf({elements.begin(), elements.end()});
  pivot = FindPivot(line, base);
  size = std::max(1.0, extent.GetLow().DistanceTo(extent.GetHigh()));
  unknowns = 3;
}

const std::vector<int>& Body::FigureOf(int element) const {
  return *std::ranges::find_if(figures, [&](auto& one) { return std::ranges::count(one, element); });
}

bool Body::LiesOn(int base, const QORMathPoint2D& corner) const {
  const Drawn drawn = picture.Look(base);
  const QORMathVector2D along = drawn.At(1) - drawn.At(0);
  return std::abs((corner - drawn.At(0)) ^ along) < Joined * along.Norm();
}

// A corner that lies at the origin of the sketch stays there, and else one on the base, as the foot of a strut. Any
// other figure turns about its middle.
QORMathPoint2D Body::FindPivot(int line, int base) const {
  for (auto& [x, y] : corners)
    if (std::hypot(picture.numbers[std::size_t(x)], picture.numbers[std::size_t(y)]) < Joined) return {};
  for (int end : {0, 1})
    if (const QORMathPoint2D corner = picture.Look(line).At(end); LiesOn(base, corner)) return corner;
  const QORMathBox2D extent = ExtentOf({elements.begin(), elements.end()});
  return (extent.GetLow() + extent.GetHigh()) / 2;
}

// The figure of the line, and those that keep their place to it.
void Body::Join(int line) {
  std::vector<std::vector<int>> joined;
  for (auto& element : picture.elements) joined.push_back(element.places);
  for (auto& condition : picture.conditions) {
    const auto slants = picture.MeasureSlopes(condition);
    if (std::ranges::any_of(slants, [](auto& slant) { return std::abs(slant.off) > Joined; })) continue;
    auto& places = joined.emplace_back();
    for (int element : condition.elements)
      if (element >= 0 && !IsHeld(picture, element)) places.push_back(picture.elements[std::size_t(element)].places[0]);
  }
  for (auto& group : solver::Group(joined, int(picture.numbers.size())))
    if (std::ranges::count(group, line))
      std::ranges::copy_if(group, std::inserter(elements, elements.end()),
                           [&](int one) { return std::size_t(one) < picture.elements.size(); });
}

// Unless they have their own place.
void Body::TakeContentsAlong() {
  for (auto& other : figures) {
    const bool isTied = std::ranges::any_of(picture.conditions, [&](auto& condition) {
      return std::ranges::any_of(condition.elements, [&](int one) { return std::ranges::count(other, one); });
    });
    if (!isTied && LiesAround(other[0])) elements.insert(other.begin(), other.end());
  }
}

// In another figure.
bool Body::LiesAround(int element) const {
  const QORMathBox2D outer = ExtentOf(figure), inner = ExtentOf(FigureOf(element));
  const QORMathVector2D low = inner.GetLow() - outer.GetLow(), high = outer.GetHigh() - inner.GetHigh();
  return std::min({low.GetX(), low.GetY(), high.GetX(), high.GetY()}) > 0;
}

QORMathBox2D Body::ExtentOf(const std::vector<int>& some) const {
  QORMathBox2D extent;
  for (int element : some) {
    const Drawn drawn = picture.Look(element);
    for (int i = 0; i < int(drawn.numbers.size() / 2); ++i) extent.AddInside(drawn.At(i));
  }
  return extent;
}

// A closed outline, or part of one, that nothing holds in its place.
bool Body::CanTurn() const {
  return figure.size() > 2 && std::ranges::none_of(corners, [this](auto& corner) {
           return picture.isHeld[std::size_t(corner.first)] || picture.isHeld[std::size_t(corner.second)];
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
      if (IsLine(picture, one) && std::ranges::count(picture.elements[std::size_t(one)].places, ends[end]))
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
  const bool isToAxis = !picture.edges.contains(other) && FigureOf(other).size() == 1;
  if (!isToAxis && condition.relation->type != QOR2DCstType_On && IsStraight(picture, line)) return true;
  auto standsOn = [&](int one) {
    return IsLine(picture, one) && LiesOn(other, picture.Look(one).At(0)) && LiesOn(other, picture.Look(one).At(1));
  };
  if (std::ranges::any_of(figure, standsOn)) return false;
  const std::set<int> turning = FollowersOf(line);
  int going = 0, staying = 0;
  for (int one : figure)
    if (!IsLine(picture, one) || one == line)
      continue;
    else if (IsStraight(picture, one) && !turning.contains(one))
      ++staying;
    else if (turning.contains(one) || !isToAxis)
      ++going;
  return !staying || going > staying;
}

template <class Function>
void Body::ForEachSlant(const Function& call) const {
  for (const Picture::Condition* tie : ties)
    for (const Picture::Slant& slant : picture.MeasureSlopes(*tie)) call(slant, tie->relation->Directs() ? size : 1);
}

std::vector<double> Body::Errors() {
  std::vector<double> errors;
  ForEachSlant([&](const Picture::Slant& slant, double scale) { errors.push_back(scale * slant.off); });
  return errors;
}

std::vector<solver::Slope> Body::Slopes() {
  std::vector<solver::Slope> slopes;
  int error = 0;
  ForEachSlant([&](const Picture::Slant& slant, double scale) {
    auto slopeOf = [&](int place) {
      auto found = slant.slopes.find(place);
      return found == slant.slopes.end() ? 0 : scale * found->second;
    };
    std::array<double, 3> sum{};
    for (auto& [x, y] : corners) {
      const double alongX = slopeOf(x), alongY = slopeOf(y);
      sum[0] += alongX;
      sum[1] += alongY;
      sum[2] += (alongY * (picture.numbers[std::size_t(x)] - pivot.GetX()) -
                 alongX * (picture.numbers[std::size_t(y)] - pivot.GetY())) /
                size;
    }
    for (int i = 0; i < 3; ++i) slopes.push_back({error, i, sum[std::size_t(i)]});
    ++error;
  });
  return slopes;
}

void Body::Step(const std::vector<double>& step) {
  const double c = std::cos(step[2] / size), s = std::sin(step[2] / size);
  for (auto& [x, y] : corners) {
    const double u = kept[std::size_t(x)] - pivot.GetX(), v = kept[std::size_t(y)] - pivot.GetY();
    picture.numbers[std::size_t(x)] = pivot.GetX() + c * u - s * v + step[0];
    picture.numbers[std::size_t(y)] = pivot.GetY() + s * u + c * v + step[1];
  }
}

// Until all that ties it to the rest holds.
bool Body::Turn() {
  const Picture before = picture;
  if (solver::Descend(*this) < Joined / 10) {
    const Mishaps found = FindMishaps(before, picture);
    if (found.blocked.empty() && found.left.empty()) return true;
  }
  picture.numbers = before.numbers;
  return false;
}
}  // namespace

bool IsStraight(const Picture& picture, int line) {
  const Drawn drawn = picture.Look(line);
  const QORMathVector2D along = drawn.At(1) - drawn.At(0);
  return std::min(std::abs(along.GetX()), std::abs(along.GetY())) < Joined;
}

std::set<int> WithFollowers(const Picture& picture, std::set<int> turning) {
  for (std::size_t known = 0; known < turning.size();) {
    known = turning.size();
    for (auto& condition : picture.conditions) {
      if (!Directs(picture, condition) || IsTurned(picture, condition)) continue;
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
    if (Directs(picture, condition) && IsTurned(picture, condition)) turning.insert(ChooseTurning(picture, condition));
  return WithFollowers(picture, turning);
}

// Of two figures that are free, the smaller one: a window in its plate, or a boss beside it.
static int ChooseLeading(Picture& picture, const Picture::Condition& condition) {
  const int line = ChooseTurning(picture, condition), other = condition.elements[condition.elements[0] == line];
  if (line < 0 || IsHeld(picture, other)) return line;
  const Body body(picture, line, other), its(picture, other, line);
  return its.CanTurn() && (!body.CanTurn() || its.size < 0.99 * body.size) ? other : line;
}

// A line that stands alone and is laid on another one keeps its length, as nobody asked for another. Its nearer end
// goes straight there.
static bool LayOn(Picture& picture, const Picture::Condition& condition) {
  const int line = ChooseTurning(picture, condition);
  if (!IsLine(picture, condition.elements[0]) || !IsLine(picture, condition.elements[1]) || line < 0) return false;
  const std::vector<int>& places = picture.elements[std::size_t(line)].places;
  const bool isAlone = std::ranges::count_if(picture.elements, [&](auto& one) {
                         return std::ranges::find_first_of(one.places, places) != one.places.end();
                       }) == 1;
  if (!isAlone || std::ranges::any_of(places, [&](int place) { return picture.isHeld[std::size_t(place)]; }))
    return false;

  const Drawn base = picture.Look(condition.elements[condition.elements[0] == line]), drawn = picture.Look(line);
  const QORMathVector2D way = base.At(1) - base.At(0), along = 1 / way.Norm() * way, own = drawn.At(1) - drawn.At(0);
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
    if (Directs(picture, condition) && IsTurned(picture, condition)) hasTurned |= LayOn(picture, condition);
  }
  for (auto& condition : picture.conditions) {
    if (!Directs(picture, condition) || !IsTurned(picture, condition)) continue;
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
