#include "neighbours/sketch/settling/wishes.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "NumKit/QORMathConstants.h"
#include "NumKit/plane/QORMathBox2D.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/settling/Figures.h"
#include "neighbours/sketch/settling/join_ends.h"
#include "neighbours/sketch/settling/turning.h"
#include "solver/descent.h"

namespace neighbours {
namespace {
// By how much more each counts than a corner that moves as far. An outline stays, and what is drawn in it moves, as a
// whole.
constexpr double SlantWeight = 2, SideWeight = 10, WallWeight = 60, FormWeight = 200, RadiusWeight = 450,
                 BoreWeight = 550, InLineWeight = 600, PushWeight = 800, StraightWeight = 1000, CentreWeight = 3000,
                 SmoothWeight = 10000, Around = 30, FootWeight = 10;

double AreaOf(const QORMathBox2D& box) {
  const QORMathVector2D size = box.GetHigh() - box.GetLow();
  return size.GetX() * size.GetY();
}

// For how long the other line runs beside this one, or less than 0.
double CommonLength(const Drawn& line, const Drawn& other) {
  const double length = line.Limits().high;
  const QORMathVector2D along = 1 / length * line.Along();
  const auto [from, to] = std::minmax({along * (other.At(0) - line.At(0)), along * (other.At(1) - line.At(0))});
  return std::min(length, to) - std::max(0.0, from);
}

class Listing {
 public:
  Listing(Picture& picture, const std::set<int>& straight, const Mishaps& mishaps);

  std::vector<Wish> wishes;

 private:
  void FindPlaced();
  void FindFeet();
  void AddCorners();
  double StaysAt(int line) const;
  int FindParallel(int line) const;
  void AddSide(int line, bool isStraight);
  bool AddChamfer(int line);
  bool GetsOtherRadius(int element) const;
  bool HasOwnCentre(int element) const;
  void AddInLine(const std::set<int>& straight);
  bool Places(const Picture::Condition& condition, int other, int element) const;
  bool SharesCentre(int element, int figure) const;
  void AddContents();
  void AddLeft();
  void AddTie(Wish::Kind kind, double weight, int first, int second);

  void Keep(Wish::Kind kind, double weight, int element, const Picture::Condition& condition) {
    wishes.push_back({kind, weight * weights[std::size_t(element)], {}, condition});
  }

  void AddTies();
  void AddSymmetric();
  void AddWalls();
  void AddWall(int line, int side);
  bool IsFitted(int line, int opposite) const;
  bool IsBend(int arc) const;
  void AddEndsOfBend(int arc);
  void AddSharpEnds();
  bool IsBoreOfCorner(int bore, int corner) const;
  void AddRound(int element);
  void AddJoints();
  bool IsReplacedOn(int axis, int line) const;
  void AddAxes();

  // An outline in another one has walls to that when it leaves less than half of it.
  bool HaveWalls(int one, int other) const {
    const double area = AreaOf(figures.ExtentOf(one)), others = AreaOf(figures.ExtentOf(other));
    return one == other || (figures.LiesAround(one, other) && 2 * others > area) ||
           (figures.LiesAround(other, one) && 2 * area > others);
  }

  const Drawn& Look(int element) const { return drawn[std::size_t(element)]; }

  // Of two that could move, it is the one farther from the origin. What lies on an axis or the origin stays there.
  double CloseTo(double distance, double there) const {
    const double closeness = std::max(1 - distance / reach, 0.0);
    return distance < Joined ? there : 1 + 4 * closeness * closeness;
  }

  Picture& picture;
  const Picture former;  // before edges of the solid moved
  const Mishaps& mishaps;
  const int count;           // of elements, without the copies
  std::vector<Drawn> drawn;  // by element
  const Figures figures;
  std::vector<double> weights;  // by element
  std::vector<bool> isPlaced;   // anew, by figure
  std::map<int, double> feet;   // by the places of the corners about which sides turn, how much these stay
  double reach = Joined;        // from the origin
  std::vector<int> centres;     // one element for each
};

Listing::Listing(Picture& picture, const std::set<int>& straight, const Mishaps& mishaps)
    : picture(picture),
      former(picture.WithFormerEdges()),
      mishaps(mishaps),
      count(int(picture.elements.size())),
      figures(picture),
      isPlaced(figures.All().size()) {
  for (int i = 0; i < count; ++i) {
    drawn.push_back(picture.Look(i));
    weights.push_back(figures.LiesAroundAny(figures.Of(i)) ? Around : 1);
  }
  for (int figure = 0; figure < int(figures.All().size()); ++figure)
    for (const QORMathPoint2D& corner : {figures.ExtentOf(figure).GetLow(), figures.ExtentOf(figure).GetHigh()})
      reach = std::max(reach, corner.DistanceTo(QORMathPoint2D()));
  FindPlaced();
  FindFeet();
  AddCorners();
  AddWalls();
  AddAxes();
  AddJoints();
  AddSharpEnds();
  AddTies();
  AddSymmetric();
  AddContents();
  AddLeft();
  AddInLine(straight);
  for (int i = 0; i < count; ++i)
    if (picture.IsLine(i))
      AddSide(i, straight.contains(i));
    else
      AddRound(i);
}

// What gets another distance to an edge of its solid, to the outline around it or to a figure beside it moves as a
// whole. From an axis people measure the size of a figure as well, from an outer wall that of an inner outline, and
// from a plane or edge that of a figure which stands there.
void Listing::FindPlaced() {
  for (auto& condition : picture.conditions) {
    if (condition.relation->value != Relation::Length) continue;
    if (picture.Holds(condition)) continue;
    for (int one : condition.elements)
      for (int other : condition.elements)
        if (one >= 0 && other >= 0 && Places(condition, other, one)) isPlaced[std::size_t(figures.Of(one))] = true;
  }
  for (auto& [inner, side] : mishaps.left) isPlaced[std::size_t(figures.Of(inner))] = true;
  for (int line : mishaps.blocked) isPlaced[std::size_t(figures.Of(line))] = false;
}

// An edge that moved takes along what has its distance from there.
bool Listing::Places(const Picture::Condition& condition, int other, int element) const {
  const int figure = figures.Of(element), its = figures.Of(other);
  if (picture.edges.contains(other)) return former.Holds(condition) || !figures.IsSizedFrom(former, other, element);
  const bool isAxis = picture.IsLine(other) && figures.Around(other).size() == 1;
  return !HaveWalls(figure, its) && !isAxis && !figures.LiesAround(figure, its);
}

bool Listing::SharesCentre(int element, int figure) const {
  for (int i = 0; i < count && Look(element).IsRound(); ++i)
    if (figures.Of(i) == figure && Look(i).IsRound() && Look(i).At(0).DistanceTo(Look(element).At(0)) < Joined)
      return true;
  return false;
}

// What is drawn in a figure that moves as a whole goes along. An inner outline does so by its walls, and a bore by the
// centre of its corner.
void Listing::AddContents() {
  std::map<int, int> first;  // element of each figure
  for (int i = 0; i < count; ++i) first.try_emplace(figures.Of(i), i);
  for (int i = 0; i < count; ++i)
    for (auto& [figure, outer] : first) {
      const int its = figures.Of(i);
      if (isPlaced[std::size_t(figure)] && !HaveWalls(figure, its) && !SharesCentre(i, figure) &&
          figures.LiesAround(figure, its))
        AddTie(Wish::Form, StraightWeight, outer, i);
    }
}

// A hole keeps its distance from the side of its plate that came past it.
void Listing::AddLeft() {
  const Relation* distance = FindRelation(QOR2DCstType_Distance);
  for (auto& [inner, side] : mishaps.left) {
    const Numbers apart = distance->Measure(Look(side), Look(inner), {});
    if (picture.IsLine(side) && std::abs(apart.front() - apart.back()) < Joined)
      wishes.push_back({Wish::Form, PushWeight, {}, Picture::Condition{distance, {side, inner, -1}, apart[0]}});
    else
      AddTie(Wish::Form, PushWeight, side, inner);
  }
}

// A side that leaves its axis turns about the corner that it has with the line from which its angle is measured. But it
// rather slides along that line than push the wall behind it away, or let lines pass each other. Slanted sides that run
// along each other turn about their ends there: an outline that leans on a plate would slide if they turned about their
// middles.
void Listing::FindFeet() {
  for (auto& condition : picture.conditions) {
    if (condition.relation->value != Relation::Angle) continue;
    const auto [first, second, third] = condition.elements;
    const int turning = ChooseTurning(picture, condition), base = turning == first ? second : first;
    if (turning < 0 || !AsksToTurn(picture, condition)) continue;
    const bool wasStraight = Look(turning).IsStraight();
    if (wasStraight && !(mishaps.passed.empty() && mishaps.reversed.empty())) continue;
    const QORMathVector2D along = Look(turning).Along(), ground = Look(base).Along();
    std::map<int, double> leaning;
    for (int i = 0; i < count; ++i) {
      if (!picture.IsLine(i) || figures.Of(i) != figures.Of(turning) || (wasStraight && i != turning)) continue;
      const QORMathVector2D its = Look(i).Along();
      if (std::abs(its ^ along) > 1e-6 * its.Norm() * along.Norm()) continue;
      auto heightOf = [&](int end) { return std::abs((Look(i).At(end) - Look(base).At(0)) ^ ground); };
      const double distance = std::abs((Look(i).At(0) - QORMathPoint2D()) ^ its) / its.Norm();
      leaning[picture.elements[std::size_t(i)].places[heightOf(0) < heightOf(1) ? 0 : 2]] =
          wasStraight ? 2 : CloseTo(distance, 10);
    }
    const bool isCorner = std::ranges::count(picture.elements[std::size_t(base)].places, leaning.begin()->first);
    if (wasStraight ? isCorner : leaning.size() > 1) feet.merge(leaning);
  }
}

// Centres are corners, too, and count the more the more of a circle there is: a hump that gets thicker stays above its
// bore, and a round part where its flat moves. Lines that leave the origin turn about it: they would lie nearer to
// their old places if they turned about their middles. A whole circle at the origin stays there even where forms have
// to change, as it shares no corner with any of them.
void Listing::AddCorners() {
  std::map<int, Wish> corners;  // by the place of the first number
  for (int i = 0; i < count; ++i) {
    auto& places = picture.elements[std::size_t(i)].places;
    for (std::size_t k = 0; k + 1 < places.size(); k += 2) {
      const bool isCentre = Look(i).IsRound() && k == 0;
      const double share = isCentre ? (Look(i).Limits().high - Look(i).Limits().low) / QORPIBY2 : 0;
      const double distance = (Look(i).At(int(k / 2)) - QORMathPoint2D()).Norm();
      const bool isAtOrigin = Look(i).shape == Drawn::Circle && distance < Joined;
      corners[places[k]] = {
          isAtOrigin ? Wish::Origin : Wish::Corner,
          (isCentre ? 5 * share : 1) * weights[std::size_t(i)] * CloseTo(distance, isCentre ? 30 : 150),
          {places[k], places[k] + 1}};
    }
  }
  for (auto& [place, wish] : corners) {
    if (const auto foot = feet.find(place); foot != feet.end()) {
      wish.kind = Wish::Form;
      wish.weight *= FootWeight * foot->second;
    }
    wishes.push_back(wish);
  }
}

// Of two straight sides that could move, it is always the right or upper one, or each change would move another one:
// from which the origin is farther changes with them. Only those that lie equally far on both sides of it share their
// way.
double Listing::StaysAt(int line) const {
  const bool isLevel = Look(line).IsLevel();
  auto offsetOf = [&](int one) { return isLevel ? Look(one).At(0).GetY() : Look(one).At(0).GetX(); };
  const double offset = offsetOf(line);
  if (std::abs(offset) < Joined) return 10;
  for (int i = 0; i < count; ++i)
    if (picture.IsLine(i) && figures.Of(i) == figures.Of(line) && Look(i).IsLevel() == isLevel &&
        std::abs(offsetOf(i) + offset) < Joined)
      return 3;
  return 1 + 2.5 * (1 - offset / reach);
}

// The first one in the same figure, as the other side of a slanted slot. -1 when there is none before this one.
int Listing::FindParallel(int line) const {
  const QORMathVector2D along = Look(line).Along();
  if (std::min(std::abs(along.GetX()), std::abs(along.GetY())) < Joined) return -1;  // it turns on purpose
  for (int i = 0; i < line; ++i) {
    if (!picture.IsLine(i) || figures.Of(i) != figures.Of(line)) continue;
    const QORMathVector2D other = Look(i).Along();
    if (other.Norm() > Joined && std::abs(along ^ other) < 1e-6 * along.Norm() * other.Norm()) return i;
  }
  return -1;
}

void Listing::AddSide(int line, bool isStraight) {
  const Drawn& drawn = Look(line);
  const QORMathVector2D along = drawn.Along();
  if (along.Norm() < Joined || picture.IsHeld(line)) return;
  const double distance = std::abs((drawn.At(0) - QORMathPoint2D()) ^ along) / along.Norm();
  const double stays = isStraight ? StaysAt(line) : CloseTo(distance, 10);
  Wish wish{Wish::Side, stays * SideWeight * weights[std::size_t(line)]};
  if (isStraight) {
    const std::size_t across = std::abs(along.GetY()) < std::abs(along.GetX());
    auto& places = picture.elements[std::size_t(line)].places;
    wish.places = {places[across], places[across + 2]};
    Keep(Wish::Straight, StraightWeight, line, {across ? &StaysLevel : &StaysUpright, {line, -1, -1}});
    wishes.push_back(wish);
  } else if (!AddChamfer(line)) {
    const int copy = picture.AddHeld(drawn);
    wish.condition = {FindRelation(QOR2DCstType_On), {copy, line, -1}};
    wishes.push_back(wish);
    Keep(Wish::Side, SlantWeight, line, {&StaysParallel, {line, copy, -1}});
    if (const int other = FindParallel(line); other >= 0)
      Keep(Wish::Form, StraightWeight, line, {&StaysParallel, {other, line, -1}});
  }
  const bool isPushed = mishaps.passed.contains(line) || mishaps.reversed.contains(line);
  if (isPushed || isPlaced[std::size_t(figures.Of(line))])
    Keep(Wish::Form, isPushed ? PushWeight : FormWeight, line,
         {FindRelation(QOR2DCstType_Length), {line, -1, -1}, along.Norm()});
}

// A slanted line that cuts a corner of two longer ones, which are more or less at right angles, goes along with them as
// it is, and need not stay where it is.
bool Listing::AddChamfer(int line) {
  const double length = Look(line).Limits().high;
  const QORMathVector2D along = Look(line).Along();
  const auto [less, more] = std::minmax({std::abs(along.GetX()), std::abs(along.GetY())});
  auto& places = picture.elements[std::size_t(line)].places;
  std::vector<QORMathVector2D> sides;
  for (int end : {places[0], places[2]}) {
    QORMathVector2D& side = sides.emplace_back();
    for (int i = 0; i < count; ++i)
      if (i != line && picture.IsLine(i) && std::ranges::count(picture.elements[std::size_t(i)].places, end) &&
          Look(i).Limits().high > side.Norm())
        side = Look(i).Along();
  }
  const double least = std::min(sides[0].Norm(), sides[1].Norm());
  const double shortness = less / more * std::min(least / length - 1, 5.0);
  if (shortness <= 0 || std::abs(sides[0] * sides[1]) > 0.4 * sides[0].Norm() * sides[1].Norm()) return false;
  for (const Picture::Condition& condition :
       {Picture::Condition{FindRelation(QOR2DCstType_Length), {line, -1, -1}, length},
        {&StaysParallel, {line, picture.AddHeld(Look(line)), -1}}})
    Keep(Wish::Form, shortness * RadiusWeight, line, condition);
  return shortness > 0.5;
}

// The second one goes along with the first one. What is dimensioned in one direction still does so in the other one.
void Listing::AddTie(Wish::Kind kind, double weight, int first, int second) {
  for (const Relation* relation : {&StaysAsHigh, &StaysAbove}) {
    const double apart = relation->Measure(Look(first), Look(second), {})[0];
    wishes.push_back({kind, weight, {}, Picture::Condition{relation, {first, second, -1}, apart}});
  }
}

// A hole that has its distance from another one goes along with it instead of round it. When it gets another distance,
// both go on lying beside or above each other.
void Listing::AddTies() {
  for (std::size_t i = 0; i < picture.conditions.size(); ++i) {
    const Picture::Condition condition = picture.conditions[i];
    const auto [first, second, third] = condition.elements;
    const bool arePlaces = second >= 0 && !picture.IsLine(first) && !picture.IsLine(second) && third < 0;
    if (!arePlaces || !condition.relation->Has(Relation::KeepsApart) || condition.value <= Joined) continue;
    if (picture.Holds(condition)) {
      AddTie(Wish::Tie, FormWeight, first, second);
      continue;
    }
    for (const Relation* relation : {&StaysAsHigh, &StaysAbove})
      if (std::abs(relation->Measure(Look(first), Look(second), {})[0]) < Joined)
        wishes.push_back({Wish::Row, SideWeight, {}, Picture::Condition{relation, {first, second, -1}}});
  }
}

// Lines that lie symmetrically go along with their middle, as far apart as they are.
void Listing::AddSymmetric() {
  for (const Picture::Condition& condition : picture.conditions) {
    const auto [first, second, middle] = condition.elements;
    if (!condition.relation->Has(Relation::Mirrors) || !picture.IsLine(first)) continue;
    const Picture::Condition width{FindRelation(QOR2DCstType_Distance), {first, second, -1}};
    const Numbers apart = picture.Measure(width);
    if (std::abs(apart[0] - apart[1]) < Joined)
      Keep(Wish::Form, InLineWeight, first, {width.relation, width.elements, apart[0]});
  }
}

bool Listing::GetsOtherRadius(int element) const {
  return std::ranges::any_of(picture.conditions, [&](const Picture::Condition& condition) {
    return condition.relation->Has(Relation::SizesRound) && condition.elements[0] == element &&
           !picture.Holds(condition);
  });
}

// The centre of a rounding that gets another radius goes where its sides leave it.
bool Listing::HasOwnCentre(int element) const {
  const Drawn& drawn = Look(element);
  return drawn.IsRound() && (drawn.Limits().high - drawn.Limits().low > 0.75 * QORPI || !GetsOtherRadius(element));
}

// Feet of one figure that were drawn at one height stay so, and so do centres that lie beside or above each other, as
// those of a keyhole.
void Listing::AddInLine(const std::set<int>& straight) {
  for (const Relation* relation : {&StaysAsHigh, &StaysAbove}) {
    std::map<std::pair<int, bool>, std::vector<int>> known;  // by figure, lines apart from centres: one for each height
    for (int i = 0; i < count; ++i) {
      const bool isLine = picture.IsLine(i);
      if (isLine ? !straight.contains(i) || Look(i).IsLevel() != (relation == &StaysAsHigh) : !HasOwnCentre(i))
        continue;
      std::vector<int>& others = known[{figures.Of(i), isLine}];
      const auto same = std::ranges::find_if(
          others, [&](int other) { return std::abs(relation->Measure(Look(other), Look(i), {})[0]) < Joined; });
      if (same == others.end())
        others.push_back(i);
      else
        Keep(Wish::Form, InLineWeight, i, {relation, {*same, i, -1}});
    }
  }
}

void Listing::AddWalls() {
  for (int i = 0; i < count; ++i)
    for (int side : {1, -1})
      if (picture.IsLine(i)) AddWall(i, side);
}

// Between a line and the nearest one of its figure that runs along it on that side, when it is longer than thick.
void Listing::AddWall(int line, int side) {
  const Drawn& drawn = Look(line);
  const double length = drawn.Limits().high;
  if (length < Joined || picture.IsHeld(line)) return;
  const QORMathVector2D along = 1 / length * drawn.Along();
  int nearest = -1;
  double thickness = HUGE_VAL, common = 0;
  for (int i = 0; i < count; ++i) {
    if (i == line || !picture.IsLine(i) || picture.IsHeld(i) || !HaveWalls(figures.Of(i), figures.Of(line))) continue;
    const Drawn& other = Look(i);
    const QORMathVector2D first = other.At(0) - drawn.At(0), last = other.At(1) - drawn.At(0);
    const double there = side * (along ^ first);
    if (there < Joined || there >= thickness || std::abs((along ^ last) - (along ^ first)) > Joined) continue;
    const double overlap = CommonLength(drawn, other);
    if (overlap > Joined) nearest = i, thickness = there, common = overlap;
  }
  const double slimness = std::min(common / thickness - 1, 5.0);
  if (nearest < 0 || slimness <= 0 || IsFitted(line, nearest)) return;
  const bool isPierced = mishaps.blocked.contains(line) || mishaps.blocked.contains(nearest);
  wishes.push_back({Wish::Wall,
                    (isPierced ? PushWeight : slimness * WallWeight / 2) *
                        std::min(weights[std::size_t(line)], weights[std::size_t(nearest)]),
                    {},
                    Picture::Condition{FindRelation(QOR2DCstType_Distance), {line, nearest, -1}, thickness}});
}

// Whoever lays the sides of a rough outline on something, one after the other, gives it its size. So what lies opposite
// stays where it can, unless it is the first side.
bool Listing::IsFitted(int line, int opposite) const {
  if (mishaps.Weight() || !mishaps.left.empty()) return false;
  const auto isLaid = [&](int condition) {
    const auto& [first, second, third] = picture.conditions[std::size_t(condition)].elements;
    const int moved = picture.IsHeld(first) ? second : first, other = moved == first ? second : first;
    const Numbers off = picture.Measure(picture.conditions[std::size_t(condition)]);
    const bool turnsOther =  // which moves then
        !picture.IsHeld(other) && std::ranges::any_of(off, [&](double one) { return std::abs(one - off[0]) > Joined; });
    return !turnsOther && (moved == line || moved == opposite);
  };
  if (std::ranges::none_of(picture.laying, isLaid)) return false;

  const int figure = figures.Of(line);
  const QORMathVector2D along = Look(line).Along();
  const double thickness = along ^ (Look(opposite).At(0) - Look(line).At(0));
  for (int i = 0; i < count; ++i)
    for (int k = 0; figures.Of(i) == figure && k < int(Look(i).numbers.size() / 2); ++k)
      if (std::abs((along ^ (Look(i).At(k) - Look(line).At(0))) / thickness - 0.5) > 0.5 + 1e-6)
        return false;  // it is the wall of something larger

  bool hasPlace = false;
  for (const auto& [relation, elements, value, side] : picture.conditions) {
    const auto all = std::ranges::count_if(elements, [](int one) { return one >= 0; });
    const auto its = std::ranges::count_if(elements, [&](int one) { return one >= 0 && figures.Of(one) == figure; });
    if (relation->value == Relation::Length && its == all) return false;  // it has a size
    const bool isOther = !std::ranges::count(elements, line) && !std::ranges::count(elements, opposite);
    hasPlace |= isOther && its && its < all && !relation->Has(Relation::Directs);
  }
  return hasPlace;
}

// An arc that runs beside others about one centre.
bool Listing::IsBend(int arc) const {
  const auto beside = [&](const Drawn& other) {
    return other.shape == Drawn::Arc && other.At(0).DistanceTo(Look(arc).At(0)) < Joined;
  };
  return Look(arc).shape == Drawn::Arc && std::ranges::count_if(drawn, beside) > 1;
}

// A bend goes on ending at the same angles: else the round ends of a curved slot could shrink to nothing.
void Listing::AddEndsOfBend(int arc) {
  const std::vector<int> places = picture.elements[std::size_t(arc)].places;
  for (std::size_t end : {2, 4}) {
    const int radius = int(picture.elements.size());
    picture.elements.push_back({Drawn::Line, {places[0], places[1], places[end], places[end + 1]}});
    const int copy = picture.AddHeld(picture.Look(radius));
    Keep(Wish::Form, SideWeight, arc, {&StaysParallel, {radius, copy, -1}});
  }
}

// An arc that goes on smoothly has its ends where its neighbours leave them. Any other one, such as a hollow corner or
// a round top, keeps them as far apart as they are, unless it gets another radius, and at one height in any case.
void Listing::AddSharpEnds() {
  std::set<int> smooth;
  for (const Picture::Condition& joint : FindJoints(picture, MeantAsOne))
    smooth.insert({joint.elements[0], joint.elements[1]});
  for (int arc = 0; arc < count; ++arc) {
    if (Look(arc).shape != Drawn::Arc || smooth.contains(arc)) continue;
    for (const Relation* relation : {&StaysLevel, &StaysUpright}) {
      const double apart = relation->Measure(Look(arc), {}, {})[0];
      const bool isInLine = std::abs(apart) < Joined;
      if (isInLine || !(GetsOtherRadius(arc) || IsBend(arc)))
        Keep(Wish::Form, isInLine ? InLineWeight : FormWeight, arc, {relation, {arc, -1, -1}, apart});
    }
  }
}

// It leaves the centre before the corner gets another radius, while the bore of an eye does not.
bool Listing::IsBoreOfCorner(int bore, int corner) const {
  const QORCrvLimits limits = Look(corner).Limits();
  return Look(bore).shape == Drawn::Circle && limits.high - limits.low < QORPI - 1e-3 && !IsBend(corner);
}

void Listing::AddRound(int element) {
  const Drawn& drawn = Look(element);
  if (!drawn.IsRound()) return;
  const bool isDragged = drawn.shape == Drawn::Arc && std::abs(ArcIsRound.Measure(drawn, {}, {})[0]) > Joined;
  if (!isDragged)
    Keep(Wish::Radius,
         (mishaps.passed.contains(element) ? RadiusWeight + PushWeight
          : drawn.shape == Drawn::Circle   ? 2 * RadiusWeight
                                           : RadiusWeight),
         element, {FindRelation(QOR2DCstType_Radius), {element, -1, -1}, drawn.Radius()});
  const auto same =
      std::ranges::find_if(centres, [&](int other) { return Look(other).At(0).DistanceTo(drawn.At(0)) < Joined; });
  if (IsBend(element)) AddEndsOfBend(element);
  if (same == centres.end()) {
    centres.push_back(element);
    return;
  }
  if (std::abs(drawn.Radius() - Look(*same).Radius()) < Joined)
    Keep(Wish::Form, InLineWeight, element, {&StaysAsLarge, {*same, element, -1}});
  const double weight = IsBoreOfCorner(*same, element) || IsBoreOfCorner(element, *same) ? BoreWeight : CentreWeight;
  wishes.push_back({Wish::Centre,
                    weight * std::max(weights[std::size_t(*same)], weights[std::size_t(element)]),
                    {},
                    Picture::Condition{FindRelation(QOR2DCstType_Concentric), {*same, element, -1}}});
  AddTie(Wish::Form, InLineWeight * weights[std::size_t(element)], *same, element);
}

// A trace by which they were drawn askew stays as well, so that what nobody touches does not move.
void Listing::AddJoints() {
  for (const Picture::Condition& joint : FindJoints(picture, MeantAsOne))
    Keep(Wish::Smooth, SmoothWeight, joint.elements[1], joint);
}

// Whether the opposite side of the same figure is to lie there from now on: there is no room for both.
bool Listing::IsReplacedOn(int axis, int line) const {
  return picture.IsLine(line) && std::ranges::any_of(picture.conditions, [&](const Picture::Condition& condition) {
           const auto [first, second, third] = condition.elements;
           const int other = first == axis ? second : first;
           if ((first != axis && second != axis) || other < 0 || third >= 0 || !picture.IsLine(other)) return false;
           const bool isPlace = !condition.relation->Has(Relation::Directs) && condition.value < Joined;
           return isPlace && figures.Of(other) == figures.Of(line) &&
                  std::abs(picture.Measure(condition)[0]) > Joined && CommonLength(Look(line), Look(other)) > Joined;
         });
}

// What lies on a line that is held stays there: a shaft is to get no bore, and a ball to remain one.
void Listing::AddAxes() {
  for (int axis = 0; axis < count; ++axis)
    for (int i = 0; i < count && picture.IsLine(axis) && picture.IsHeld(axis); ++i) {
      if (picture.IsHeld(i) || IsReplacedOn(axis, i)) continue;
      const Picture::Condition condition{FindRelation(picture.IsLine(i) ? QOR2DCstType_On : QOR2DCstType_Distance),
                                         {axis, i, -1}};
      const Numbers off = picture.Measure(condition);
      if (std::ranges::all_of(off, [](double one) { return std::abs(one) < Joined; }))
        wishes.push_back({Wish::Centre, CentreWeight, {}, condition});
    }
}
}  // namespace

std::vector<Wish> ListWishes(Picture& picture, const std::set<int>& straight, const Mishaps& mishaps) {
  return Listing(picture, straight, mishaps).wishes;
}
}  // namespace neighbours
