#include "neighbours/sketch/Relation.h"

#include <algorithm>
#include <cmath>

#include "knowledge/outside/sketch_codes.h"

namespace neighbours {
namespace {
constexpr auto Line = Drawn::Line;

QORMathVector2D Along(const Drawn& line) {
  QORMathVector2D along = line.At(1) - line.At(0);
  return along / along.Norm();
}

// Measures that are to become 0 have a sign, those that are compared with a value have none.
double Side(const Drawn& line, const QORMathPoint2D& point) { return Along(line) ^ (point - line.At(0)); }

double Off(const Drawn& line, const QORMathPoint2D& point) { return std::abs(Side(line, point)); }

double Turn(const Drawn& a, const Drawn& b) { return std::atan2(Along(a) ^ Along(b), Along(a) * Along(b)); }

// A point, or the centre of a round curve.
bool HasPlace(const Drawn& drawn) { return drawn && drawn.shape != Line; }

bool AreLines(const Drawn& a, const Drawn& b) { return a.shape == Line && b.shape == Line; }

using MeasureOfPair = Numbers (*)(const Drawn&, const Drawn&);

template <MeasureOfPair Measure>
Numbers Pair(const Drawn& a, const Drawn& b, const Drawn& third) {
  return third ? Numbers() : Measure(a, b);
}

// The line comes first.
template <MeasureOfPair Measure>
Numbers Either(const Drawn& a, const Drawn& b, const Drawn& third) {
  return b.shape == Line && a.shape != Line ? Pair<Measure>(b, a, third) : Pair<Measure>(a, b, third);
}

// Lines keep their distance when both ends of one lie equally far on the same side of the other.
Numbers ShortestDistance(const Drawn& a, const Drawn& b) {
  if (AreLines(a, b)) {
    double start = Side(a, b.At(0)), end = Side(a, b.At(1)), side = start + end < 0 ? -1 : 1;
    return {side * start, side * end};
  }
  if (!HasPlace(b)) return {};
  return {a.shape == Line ? Off(a, b.At(0)) : a.At(0).DistanceTo(b.At(0))};
}

Numbers Distance(const Drawn& a, const Drawn& b, const Drawn& direction) {
  if (!direction) return Either<ShortestDistance>(a, b, direction);
  if (!HasPlace(a) || !HasPlace(b) || direction.shape != Line) return {};
  return {std::abs((b.At(0) - a.At(0)) * Along(direction))};
}

Numbers LengthOf(const Drawn& a, const Drawn& direction) {
  if (a.shape != Line || (direction && direction.shape != Line)) return {};
  return {direction ? std::abs((a.At(1) - a.At(0)) * Along(direction)) : a.At(0).DistanceTo(a.At(1))};
}

Numbers RadiusOf(const Drawn& a, const Drawn& b) { return a.IsRound() && !b ? Numbers{a.Radius()} : Numbers(); }

Numbers AngleOf(const Drawn& a, const Drawn& b) { return AreLines(a, b) ? Numbers{std::abs(Turn(a, b))} : Numbers(); }

Numbers Coincidence(const Drawn& a, const Drawn& b) {
  if (AreLines(a, b)) return {Side(a, b.At(0)), Side(a, b.At(1))};
  if (a.shape == Line) return b.shape == Drawn::Point ? Numbers{Side(a, b.At(0))} : Numbers();
  const Drawn &curve = a.IsRound() ? a : b, &point = a.IsRound() ? b : a;
  if (point.shape != Drawn::Point || !curve.IsRound()) return {};
  return {curve.At(0).DistanceTo(point.At(0)) - curve.Radius()};
}

Numbers SamePlace(const Drawn& a, const Drawn& b) {
  if (!HasPlace(a) || !HasPlace(b)) return {};
  QORMathVector2D apart = b.At(0) - a.At(0);
  return {apart.GetX(), apart.GetY()};
}

Numbers Tangency(const Drawn& a, const Drawn& b) {
  if (!b.IsRound()) return {};
  if (a.shape == Line) return {Off(a, b.At(0)) - b.Radius()};
  if (!a.IsRound()) return {};
  double apart = a.At(0).DistanceTo(b.At(0)), outside = apart - (a.Radius() + b.Radius()),
         inside = apart - std::abs(a.Radius() - b.Radius());
  return {std::abs(inside) < std::abs(outside) ? inside : outside};
}

// The lines may run either way. What is looked for lies in the middle of the range, where the angle changes evenly.
Numbers Parallelism(const Drawn& a, const Drawn& b) {
  return AreLines(a, b) ? Numbers{std::remainder(Turn(a, b), QORPI)} : Numbers();
}

Numbers RightAngle(const Drawn& a, const Drawn& b) {
  return AreLines(a, b) ? Numbers{std::abs(Turn(a, b)) - QORPIBY2} : Numbers();
}

// How far the ends of the line lie apart across a direction of the axis.
Numbers AlongAxis(const Drawn& line, const Drawn& direction) {
  return AreLines(line, direction) ? Numbers{(line.At(1) - line.At(0)) ^ Along(direction)} : Numbers();
}

// Across the line. Other lines may be longer or shorter than their image.
Numbers Symmetry(const Drawn& a, const Drawn& b, const Drawn& axis) {
  if (axis.shape != Line || !b || a.IsRound() != b.IsRound() || (a.shape == Line) != (b.shape == Line)) return {};
  auto image = [&](const QORMathPoint2D& point) {
    return point - 2 * Side(axis, point) * QORMathVector2D(-Along(axis).GetY(), Along(axis).GetX());
  };
  if (a.shape == Line) return {Side(b, image(a.At(0))), Side(b, image(a.At(1)))};
  QORMathVector2D apart = b.At(0) - image(a.At(0));
  Numbers numbers{apart.GetX(), apart.GetY()};
  if (a.IsRound()) numbers.push_back(a.Radius() - b.Radius());
  return numbers;
}

// A point, of a line.
Numbers MiddleOf(const Drawn& line, const Drawn& point) {
  if (line.shape != Line || point.shape != Drawn::Point) return {};
  QORMathVector2D apart = point.At(0) - (line.At(0) + line.At(1)) / 2;
  return {apart.GetX(), apart.GetY()};
}

// The third element lies as far from the first as from the second.
Numbers Equidistance(const Drawn& a, const Drawn& b, const Drawn& middle) {
  if (!HasPlace(middle) || !b || (a.shape == Line) != (b.shape == Line)) return {};
  return {ShortestDistance(a, middle)[0] - ShortestDistance(b, middle)[0]};
}
}  // namespace

const std::vector<Relation>& Relations() {
  static const std::vector<Relation> all = {
      {QOR2DCstType_Length, "CstType_Length", Relation::Length, 1, Pair<LengthOf>},
      {QOR2DCstType_Radius, "CstType_Radius", Relation::Length, 1, Pair<RadiusOf>},
      {QOR2DCstType_Distance, "CstType_Distance", Relation::Length, 2, Distance},
      {QOR2DCstType_Angle, "CstType_Angle", Relation::Angle, 2, Pair<AngleOf>},
      {QOR2DCstType_On, "CstType_On", Relation::None, 2, Either<Coincidence>},
      {QOR2DCstType_Concentric, "CstType_Concentric", Relation::None, 2, Pair<SamePlace>},
      {QOR2DCstType_Tangent, "CstType_Tangent", Relation::None, 2, Either<Tangency>},
      {QOR2DCstType_Parallel, "CstType_Parallel", Relation::None, 2, Pair<Parallelism>},
      {QOR2DCstType_Perpend, "CstType_Perpend", Relation::None, 2, Pair<RightAngle>},
      {QOR2DCstType_MiddlePoint, "CstType_MiddlePoint", Relation::None, 2, Either<MiddleOf>},
      {QOR2DCstType_Symmetry, "CstType_Symmetry", Relation::None, 3, Symmetry},
      {QOR2DCstType_EquidistantPoint, "CstType_Equidistant", Relation::None, 3, Equidistance},
      {QOR2DCstType_Horizontal, "CstType_Horizontal", Relation::None, 1, Pair<AlongAxis>},
      {QOR2DCstType_Vertical, "CstType_Vertical", Relation::None, 1, Pair<AlongAxis>},
      {QOR2DCstType_Reference, "CstType_Reference", Relation::None, 1, nullptr},
  };
  return all;
}

bool Relation::Suits(const Drawn& first, const Drawn& second, const Drawn& third) const {
  return first && (Holds() ? !second && !third : !measure(first, second, third).empty());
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
