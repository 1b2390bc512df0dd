#include "neighbours/sketch/settling/Relation.h"

#include <algorithm>
#include <cmath>

#include "knowledge/outside/sketch_codes.h"

namespace neighbours {
namespace {
constexpr auto Line = Drawn::Line;

template <class N>
using Vector = solver::Vector<N>;
template <class N>
using Measures = std::vector<N>;
using solver::Angle, solver::Root, solver::ValueOf;

// Positive when the second one lies to the left.
template <class N>
N Aside(const Vector<N>& a, const Vector<N>& b) {
  return a.x * b.y - a.y * b.x;
}

// Points that lie on each other part along the first axis.
template <class N>
N Length(const Vector<N>& a) {
  N square = a.x * a.x + a.y * a.y;
  return ValueOf(square) > 0 ? Root(square) : a.x;
}

template <class N>
N Apart(const Vector<N>& a, const Vector<N>& b) {
  return Length(b - a);
}

template <class N>
N Size(const N& number) {
  return ValueOf(number) < 0 ? -number : number;
}

template <class N>
N Radius(const Seen<N>& round) {
  return round.shape == Drawn::Circle ? round.numbers[2] : Apart(round.At(0), round.At(1));
}

template <class N>
Vector<N> Along(const Seen<N>& line) {
  Vector<N> along = line.At(1) - line.At(0);
  return N(1) / Length(along) * along;
}

template <class N>
N Beside(const Seen<N>& line, const Vector<N>& point) {
  Vector<N> along = line.At(1) - line.At(0);
  return Aside(along, point - line.At(0)) / Length(along);
}

// From one direction to the other, less so much and within half a turn: there an angle changes evenly.
template <class N>
N Turn(const Vector<N>& from, const Vector<N>& to, double less = 0) {
  N turn = Angle(Aside(from, to), from.x * to.x + from.y * to.y);
  return turn + N(std::remainder(ValueOf(turn) - less, QOR2PI) - ValueOf(turn));
}

template <class N>
N Turn(const Seen<N>& from, const Seen<N>& to, double less = 0) {
  return Turn(from.At(1) - from.At(0), to.At(1) - to.At(0), less);
}

// A point, or the centre of a round curve.
template <class N>
bool HasPlace(const Seen<N>& seen) {
  return seen && seen.shape != Line;
}

template <class N>
bool AreLines(const Three<N>& e) {
  return e[0].shape == Line && e[1].shape == Line && !e[2];
}

template <class N>
Three<N> LineFirst(const Three<N>& e) {
  return e[1].shape == Line && e[0].shape != Line ? Three<N>{e[1], e[0], e[2]} : e;
}

// Lines keep their distance when both ends of one lie equally far on the same side of the other.
template <class N>
Measures<N> ShortestDistance(const Seen<N>& a, const Seen<N>& b, int side) {
  if (a.shape == Line && b.shape == Line) return {N(side) * Beside(a, b.At(0)), N(side) * Beside(a, b.At(1))};
  if (!HasPlace(b)) return {};
  return {a.shape == Line ? N(side) * Beside(a, b.At(0)) : Apart(a.At(0), b.At(0))};
}

template <class N>
Measures<N> Distance(const Three<N>& e, int side) {
  auto& [a, b, direction] = e;
  if (!direction) return ShortestDistance(LineFirst(e)[0], LineFirst(e)[1], side);
  if (!HasPlace(a) || !HasPlace(b) || direction.shape != Line) return {};
  return {N(side) * Dot(b.At(0) - a.At(0), Along(direction))};
}

template <class N>
Measures<N> LengthOf(const Three<N>& e, int side) {
  auto& [a, direction, third] = e;
  if (a.shape != Line || (direction && direction.shape != Line) || third) return {};
  return {direction ? N(side) * Dot(a.At(1) - a.At(0), Along(direction)) : Apart(a.At(0), a.At(1))};
}

template <class N>
Measures<N> RadiusOf(const Three<N>& e, int) {
  return e[0].IsRound() && !e[1] && !e[2] ? Measures<N>{Radius(e[0])} : Measures<N>();
}

template <class N>
Measures<N> AngleOf(const Three<N>& e, int side) {
  return AreLines(e) ? Measures<N>{N(side) * Turn(e[0], e[1])} : Measures<N>();
}

template <class N>
Measures<N> Coincidence(const Three<N>& e, int) {
  auto [a, b, third] = LineFirst(e);
  if (third) return {};
  if (AreLines(e)) return {Beside(a, b.At(0)), Beside(a, b.At(1))};
  if (a.shape == Line) return b.shape == Drawn::Point ? Measures<N>{Beside(a, b.At(0))} : Measures<N>();
  const Seen<N>&curve = a.IsRound() ? a : b, &point = a.IsRound() ? b : a;
  if (point.shape != Drawn::Point || !curve.IsRound()) return {};
  return {Apart(curve.At(0), point.At(0)) - Radius(curve)};
}

template <class N>
Measures<N> SamePlace(const Three<N>& e, int) {
  if (!HasPlace(e[0]) || !HasPlace(e[1]) || e[2]) return {};
  Vector<N> apart = e[1].At(0) - e[0].At(0);
  return {apart.x, apart.y};
}

// The directions in which two curves end when they end in one corner: along a line, and from the centre of an arc.
template <class N>
std::vector<Vector<N>> FindJoint(const Seen<N>& a, const Seen<N>& b) {
  auto ends = [](const Seen<N>& curve) {
    return curve.shape == Line ? std::vector{0, 1} : curve.shape == Drawn::Arc ? std::vector{1, 2} : std::vector<int>();
  };
  auto direction = [](const Seen<N>& curve, int end) {
    return curve.shape == Line ? curve.At(1) - curve.At(0) : curve.At(end) - curve.At(0);
  };
  for (int i : ends(a))
    for (int j : ends(b))
      if (ValueOf(a.At(i).x) == ValueOf(b.At(j).x) && ValueOf(a.At(i).y) == ValueOf(b.At(j).y))
        return {direction(a, i), direction(b, j)};
  return {};
}

template <class N>
Measures<N> TangencyGap(const Three<N>& e, int side) {
  auto [a, b, third] = LineFirst(e);
  if (!b.IsRound() || a.shape == Drawn::Point || third) return {};
  if (a.shape == Line) return {N(side) * Beside(a, b.At(0)) - Radius(b)};
  return {Apart(a.At(0), b.At(0)) - (side > 0 ? Radius(a) + Radius(b) : Size(Radius(a) - Radius(b)))};
}

// Where curves end on each other, the distance of a centre hardly tells how far the end is off; the angle there does.
template <class N>
Measures<N> Tangency(const Three<N>& e, int side) {
  const Measures<N> gap = TangencyGap(e, side);
  auto [a, b, third] = LineFirst(e);
  const auto joint = gap.empty() ? std::vector<Vector<N>>() : FindJoint(a, b);
  if (joint.empty()) return gap;
  return {Turn(joint[0], joint[1], a.shape == Line ? side * QORPIBY2 : side > 0 ? QORPI : 0)};
}

// The lines may run either way.
template <class N>
Measures<N> Parallelism(const Three<N>& e, int side) {
  return AreLines(e) ? Measures<N>{Turn(e[0], e[1], side > 0 ? 0 : QORPI)} : Measures<N>();
}

template <class N>
Measures<N> RightAngle(const Three<N>& e, int side) {
  return AreLines(e) ? Measures<N>{Turn(e[0], e[1], side * QORPIBY2)} : Measures<N>();
}

// How far the ends of the line lie apart across a direction of the axis.
template <class N>
Measures<N> AlongAxis(const Three<N>& e, int) {
  return AreLines(e) ? Measures<N>{Aside(e[0].At(1) - e[0].At(0), Along(e[1]))} : Measures<N>();
}

// Across the line. Other lines may be longer or shorter than their image.
template <class N>
Measures<N> Symmetry(const Three<N>& e, int) {
  auto& [a, b, axis] = e;
  if (axis.shape != Line || !b || a.IsRound() != b.IsRound() || (a.shape == Line) != (b.shape == Line)) return {};
  Vector<N> along = Along(axis), across(-along.y, along.x, 0);
  auto image = [&](const Vector<N>& point) { return point - N(2) * Beside(axis, point) * across; };
  if (a.shape == Line) return {Beside(b, image(a.At(0))), Beside(b, image(a.At(1)))};
  Vector<N> apart = b.At(0) - image(a.At(0));
  Measures<N> measures{apart.x, apart.y};
  if (a.IsRound()) measures.push_back(Radius(a) - Radius(b));
  return measures;
}

// A point, of a line.
template <class N>
Measures<N> MiddleOf(const Three<N>& e, int) {
  auto [line, point, third] = LineFirst(e);
  if (line.shape != Line || point.shape != Drawn::Point || third) return {};
  Vector<N> apart = point.At(0) - N(0.5) * (line.At(0) + line.At(1));
  return {apart.x, apart.y};
}

// The third element lies as far from the first as from the second.
template <class N>
Measures<N> Equidistance(const Three<N>& e, int) {
  auto& [a, b, middle] = e;
  if (!HasPlace(middle) || !b || (a.shape == Line) != (b.shape == Line)) return {};
  return {Size(ShortestDistance(a, middle, 1)[0]) - Size(ShortestDistance(b, middle, 1)[0])};
}

// How far the ends of the shorter line lie apart across the longer one, or along it.
template <class N, bool isAlong>
Measures<N> EndsApart(const Three<N>& e, int) {
  Vector<N> a = e[0].At(1) - e[0].At(0), b = e[1].At(1) - e[1].At(0);
  N lengthA = Length(a), lengthB = Length(b);
  return {(isAlong ? Dot(a, b) : Aside(a, b)) / (ValueOf(lengthA) > ValueOf(lengthB) ? lengthA : lengthB)};
}

// How far the ends of a line or an arc lie apart along one coordinate.
template <class N, bool isUp>
Measures<N> EndsDiffer(const Three<N>& e, int) {
  const int first = e[0].shape == Drawn::Arc;
  const Vector<N> along = e[0].At(first + 1) - e[0].At(first);
  return {isUp ? along.y : along.x};
}

// The same for the starts of lines, or the centres of round curves.
template <class N, bool isUp>
Measures<N> StartsDiffer(const Three<N>& e, int) {
  const Vector<N> apart = e[1].At(0) - e[0].At(0);
  return {isUp ? apart.y : apart.x};
}

template <class N>
Measures<N> RadiiDiffer(const Three<N>& e, int) {
  return {Radius(e[0]) - Radius(e[1])};
}

template <class N>
Measures<N> Roundness(const Three<N>& e, int) {
  return {Apart(e[0].At(0), e[0].At(1)) - Apart(e[0].At(0), e[0].At(2))};
}

// Lines turn evenly about their middle and arcs about their centre, so that what turns round does not shrink on its
// way. All that makes half a turn goes the same way round.
template <class N>
Measures<N> WayTo(const Three<N>& e, int) {
  auto& [a, there, third] = e;
  auto middle = [](const Seen<N>& seen) {
    return seen.shape == Line ? N(0.5) * (seen.At(0) + seen.At(1)) : seen.At(0);
  };
  Vector<N> off = middle(a) - middle(there);
  Measures<N> measures{off.x, off.y};
  if (a.shape == Drawn::Circle) measures.push_back(a.numbers[2] - there.numbers[2]);
  for (int i = 1; i <= (a.shape == Line ? 1 : a.shape == Drawn::Arc ? 2 : 0); ++i) {
    Vector<N> now = a.At(i) - a.At(0), then = there.At(i) - there.At(0);
    measures.push_back(Length(now) - Length(then));
    measures.push_back(Length(then) * (Turn(then, now, 0.1) + N(0.1)));
  }
  return measures;
}
}  // namespace

const Relation StaysParallel{0, "", Relation::None, 2, EndsApart<double, false>, EndsApart<Sloped, false>};
const Relation StaysPerpendicular{0, "", Relation::None, 2, EndsApart<double, true>, EndsApart<Sloped, true>};
const Relation StaysLevel{0, "", Relation::None, 1, EndsDiffer<double, true>, EndsDiffer<Sloped, true>};
const Relation StaysUpright{0, "", Relation::None, 1, EndsDiffer<double, false>, EndsDiffer<Sloped, false>};
const Relation StaysAsHigh{0, "", Relation::None, 2, StartsDiffer<double, true>, StartsDiffer<Sloped, true>};
const Relation StaysAbove{0, "", Relation::None, 2, StartsDiffer<double, false>, StartsDiffer<Sloped, false>};
const Relation StaysAsLarge{0, "", Relation::None, 2, RadiiDiffer<double>, RadiiDiffer<Sloped>};
const Relation ArcIsRound{0, "", Relation::None, 1, Roundness<double>, Roundness<Sloped>};
const Relation HasArrived{0, "", Relation::None, 1, WayTo<double>, WayTo<Sloped>};

const std::vector<Relation>& Relations() {
  static const std::vector<Relation> all = {
      {QOR2DCstType_Length, "CstType_Length", Relation::Length, 1, LengthOf<double>, LengthOf<Sloped>},
      {QOR2DCstType_Radius, "CstType_Radius", Relation::Length, 1, RadiusOf<double>, RadiusOf<Sloped>,
       Relation::SizesRound},
      {QOR2DCstType_Distance, "CstType_Distance", Relation::Length, 2, Distance<double>, Distance<Sloped>,
       Relation::Aligns | Relation::KeepsApart | Relation::HasTwoSides},
      {QOR2DCstType_Angle, "CstType_Angle", Relation::Angle, 2, AngleOf<double>, AngleOf<Sloped>,
       Relation::Directs | Relation::Turns | Relation::HasTwoSides},
      {QOR2DCstType_On, "CstType_On", Relation::None, 2, Coincidence<double>, Coincidence<Sloped>,
       Relation::Aligns | Relation::Lays},
      {QOR2DCstType_Concentric, "CstType_Concentric", Relation::None, 2, SamePlace<double>, SamePlace<Sloped>},
      {QOR2DCstType_Tangent, "CstType_Tangent", Relation::None, 2, Tangency<double>, Tangency<Sloped>,
       Relation::Turns | Relation::HasTwoSides, TangencyGap<double>},
      {QOR2DCstType_Parallel, "CstType_Parallel", Relation::None, 2, Parallelism<double>, Parallelism<Sloped>,
       Relation::Directs | Relation::Turns, nullptr, &StaysParallel},
      {QOR2DCstType_Perpend, "CstType_Perpend", Relation::None, 2, RightAngle<double>, RightAngle<Sloped>,
       Relation::Directs | Relation::Turns, nullptr, &StaysPerpendicular},
      {QOR2DCstType_MiddlePoint, "CstType_MiddlePoint", Relation::None, 2, MiddleOf<double>, MiddleOf<Sloped>},
      {QOR2DCstType_Symmetry, "CstType_Symmetry", Relation::None, 3, Symmetry<double>, Symmetry<Sloped>,
       Relation::Mirrors},
      {QOR2DCstType_EquidistantPoint, "CstType_Equidistant", Relation::None, 3, Equidistance<double>,
       Equidistance<Sloped>},
      {QOR2DCstType_Horizontal, "CstType_Horizontal", Relation::None, 1, AlongAxis<double>, AlongAxis<Sloped>,
       Relation::Directs | Relation::Turns},
      {QOR2DCstType_Vertical, "CstType_Vertical", Relation::None, 1, AlongAxis<double>, AlongAxis<Sloped>,
       Relation::Directs | Relation::Turns},
      {QOR2DCstType_Reference, "CstType_Reference", Relation::None, 1, nullptr, nullptr},
  };
  return all;
}

static Three<double> See(const Drawn& first, const Drawn& second, const Drawn& third) {
  Three<double> seen;
  for (std::size_t i = 0; i < 3; ++i) {
    const Drawn& drawn = i == 0 ? first : i == 1 ? second : third;
    seen[i].shape = drawn.shape;
    std::ranges::copy(drawn.numbers, seen[i].numbers.begin());
  }
  return seen;
}

// By how much more the measures are off on the second side than on the first one. A measure with a value is positive
// on the side where the elements lie; one without is nearer to 0.
static double Leaning(const Relation& relation, const Numbers& here, const Numbers& there) {
  auto off = [&](const Numbers& measures) {
    double sum = 0;
    for (double one : measures) sum += relation.value == Relation::None ? std::abs(one) : -one;
    return sum;
  };
  return off(there) - off(here);
}

Numbers Relation::Measure(const Drawn& first, const Drawn& second, const Drawn& third) const {
  const Three<double> seen = See(first, second, third);
  const Numbers here = measure(seen, 1), there = measure(seen, -1);
  return Leaning(*this, here, there) < 0 ? there : here;
}

bool Relation::IsMet(const Drawn& first, const Drawn& second, const Drawn& third, double value) const {
  auto isNear = [value](const Numbers& measured) {
    return !measured.empty() &&
           std::ranges::all_of(measured, [&](double one) { return std::abs(one - value) <= 1e-6; });
  };
  if (isNear(Measure(first, second, third))) return true;
  const Three<double> seen = See(first, second, third);
  return measureGaps && (isNear(measureGaps(seen, 1)) || isNear(measureGaps(seen, -1)));
}

int Relation::SideOf(const Drawn& first, const Drawn& second, const Drawn& third) const {
  const Three<double> seen = See(first, second, third);
  const double leaning = Leaning(*this, measure(seen, 1), measure(seen, -1));
  return std::abs(leaning) < Joined ? 0 : leaning < 0 ? -1 : 1;
}

// Each of them is its own image, so it cannot be that of the other one.
static bool AreSquareTo(const Drawn& axis, const Drawn& first, const Drawn& second) {
  auto isSquare = [&](const Drawn& line) {
    return line.shape == Drawn::Line && std::abs(StaysPerpendicular.Measure(line, axis, {})[0]) < Joined;
  };
  return axis.shape == Drawn::Line && isSquare(first) && isSquare(second);
}

bool Relation::Suits(const Drawn& first, const Drawn& second, const Drawn& third) const {
  if (type == QOR2DCstType_Symmetry && AreSquareTo(third, first, second)) return false;
  return first && (Fixes() ? !second && !third : !Measure(first, second, third).empty());
}

// A length changes as the line is drawn longer at either end, an angle does not. Of two lines, the ends of the other
// one may be what is measured.
bool Relation::SuitsEndless(std::array<Drawn, 3> elements, std::size_t line) const {
  auto measure = [this](const std::array<Drawn, 3>& e) { return Measure(e[0], e[1], e[2]); };
  for (int order = 0; order < 2; ++order) {
    Numbers here = measure(elements);
    for (int end : {0, 2}) {
      auto longer = elements;
      Numbers& ends = longer[line].numbers;
      for (int i : {end, end + 1}) ends[std::size_t(i)] += ends[std::size_t(i)] - ends[std::size_t((i + 2) % 4)];
      if (std::ranges::equal(here, measure(longer), [](double a, double b) { return std::abs(a - b) < Joined; }))
        return !here.empty();
    }
    std::swap(elements[0], elements[1]);
    if (line < 2) line = 1 - line;
  }
  return false;
}

template <class Fits>
static const Relation* Find(Fits&& fits) {
  auto& all = Relations();
  auto found = std::find_if(all.begin(), all.end(), fits);
  return found == all.end() ? nullptr : &*found;
}

const Relation* FindRelation(int type) {
  return Find([&](auto& relation) { return relation.type == type; });
}

const Relation* FindRelation(const QORUnicodeString& name) {
  return Find([&](auto& relation) { return name == relation.name; });
}
}  // namespace neighbours
