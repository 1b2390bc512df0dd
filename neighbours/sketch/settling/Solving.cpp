#include "neighbours/sketch/settling/Solving.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "neighbours/sketch/settling/Directions.h"

namespace neighbours {
Solving::Solving(Picture& picture, const std::vector<int>& conditions, bool keepsSides)
    : picture(picture),
      conditions(conditions),
      keepsSides(keepsSides),
      unknownOf(picture.numbers.size(), -1),
      sides(picture.conditions.size(), 1),
      start(picture.numbers) {
  for (int condition : conditions)
    for (int element : picture.conditions[std::size_t(condition)].elements) Free(element);
  asked = free.size();
  if (keepsSides) FreeFamily();
  for (std::size_t i = 0; i < picture.elements.size(); ++i)
    if (std::ranges::any_of(picture.elements[i].places, [&](int place) { return unknownOf[std::size_t(place)] >= 0; }))
      moving.push_back(int(i));
  FreeLooseEnds();
  unknowns = int(free.size());
  initial = Look();

  auto [low, high] = std::ranges::minmax(free.empty() ? Numbers{0} : start);
  size = std::max(high - low, 1.0);
  for (int condition : conditions) {
    auto& asked = picture.conditions[std::size_t(condition)];
    if (asked.relation->value == Relation::Length) size = std::max(size, asked.value);
  }
  for (int i = 0; i < int(picture.conditions.size()); ++i) offsets.push_back(OffsetFromHeld(i));
  KeepSides();
}

void Solving::Free(int element) {
  for (int place : element < 0 ? std::vector<int>() : picture.elements[std::size_t(element)].places) {
    int& unknown = unknownOf[std::size_t(place)];
    if (unknown >= 0 || picture.isHeld[std::size_t(place)]) continue;
    unknown = int(free.size());
    free.push_back(place);
  }
}

// All that is drawn on what moves may do so, too.
void Solving::FreeFamily() {
  for (std::size_t known = 0; known < free.size();) {
    known = free.size();
    for (int i = 0; i < int(picture.elements.size()); ++i)
      if (std::ranges::any_of(picture.elements[std::size_t(i)].places,
                              [&](int place) { return unknownOf[std::size_t(place)] >= 0; }))
        Free(i);
  }
}

// At a distance or angle of 0 elements stay a trace apart, so that they part again on the side where they were.
// So do lines that run on from each other.
void Solving::KeepSides() {
  constexpr double Trace = 2e-10;
  for (int condition : conditions) {
    auto& asked = picture.conditions[std::size_t(condition)];
    if (!HasSides(condition)) continue;
    if (asked.relation->value == Relation::Angle)
      asked.value = std::clamp(asked.value, Trace, QORPI - Trace);
    else
      asked.value = std::max(asked.value, Trace * size);
  }
}

// Ends without any condition follow the other end of their line. Held in place, they would turn it.
void Solving::FreeLooseEnds() {
  std::vector<bool> isAsked = picture.isHeld;
  for (auto& condition : picture.conditions)
    for (int element : condition.elements)
      for (int place : element < 0 ? std::vector<int>() : picture.elements[std::size_t(element)].places)
        isAsked[std::size_t(place)] = true;
  for (int element : moving)
    for (int place : picture.elements[std::size_t(element)].places) {
      int& unknown = unknownOf[std::size_t(place)];
      if (unknown >= 0 || isAsked[std::size_t(place)]) continue;
      unknown = int(free.size());
      free.push_back(place);
    }
}

// A line whose ends pass each other on the way is read from its other end, so that all that was measured along it or
// beside it goes on as before.
bool Solving::HasPassed(int element) const {
  return !headings.empty() && headings[std::size_t(element)] * Along(element) < 0;
}

// Nothing for what is no line.
QORMathVector2D Solving::Along(int element) const {
  auto& [shape, places] = picture.elements[std::size_t(element)];
  auto apart = [&](std::size_t i) {
    return picture.numbers[std::size_t(places[i + 2])] - picture.numbers[std::size_t(places[i])];
  };
  return shape == Drawn::Line ? QORMathVector2D(apart(0), apart(1)) : QORMathVector2D();
}

std::vector<double> Solving::Errors() {
  std::vector<double> errors;
  ForEachRow<double>([&](const Row& row, double measure) { errors.push_back(row.scale * measure); });
  return errors;
}

// Calls what is given with each unknown that a measure depends on, and the slope.
template <class Function>
static void ForEachSlope(const Picture& picture, const Picture::Condition& condition, const std::vector<int>& unknownOf,
                         const Sloped& measure, const Function& call) {
  for (std::size_t i = 0; i < 3; ++i) {
    if (condition.elements[i] < 0) continue;
    auto& places = picture.elements[std::size_t(condition.elements[i])].places;
    for (std::size_t k = 0; k < places.size(); ++k)
      if (int unknown = unknownOf[std::size_t(places[k])]; unknown >= 0) call(unknown, measure.slopes[6 * i + k]);
  }
}

std::vector<solver::Slope> Solving::Slopes() {
  std::vector<solver::Slope> slopes;
  int error = 0;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    ForEachSlope(picture, picture.conditions[std::size_t(row.condition)], unknownOf, measure,
                 [&](int unknown, double slope) {
                   slopes.push_back({error, unknown, row.scale * slope});
                 });
    ++error;
  });
  return slopes;
}

Numbers Solving::DirectionOf(const Row& row, const Sloped& measure) const {
  Numbers direction(free.size());
  ForEachSlope(picture, picture.conditions[std::size_t(row.condition)], unknownOf, measure,
               [&](int unknown, double slope) { direction[std::size_t(unknown)] += row.scale * slope; });
  return direction;
}

// By how much less the first side is off than the other one.
double Solving::Leaning(int condition) const {
  double leaning = 0;
  for (int side : {1, -1})
    for (double error : Measure<double>(condition, side)) leaning -= side * std::abs(error);
  return leaning;
}

// The middle of the element and of all that is joined to it.
QORMathPoint2D Solving::MiddleAround(int element) {
  if (!figures) figures.emplace(picture);
  QORMathVector2D sum;
  int count = 0;
  for (int one : figures->Around(element)) {
    const Drawn drawn = picture.Look(one);
    for (int i = 0; i < int(drawn.numbers.size()) / 2; ++i, ++count) sum = sum + (drawn.At(i) - QORMathPoint2D());
  }
  return QORMathPoint2D() + sum / count;
}

// What was drawn on an edge belongs to the side where the rest of its figure lies.
double Solving::LeaningOfFigures(int condition) {
  auto& elements = picture.conditions[std::size_t(condition)].elements;
  const QORMathVector2D apart = MiddleAround(elements[1]) - MiddleAround(elements[0]);
  const Numbers there = picture.numbers;
  auto& places = picture.elements[std::size_t(elements[1])].places;
  for (std::size_t i = 0; i < places.size() / 2 * 2; ++i) Number(places[i]) += i % 2 ? apart.GetY() : apart.GetX();
  const double leaning = Leaning(condition);
  picture.numbers = there;
  return leaning;
}

// The side on which the elements lie. Where that tells nothing, it is the one that was known before.
void Solving::ChooseSides() {
  rows.clear();
  for (int condition : conditions) {
    const bool isDistance = picture.conditions[std::size_t(condition)].relation->Has(Relation::KeepsApart);
    double leaning = Leaning(condition);
    if (isDistance && std::abs(leaning) < Unseen * size) leaning = LeaningOfFigures(condition);
    int& side = sides[std::size_t(condition)];
    if (std::abs(leaning) > Unseen) side = leaning < 0 ? -1 : 1;
    auto measures = Measure<Sloped>(condition, side);
    double slope = LengthOf(DirectionOf({condition, 0, 1}, measures[0]));
    for (std::size_t part = 0; part < measures.size(); ++part)
      rows.push_back({condition, part, slope > 1e-6 ? 1 / slope : 1});
  }
}

// Whether its value can be found on either side.
bool Solving::HasSides(int condition) const {
  return picture.conditions[std::size_t(condition)].relation->value != Relation::None &&
         Measure<double>(condition, 1) != Measure<double>(condition, -1);
}

// How far what has a distance from a line that stays, or comes from its old place, lies to the left of that. 0 where
// nothing has one.
double Solving::OffsetFromHeld(int condition) const {
  auto& [relation, elements, value, side] = picture.conditions[std::size_t(condition)];
  auto stays = [&](int element) {
    return picture.IsLine(element) && (picture.led.contains(element) || picture.IsHeld(element));
  };
  if (!relation->Has(Relation::KeepsApart) || elements[2] >= 0 || !(stays(elements[0]) || stays(elements[1]))) return 0;
  return Measure<double>(condition, 1)[0] + value;
}

bool Solving::HasCrossed(int condition) const {
  const double before = offsets[std::size_t(condition)], now = OffsetFromHeld(condition);
  return before * now < 0 && std::min(std::abs(before), std::abs(now)) > Joined;
}
}  // namespace neighbours
