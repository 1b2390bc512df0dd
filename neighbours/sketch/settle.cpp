#include "neighbours/sketch/settle.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>
#include <set>

#include "NumKit/QORMathConstants.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/solve_sketch.h"
#include "solver/descent.h"

namespace neighbours {
// What is off by less, as a part of the drawing's size, held before.
static constexpr double Unchanged = 1e-9;

// What lies closer together, as a part of the drawing's size, does so by rounding alone.
static constexpr double Unseen = 1e-12;

// A condition is settled by others when no more than this part of its direction is left to it.
static constexpr double Settled = 1e-5;

Drawn Picture::Look(int element) const {
  if (element < 0) return {};
  auto& [shape, places] = elements[std::size_t(element)];
  Drawn drawn{shape, {}};
  for (int place : places) drawn.numbers.push_back(numbers[std::size_t(place)]);
  return drawn;
}

Numbers Picture::Measure(const Condition& condition) const {
  auto& elements = condition.elements;
  return condition.relation->Measure(Look(elements[0]), Look(elements[1]), Look(elements[2]));
}

std::vector<Picture::Slant> Picture::MeasureSlopes(const Condition& condition) const {
  auto& [relation, used, value] = condition;
  Three<Sloped> seen;
  for (std::size_t i = 0; i < 3; ++i) {
    if (used[i] < 0) continue;
    auto& [shape, places] = elements[std::size_t(used[i])];
    seen[i].shape = shape;
    for (std::size_t k = 0; k < places.size(); ++k) {
      seen[i].numbers[k] = numbers[std::size_t(places[k])];
      seen[i].numbers[k].slopes[6 * i + k] = 1;
    }
  }
  std::vector<Slant> nearest;
  double least = HUGE_VAL;
  for (int side : {1, -1}) {
    std::vector<Slant> slants;
    double sum = 0;
    for (const Sloped& measure : relation->measureSlopes(seen, side)) {
      const double off = measure.value - value;
      Slant& slant = slants.emplace_back(relation->value == Relation::Angle ? std::remainder(off, QOR2PI) : off);
      sum += std::abs(slant.off);
      for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t k = 0; used[i] >= 0 && k < elements[std::size_t(used[i])].places.size(); ++k)
          slant.slopes[elements[std::size_t(used[i])].places[k]] += measure.slopes[6 * i + k];
    }
    if (sum < least - 1e-12) least = sum, nearest = slants;
  }
  return nearest;
}

int Picture::Add(const Drawn& drawn) {
  Element element{drawn.shape, {}};
  for (double number : drawn.numbers) {
    element.places.push_back(int(numbers.size()));
    numbers.push_back(number);
  }
  isHeld.resize(numbers.size());
  elements.push_back(element);
  return int(elements.size()) - 1;
}

int Picture::AddHeld(const Drawn& drawn) {
  const int element = Add(drawn);
  for (int place : elements[std::size_t(element)].places) isHeld[std::size_t(place)] = true;
  return element;
}

std::vector<std::vector<int>> Picture::Groups() const {
  std::vector<std::vector<int>> unknowns;
  for (auto& condition : conditions) {
    auto& places = unknowns.emplace_back();
    for (int element : condition.elements)
      if (element >= 0)
        for (int place : elements[std::size_t(element)].places)
          if (!isHeld[std::size_t(place)]) places.push_back(place);
  }
  return solver::Group(unknowns, int(numbers.size()));
}

namespace {
// Conditions that have something in common to move.
class Settling : public solver::System {
 public:
  Settling(Picture& picture, const std::vector<int>& conditions, bool keepsSides = false);
  bool Solve(int ways, int attempts);
  std::vector<int> FindCore();
  std::vector<int> FindShrinking();
  std::vector<int> FindOthers(const std::vector<int>& known);
  bool CanHold(int attempts);

  std::vector<double> Errors() override;
  std::vector<solver::Slope> Slopes() override;

  bool HasTurned() const { return HasTurned(initial); }

  int vanished = -1;     // what would have to shrink to nothing
  bool mayTurn = false;  // whether a drawing that is turned inside out counts

  void Keep() override { kept = picture.numbers; }

  double Share(const std::vector<double>& step) const override;

  void Step(const std::vector<double>& step) override {
    for (std::size_t i = 0; i < free.size(); ++i) Number(free[i]) = kept[std::size_t(free[i])] + step[i];
  }

 private:
  struct Row {
    int condition;
    std::size_t part;  // of what it measures
    double scale;      // from the measure to the way that something moves when it changes
  };

  // Where the ends of a line lie along one coordinate.
  struct Span {
    int line, low, high;
  };

  void Free(int element);
  void FreeFamily();
  void FreeLooseEnds();
  void KeepSides();
  QORMathVector2D Along(int element) const;
  bool HasPassed(int element) const;

  double& Number(int place) { return picture.numbers[std::size_t(place)]; }

  template <class Number>
  std::vector<Number> Measure(int condition, int side) const;
  template <class Number, class Function>
  void ForEachRow(const Function& call) const;  // with its measure
  Numbers DirectionOf(const Row& row, const Sloped& measure) const;
  bool HasSides(int condition) const;
  double OffsetFromHeld(int condition) const;
  bool HasCrossed(int condition) const;
  double Leaning(int condition) const;
  QORMathPoint2D MiddleAround(int element) const;
  double LeaningOfFigures(int condition);
  void ChooseSides();
  std::vector<solver::Slope> Forms();
  void KeepIndependent();
  std::vector<Span> FindSpans();
  solver::Inertia InertiaWith(const std::vector<Span>& spans) const;
  bool GlideStraight();
  bool GlideIn(int parts, double rest, const std::vector<Span>& spans = {});
  int FindVanishing();
  Numbers GrowthOf(int element);
  Numbers GrowthOf(const std::vector<Span>& spans) const;
  bool IsSettled(const Numbers& direction) const;
  bool Glide();
  double Off(const Row& row) const;
  bool ReachInTurn(int ways, solver::System& elastic);
  bool ReachRest(std::vector<Row> held, const std::vector<Row>& open, solver::System& elastic, int& ways);
  bool Reach(const Row& row, bool isOther, solver::System& elastic);
  bool PassOver(const Row& row, solver::System& elastic);
  void StartBeside(int attempt, double way);
  bool Search(int attempts, solver::System& elastic);
  int FindVanished() const;
  bool HasTurned(const std::vector<Drawn>& before) const;
  bool IsSound(const std::vector<Drawn>& before);
  bool LeadsOn(const std::vector<Drawn>& before) const;
  std::vector<Drawn> Look() const;

  Picture& picture;
  const std::vector<int>& conditions;
  const bool keepsSides;                     // lines neither shrink nor turn round where others can give way
  std::vector<int> free, unknownOf, moving;  // places; by place; elements
  std::size_t asked;                         // so many of the free ones have conditions
  std::vector<Drawn> initial;                // what moves, at the start
  std::vector<Row> rows;
  std::vector<int> sides;    // by condition
  Numbers offsets;           // by condition, at the start
  bool isFreeFirst = false;  // how the changed values follow each other
  Numbers kept, start;
  std::vector<Span> squeezed;             // what would shrink to nothing together
  std::vector<QORMathVector2D> headings;  // of elements on a way on which lines may pass nothing
};

Settling::Settling(Picture& picture, const std::vector<int>& conditions, bool keepsSides)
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

void Settling::Free(int element) {
  for (int place : element < 0 ? std::vector<int>() : picture.elements[std::size_t(element)].places) {
    int& unknown = unknownOf[std::size_t(place)];
    if (unknown >= 0 || picture.isHeld[std::size_t(place)]) continue;
    unknown = int(free.size());
    free.push_back(place);
  }
}

// All that is drawn on what moves may do so, too.
void Settling::FreeFamily() {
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
void Settling::KeepSides() {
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
void Settling::FreeLooseEnds() {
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

// --- Equations ---

// A line whose ends pass each other on the way is read from its other end, so that all that was measured along it or
// beside it goes on as before.
bool Settling::HasPassed(int element) const {
  return !headings.empty() && headings[std::size_t(element)] * Along(element) < 0;
}

// Nothing for what is no line.
QORMathVector2D Settling::Along(int element) const {
  auto& [shape, places] = picture.elements[std::size_t(element)];
  auto apart = [&](std::size_t i) {
    return picture.numbers[std::size_t(places[i + 2])] - picture.numbers[std::size_t(places[i])];
  };
  return shape == Drawn::Line ? QORMathVector2D(apart(0), apart(1)) : QORMathVector2D();
}

template <class Number>
std::vector<Number> Settling::Measure(int condition, int side) const {
  auto& [relation, elements, value] = picture.conditions[std::size_t(condition)];
  Three<Number> seen;
  for (std::size_t i = 0; i < 3; ++i) {
    if (elements[i] < 0) continue;
    auto& [shape, places] = picture.elements[std::size_t(elements[i])];
    seen[i].shape = shape;
    bool isPassed = HasPassed(elements[i]);
    for (std::size_t k = 0; k < places.size(); ++k) {
      std::size_t read = isPassed ? (k + 2) % 4 : k;
      Number& number = seen[i].numbers[k] = picture.numbers[std::size_t(places[read])];
      if constexpr (std::is_same_v<Number, Sloped>) number.slopes[6 * i + read] = 1;
    }
  }
  std::vector<Number> measured;
  if constexpr (std::is_same_v<Number, Sloped>)
    measured = relation->measureSlopes(seen, side);
  else
    measured = relation->measure(seen, side);
  for (Number& one : measured) {
    using solver::ValueOf;
    double left = ValueOf(one) - value;
    if (relation->value == Relation::Angle) left = std::remainder(left, QOR2PI);
    one = one + Number(left - ValueOf(one));
  }
  return measured;
}

template <class Number, class Function>
void Settling::ForEachRow(const Function& call) const {
  std::vector<Number> measured;
  int last = -1;
  for (const Row& row : rows) {
    if (row.condition != last) measured = Measure<Number>(row.condition, sides[std::size_t(row.condition)]);
    last = row.condition;
    call(row, measured[row.part]);
  }
}

std::vector<double> Settling::Errors() {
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

std::vector<solver::Slope> Settling::Slopes() {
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

Numbers Settling::DirectionOf(const Row& row, const Sloped& measure) const {
  Numbers direction(free.size());
  ForEachSlope(picture, picture.conditions[std::size_t(row.condition)], unknownOf, measure,
               [&](int unknown, double slope) { direction[std::size_t(unknown)] += row.scale * slope; });
  return direction;
}

static double LengthOf(const Numbers& direction) {
  return std::sqrt(std::inner_product(direction.begin(), direction.end(), direction.begin(), 0.0));
}

namespace {
// Directions at right angles to each other.
class Directions {
 public:
  // What none of them has in common with it.
  Numbers Beyond(Numbers direction) const {
    for (int round = 0; round < 2; ++round)  // the second one takes out what rounding left
      for (auto& one : known) {
        double common = std::inner_product(one.begin(), one.end(), direction.begin(), 0.0);
        for (std::size_t i = 0; i < one.size(); ++i) direction[i] -= common * one[i];
      }
    return direction;
  }

  // Answers whether that much of it is new.
  bool Add(const Numbers& direction, double least) {
    Numbers beyond = Beyond(direction);
    double length = LengthOf(beyond);
    if (length < least) return false;
    for (double& number : beyond) number /= length;
    known.push_back(beyond);
    return true;
  }

 private:
  std::vector<Numbers> known;
};
}  // namespace

// By how much less the first side is off than the other one.
double Settling::Leaning(int condition) const {
  double leaning = 0;
  for (int side : {1, -1})
    for (double error : Measure<double>(condition, side)) leaning -= side * std::abs(error);
  return leaning;
}

// The middle of the element and of all that is joined to it.
QORMathPoint2D Settling::MiddleAround(int element) const {
  std::vector<std::vector<int>> places;
  for (auto& one : picture.elements) places.push_back(one.places);
  QORMathVector2D sum;
  int count = 0;
  for (auto& joined : solver::Group(places, int(picture.numbers.size()))) {
    if (!std::ranges::count(joined, element)) continue;
    for (int one : joined)
      for (int i = 0; i < int(places[std::size_t(one)].size()) / 2; ++i, ++count)
        sum = sum + (picture.Look(one).At(i) - QORMathPoint2D());
  }
  return QORMathPoint2D() + sum / count;
}

// What was drawn on an edge belongs to the side where the rest of its figure lies.
double Settling::LeaningOfFigures(int condition) {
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
void Settling::ChooseSides() {
  rows.clear();
  for (int condition : conditions) {
    const bool isDistance = picture.conditions[std::size_t(condition)].relation->type == QOR2DCstType_Distance;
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
bool Settling::HasSides(int condition) const {
  return picture.conditions[std::size_t(condition)].relation->value != Relation::None &&
         Measure<double>(condition, 1) != Measure<double>(condition, -1);
}

// How far what has a distance from a line that stays lies to the left of that. 0 where nothing has one.
double Settling::OffsetFromHeld(int condition) const {
  auto& [relation, elements, value] = picture.conditions[std::size_t(condition)];
  auto stays = [&](int element) {
    auto& [shape, places] = picture.elements[std::size_t(element)];
    return shape == Drawn::Line &&
           std::ranges::all_of(places, [&](int place) { return picture.isHeld[std::size_t(place)]; });
  };
  if (relation->type != QOR2DCstType_Distance || elements[2] >= 0 || !(stays(elements[0]) || stays(elements[1])))
    return 0;
  return Measure<double>(condition, 1)[0] + value;
}

bool Settling::HasCrossed(int condition) const {
  const double before = offsets[std::size_t(condition)], now = OffsetFromHeld(condition);
  return before * now < 0 && std::min(std::abs(before), std::abs(now)) > Joined;
}

// --- What must not happen on the way ---

// How much of a step leaves each line and circle a part of its size. Beyond nothing a line would point the other way.
double Settling::Share(const std::vector<double>& step) const {
  double share = 1;
  auto moved = [&](int place) {
    int unknown = unknownOf[std::size_t(place)];
    return unknown < 0 ? 0 : step[std::size_t(unknown)];
  };
  for (int element : moving) {
    auto& [shape, places] = picture.elements[std::size_t(element)];
    double square = 0, shorter = 0;
    auto add = [&](double size, double growth) {
      square += size * size;
      shorter -= size * growth;
    };
    if (shape == Drawn::Circle) add(kept[std::size_t(places[2])], moved(places[2]));
    for (std::size_t i = 0; i < 2 && shape == Drawn::Line; ++i)
      add(kept[std::size_t(places[i + 2])] - kept[std::size_t(places[i])], moved(places[i + 2]) - moved(places[i]));
    if (shorter > 0) share = std::min(share, 0.8 * square / shorter);
  }
  return share;
}

std::vector<Drawn> Settling::Look() const {
  std::vector<Drawn> seen;
  for (int element : moving) seen.push_back(picture.Look(element));
  return seen;
}

static double SweepOf(const Drawn& arc) { return arc.Limits().high - arc.Limits().low; }

// Of an arc, the smaller one of its radius and the distance of its ends.
static double SizeOf(const Drawn& drawn) {
  if (drawn.shape == Drawn::Point) return 1;
  if (drawn.shape == Drawn::Line) return drawn.At(0).DistanceTo(drawn.At(1));
  return drawn.shape == Drawn::Circle ? drawn.Radius() : std::min(drawn.Radius(), drawn.At(1).DistanceTo(drawn.At(2)));
}

static bool IsThere(const Drawn& drawn) { return SizeOf(drawn) > Joined; }

int Settling::FindVanished() const {
  auto found = std::ranges::find_if(moving, [&](int element) { return !IsThere(picture.Look(element)); });
  return found == moving.end() ? -1 : *found;
}

// A drawing that is turned inside out is no solution: two lines keep the angle between them, but one of them points the
// other way now, or an arc became the rest of its circle. Nor is one in which the bottom of a groove lies on the other
// side of its axis.
bool Settling::HasTurned(const std::vector<Drawn>& before) const {
  if (std::ranges::any_of(conditions, [this](int condition) { return HasCrossed(condition); })) return true;
  std::vector<Drawn> now = Look();
  std::vector<QORMathVector2D> turns = {{1, 0}};  // that of the plane
  for (std::size_t i = 0; i < now.size(); ++i) {
    const Drawn &a = before[i], &b = now[i];
    if (a.shape == Drawn::Arc && std::abs(SweepOf(a) - SweepOf(b)) > QORPI) return true;
    if (a.shape != Drawn::Line) continue;
    QORMathVector2D from = a.At(1) - a.At(0), to = b.At(1) - b.At(0);
    turns.push_back(1 / from.Norm() / to.Norm() * QORMathVector2D(from * to, from ^ to));
  }
  return std::ranges::any_of(turns, [&](auto& one) {
    return std::ranges::any_of(turns, [&](auto& other) { return one * other < 0 && std::abs(one ^ other) < 1e-6; });
  });
}

// What is only a thousandth as large would have to be nothing, unless what is left of the errors is nothing beside it.
bool Settling::IsSound(const std::vector<Drawn>& before) {
  double off = 0;
  for (double error : Errors()) off = std::max(off, std::abs(error));
  for (std::size_t i = 0; i < moving.size(); ++i)
    if (double now = SizeOf(picture.Look(moving[i])); now < 1e-3 * SizeOf(initial[i]) && off > solver::Acceptable * now)
      return false;
  return FindVanished() < 0 && (mayTurn || !HasTurned(before));
}

// In one part of the way no line turns round, and no arc becomes the rest of its circle. The ends of a line that does
// not turn at all may pass each other, as those of a shoulder do between two radii.
bool Settling::LeadsOn(const std::vector<Drawn>& before) const {
  std::vector<Drawn> now = Look();
  for (std::size_t i = 0; i < now.size(); ++i) {
    const Drawn &a = before[i], &b = now[i];
    if (a.shape == Drawn::Line) {
      QORMathVector2D from = a.At(1) - a.At(0), to = b.At(1) - b.At(0);
      if (from * to <= 0 && std::abs(from ^ to) > 1e-6 * from.Norm() * std::max(to.Norm(), Joined)) return false;
    } else if (!IsThere(b)) {
      return false;
    }
    if (a.shape == Drawn::Arc && std::abs(SweepOf(a) - SweepOf(b)) > QORPI) return false;
  }
  return true;
}

// --- Solving ---

// By which factor elements grow, and above all how far they turn: steps that keep both let one part of a drawing follow
// another, where the shortest ones would squeeze or turn what lies between them.
std::vector<solver::Slope> Settling::Forms() {
  std::vector<solver::Slope> forms;
  int form = 0;
  auto add = [&](int place, double weight) {
    if (int unknown = unknownOf[std::size_t(place)]; unknown >= 0) forms.push_back({form, unknown, weight});
  };
  auto keep = [&](const int* from, const int* to) {
    double x = Number(to[0]) - Number(from[0]), y = Number(to[1]) - Number(from[1]);
    double square = std::max(x * x + y * y, Joined * Joined);
    for (auto [alongX, alongY, weight] : {std::array{x, y, 10.0}, {-y, x, 1e4}}) {
      for (auto [place, sign] : {std::pair(from, -1), {to, 1}}) {
        add(place[0], sign * weight * size * alongX / square);
        add(place[1], sign * weight * size * alongY / square);
      }
      ++form;
    }
  };
  for (int element : moving) {
    auto& [shape, places] = picture.elements[std::size_t(element)];
    if (shape == Drawn::Line || shape == Drawn::Arc) keep(&places[0], &places[2]);
    if (shape == Drawn::Arc) keep(&places[0], &places[4]);
    if (shape == Drawn::Circle) add(places[2], 10 * size / std::max(Number(places[2]), Joined)), ++form;
  }
  return forms;
}

// Conditions that only say again what others do would not hold on the way, when all errors shrink evenly. Those that
// changed are left out first, and among them distances, as they can be on two sides.
void Settling::KeepIndependent() {
  auto order = [&](const Row& row) {
    const Relation* relation = picture.conditions[std::size_t(row.condition)].relation;
    int chosen = relation->value == Relation::None ? 0 : relation->chosen + HasSides(row.condition);
    return std::pair(Off(row) > Unchanged * size, chosen);
  };
  std::ranges::stable_sort(rows, {}, order);
  Directions known;
  std::vector<Row> independent;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    if (known.Add(DirectionOf(row, measure), 3e-3)) independent.push_back(row);
  });
  rows = independent;
}

// The rest is the part of the errors that is left in the end. Two parts are uneven: what passes nothing half way has no
// direction there.
bool Settling::GlideIn(int parts, double rest, const std::vector<Span>& spans) {
  picture.numbers = start;
  headings.clear();
  for (std::size_t i = 0; i < picture.elements.size(); ++i) headings.push_back(Along(int(i)));
  std::vector<double> errors = Errors();
  bool leads = true;
  for (int left = parts - 1; leads && left >= 0; --left) {
    std::vector<Drawn> before = Look();
    std::vector<double> wanted = errors;
    for (double& error : wanted) error *= std::max(parts == 2 ? 0.618 * left : double(left) / parts, rest);
    leads = solver::Glide(*this, wanted, InertiaWith(spans)) && LeadsOn(before);
    for (std::size_t i = 0; i < headings.size(); ++i) headings[i] = (HasPassed(int(i)) ? -1 : 1) * Along(int(i));
  }
  headings.clear();
  return leads;
}

// In which direction all moves that makes the element larger.
Numbers Settling::GrowthOf(int element) {
  Numbers direction(free.size());
  auto& [shape, places] = picture.elements[std::size_t(element)];
  auto add = [&](int place, double slope) {
    if (int unknown = unknownOf[std::size_t(place)]; unknown >= 0) direction[std::size_t(unknown)] += slope;
  };
  if (shape == Drawn::Circle) add(places[2], 1);
  for (std::size_t i = 0; i < 2 && shape != Drawn::Circle; ++i) {
    double along = Number(places[i + 2]) - Number(places[i]);
    add(places[i], -along);
    add(places[i + 2], along);
  }
  double length = LengthOf(direction);
  for (double& slope : direction) slope /= length;
  return direction;
}

// All together.
Numbers Settling::GrowthOf(const std::vector<Span>& spans) const {
  Numbers direction(free.size());
  for (const Span& span : spans)
    for (auto [place, slope] : {std::pair(span.low, -1), {span.high, 1}})
      if (const int unknown = unknownOf[std::size_t(place)]; unknown >= 0) direction[std::size_t(unknown)] += slope;
  return direction;
}

bool Settling::IsSettled(const Numbers& direction) const {
  Directions known;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) { known.Add(DirectionOf(row, measure), Settled); });
  return LengthOf(known.Beyond(direction)) < Settled;
}

// A line that shrinks to nothing has no direction in the end, so no way leads quite there. Just before, all that was
// off is off by the same small part, and the line is as small. Where its constraints leave it any size, another way
// leads on.
int Settling::FindVanishing() {
  constexpr double rest = 1e-4;
  auto largest = [this] {
    double off = 0;
    for (double error : Errors()) off = std::max(off, std::abs(error));
    return off;
  };
  auto sizeOf = [this](int element) {
    Drawn drawn = picture.Look(element);
    return drawn.shape == Drawn::Line ? drawn.Limits().high : drawn.shape == Drawn::Point ? 1 : drawn.Radius();
  };
  picture.numbers = start;
  double off = largest();
  std::vector<double> sizes;
  for (int element : moving) sizes.push_back(sizeOf(element));
  if (!GlideIn(1, rest) && !GlideIn(2, rest)) return -1;
  ChooseSides();
  if (largest() > 2 * rest * off) return -1;
  std::vector<int> vanishing;
  for (std::size_t i = 0; i < moving.size(); ++i)
    if (std::abs(sizeOf(moving[i]) - rest * sizes[i]) < 0.1 * rest * sizes[i]) vanishing.push_back(moving[i]);
  picture.numbers = start;
  ChooseSides();
  auto found = std::ranges::find_if(vanishing, [this](int element) { return IsSettled(GrowthOf(element)); });
  return found == vanishing.end() ? -1 : *found;
}

// Those of all lines, slanted ones included, whose size is left open.
std::vector<Settling::Span> Settling::FindSpans() {
  std::vector<Span> spans;
  for (int element : moving) {
    auto& [shape, places] = picture.elements[std::size_t(element)];
    for (std::size_t axis = 0; axis < 2 && shape == Drawn::Line; ++axis) {
      Span span{element, places[axis], places[axis + 2]};
      if (Number(span.low) > Number(span.high)) std::swap(span.low, span.high);
      if (Number(span.high) - Number(span.low) > Joined) spans.push_back(span);
    }
  }
  Directions known;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) { known.Add(DirectionOf(row, measure), Settled); });
  std::erase_if(spans, [&](const Span& span) { return LengthOf(known.Beyond(GrowthOf(std::vector{span}))) < Settled; });
  return spans;
}

// A number counts for all corners that share it.
solver::Inertia Settling::InertiaWith(const std::vector<Span>& spans) const {
  if (!keepsSides) return {};
  solver::Inertia inertia{std::vector<double>(free.size()), {}};
  std::set<std::pair<int, int>> corners;
  for (int element : moving) {
    auto& places = picture.elements[std::size_t(element)].places;
    for (std::size_t i = 0; i < places.size(); i += 2)
      corners.emplace(places[i], i + 1 < places.size() ? places[i + 1] : -1);
  }
  for (auto& [x, y] : corners)
    for (int place : {x, y})
      if (const int unknown = place < 0 ? -1 : unknownOf[std::size_t(place)]; unknown >= 0)
        ++inertia.weights[std::size_t(unknown)];
  for (auto& [line, low, high] : spans)
    inertia.gaps.push_back({unknownOf[std::size_t(low)], unknownOf[std::size_t(high)],
                            picture.numbers[std::size_t(high)] - picture.numbers[std::size_t(low)]});
  return inertia;
}

// Where lines shrink to nothing on the way, and their length together is settled, there is no other one.
bool Settling::GlideStraight() {
  const std::vector<Span> spans = FindSpans();
  if (GlideIn(1, 0, spans)) return true;
  const Numbers there = std::exchange(picture.numbers, start);
  auto sizeOf = [](const Span& span, const Numbers& numbers) {
    return numbers[std::size_t(span.high)] - numbers[std::size_t(span.low)];
  };
  std::ranges::copy_if(spans, std::back_inserter(squeezed),
                       [&](const Span& span) { return sizeOf(span, there) < 1e-2 * sizeOf(span, start); });
  if (!squeezed.empty() && IsSettled(GrowthOf(squeezed)))
    vanished = squeezed.front().line;
  else
    squeezed.clear();
  return false;
}

// What holds at the start holds all the way, and all that changed gets there together.
bool Settling::Glide() {
  KeepIndependent();
  if (keepsSides) {
    const bool leads = GlideStraight();
    if (vanished >= 0) return false;
    ChooseSides();
    if (leads && solver::Descend(*this) <= solver::Acceptable * size && IsSound(Look())) return true;
    picture.numbers = start;
    ChooseSides();
    KeepIndependent();
  }
  if (!GlideIn(1, 0) || FindVanished() >= 0) {
    vanished = FindVanishing();
    if (vanished >= 0) return false;
    picture.numbers = start;
    ChooseSides();
    KeepIndependent();
    constexpr int parts[] = {2, 4, 16, 64};
    if (std::ranges::none_of(parts, [&](int count) { return GlideIn(count, 0); })) return false;
  }
  ChooseSides();
  const std::vector<Drawn> before = Look();
  return solver::Descend(*this) <= solver::Acceptable * size && IsSound(before);
}

double Settling::Off(const Row& row) const {
  return std::abs(row.scale * Measure<double>(row.condition, sides[std::size_t(row.condition)])[row.part]);
}

// The changed values one after the other, each on the side where it is, then on the other one.
bool Settling::ReachInTurn(int ways, solver::System& elastic) {
  picture.numbers = start;
  ChooseSides();
  std::vector<Row> held = rows;
  auto changed = std::ranges::stable_partition(held, [&](const Row& row) { return Off(row) <= Unchanged * size; });
  std::vector<Row> open(changed.begin(), changed.end());
  held.erase(changed.begin(), changed.end());
  return ReachRest(held, open, elastic, ways);
}

// What the held ones already settle must hold by itself, or something before went to the wrong side. So sizes come
// first, which have no sides, distances between points last, and of the same kind the one that has least freedom left,
// or else the one that has most. What is left when nothing has any freedom is reached all together: points that keep
// their distance may have turned past each other on the way, and turn back.
bool Settling::ReachRest(std::vector<Row> held, const std::vector<Row>& open, solver::System& elastic, int& ways) {
  Directions known;
  rows = held;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) { known.Add(DirectionOf(row, measure), Settled); });

  std::vector<Row> left;
  std::optional<Row> next;
  std::pair<int, double> first;
  for (const Row& row : open) {
    int& side = sides[std::size_t(row.condition)];
    double here = Off(row);
    side *= -1;
    if (Off(row) >= here) side *= -1;
    double freedom = LengthOf(known.Beyond(DirectionOf(row, Measure<Sloped>(row.condition, side)[row.part])));
    // Where errors touch zero without crossing it, places are only known to the root of the precision.
    if (Off(row) <= (freedom < Settled ? 1e-4 : solver::Acceptable) * size) {
      held.push_back(row);
      continue;
    }
    left.push_back(row);
    bool isSize = picture.conditions[std::size_t(row.condition)].relation->chosen == 1;
    std::pair order(isSize ? 0 : HasSides(row.condition) ? 1 : 2, isFreeFirst ? -freedom : freedom);
    if (freedom < Settled && order.first < 2) return false;
    if (freedom < Settled || (next && order >= first)) continue;
    next = row;
    first = order;
  }
  if (!next) {
    ChooseSides();
    return solver::Descend(elastic) <= solver::Acceptable * size && IsSound(initial);
  }

  std::erase_if(left, [&](const Row& row) { return row.condition == next->condition && row.part == next->part; });
  held.push_back(*next);
  const Numbers before = picture.numbers;
  const std::vector<int> sidesBefore = sides;
  for (bool isOther : {false, true}) {
    if (--ways < 0) return false;
    picture.numbers = before;
    sides = sidesBefore;
    rows = held;
    if (Reach(*next, isOther, elastic) && ReachRest(held, left, elastic, ways)) return true;
  }
  return false;
}

bool Settling::Reach(const Row& row, bool isOther, solver::System& elastic) {
  if (isOther && std::abs(offsets[std::size_t(row.condition)]) > Joined) return false;  // it would have crossed
  if (isOther && HasSides(row.condition))
    sides[std::size_t(row.condition)] *= -1;
  else if (isOther && !PassOver(row, elastic))
    return false;
  const Numbers before = picture.numbers;
  for (solver::System* steps : {&elastic, static_cast<solver::System*>(this)}) {
    picture.numbers = before;
    if (solver::Descend(*steps) <= solver::Acceptable * size && IsSound(initial)) return true;
  }
  return false;
}

// Two points that pass each other on a straight way are as far apart at two places of it: the square of their distance
// runs as a parabola. Goes to the place beyond its lowest one.
bool Settling::PassOver(const Row& row, solver::System& elastic) {
  auto& [relation, elements, value] = picture.conditions[std::size_t(row.condition)];
  if (relation->value != Relation::Length || relation->chosen == 1) return false;
  const Numbers from = picture.numbers;
  solver::Descend(elastic, 1);
  const Numbers to = picture.numbers;
  auto squareAt = [&](double way) {
    for (std::size_t i = 0; i < from.size(); ++i) picture.numbers[i] = from[i] + way * (to[i] - from[i]);
    return std::pow(Measure<double>(row.condition, 1)[0] + value, 2);
  };
  double here = squareAt(0), ahead = squareAt(1), behind = squareAt(-1);
  double bend = (ahead + behind) / 2 - here, lowest = (behind - ahead) / 4 / bend;
  double reach = lowest * lowest - (here - value * value) / bend;
  if (!(bend > 0 && reach >= 0)) return false;
  squareAt(lowest + std::copysign(std::sqrt(reach), lowest));
  return true;
}

// The first attempt starts at the place itself, each other one somewhere else, so far away as a part of the size.
void Settling::StartBeside(int attempt, double way) {
  picture.numbers = start;
  for (std::size_t i = 0; i < asked && attempt; ++i)
    Number(free[i]) += std::sin(double(attempt * 131 + int(i) * 71)) * size * way;
  ChooseSides();
}

// Where no way leads on, as at the widest place of a disc, others start beside it. The nearest place that is found
// counts.
bool Settling::Search(int attempts, solver::System& elastic) {
  std::optional<Numbers> best;
  double way = 0;
  for (int attempt = 0; attempt < attempts && !(best && attempt % 4 == 0); ++attempt) {
    StartBeside(attempt, 0.02 * std::pow(1.3, attempt));
    if (solver::Descend(elastic) > solver::Acceptable * size) continue;
    if (int gone = FindVanished(); gone >= 0) vanished = gone;
    if (!IsSound(initial)) continue;
    double moved = 0;
    for (int place : free) moved += std::pow(Number(place) - start[std::size_t(place)], 2);
    if (best && moved >= way) continue;
    best = picture.numbers;
    way = moved;
  }
  if (best) picture.numbers = *best;
  return bool(best);
}

namespace {
// Conditions whose directions settle something.
struct Settlers {
  std::vector<std::pair<int, Numbers>> all;  // by condition

  // Leaves out each one without which the others still do.
  std::vector<int> Find(const Numbers& direction) {
    for (std::size_t left = all.size(); left-- > 0;) {
      Directions others;
      for (std::size_t i = 0; i < all.size(); ++i)
        if (i != left) others.Add(all[i].second, Settled);
      if (LengthOf(others.Beyond(direction)) < Settled) all.erase(all.begin() + std::ptrdiff_t(left));
    }
    std::vector<int> conditions;
    for (auto& [condition, slope] : all) conditions.push_back(condition);
    return conditions;
  }
};
}  // namespace

static std::vector<int> Sorted(std::vector<int> conditions) {
  std::ranges::sort(conditions);
  conditions.erase(std::unique(conditions.begin(), conditions.end()), conditions.end());
  return conditions;
}

// A condition that changed and those that settle it already, as few as do. All, when none is settled.
std::vector<int> Settling::FindCore() {
  picture.numbers = start;
  ChooseSides();
  std::ranges::stable_partition(rows, [&](const Row& row) { return Off(row) <= Unchanged * size; });
  Directions known;
  Settlers settlers;
  std::vector<int> core;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    Numbers direction = DirectionOf(row, measure);
    if (!core.empty()) return;
    if (known.Add(direction, Settled)) {
      settlers.all.emplace_back(row.condition, direction);
      return;
    }
    if (Off(row) <= Unchanged * size) return;
    core = settlers.Find(direction);
    core.push_back(row.condition);
  });
  return core.empty() ? conditions : Sorted(core);
}

// The conditions that settle the size of what vanishes, as few as do.
std::vector<int> Settling::FindShrinking() {
  picture.numbers = start;
  ChooseSides();
  const Numbers direction = squeezed.empty() ? GrowthOf(vanished) : GrowthOf(squeezed);
  Settlers settlers;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    settlers.all.emplace_back(row.condition, DirectionOf(row, measure));
  });
  return Sorted(settlers.Find(direction));
}

bool Settling::Solve(int ways, int attempts) {
  ChooseSides();
  std::vector<double> errors = Errors();
  if (std::ranges::all_of(errors, [&](double error) { return std::abs(error) <= solver::Precision * size; }))
    return true;
  solver::Elastic elastic(*this, [&] { return Forms(); });
  if (Glide()) return true;
  if (vanished >= 0) return false;
  for (bool order : {false, true}) {
    isFreeFirst = order;
    if (ReachInTurn(ways, elastic)) return true;
  }
  return Search(attempts, elastic);
}

// What does not hold here, except for the known ones.
std::vector<int> Settling::FindOthers(const std::vector<int>& known) {
  ChooseSides();
  std::vector<int> others;
  for (const Row& row : rows)
    if (Off(row) > solver::Acceptable * size && !std::ranges::count(known, row.condition) &&
        !std::ranges::count(others, row.condition))
      others.push_back(row.condition);
  return others;
}

// Whether there is a place where all hold, near or far: every other attempt looks for it where one distance is measured
// on the other side. What vanishes in all places that are found is the reason.
bool Settling::CanHold(int attempts) {
  std::vector<int> sided;
  for (int condition : conditions)
    if (HasSides(condition)) sided.push_back(condition);
  std::set<int> gone;
  for (int attempt = 0; attempt < attempts; ++attempt) {
    std::size_t other = attempt % 2 ? std::size_t(attempt / 2) : sided.size();
    StartBeside(other < sided.size() ? 0 : attempt, 0.02 * std::pow(2, attempt % 5));
    if (other < sided.size()) sides[std::size_t(sided[other])] *= -1;
    if (solver::Descend(*this, 20) > solver::Acceptable * size) continue;
    if (IsSound(initial)) return true;
    gone.insert(FindVanished());
  }
  vanished = gone.size() == 1 ? *gone.begin() : -1;
  return false;
}
}  // namespace

// Some conditions take another form where they could not be solved as they stand. A distance of 0 has no direction:
// both places are one then. A steep line that becomes horizontal turns; it would vanish if its ends only met at one
// height.
static const Relation* Solvable(const Picture& picture, const Picture::Condition& condition) {
  auto& [relation, elements, value] = condition;
  Drawn first = picture.Look(elements[0]), second = picture.Look(elements[1]);
  if (relation->type == QOR2DCstType_Distance && value == 0 && elements[2] < 0) {
    const Relation* same = FindRelation(QOR2DCstType_Concentric);
    return same->Suits(first, second, {}) ? same : relation;
  }
  for (auto& [type, stays] :
       {std::pair(QOR2DCstType_Parallel, &StaysParallel), {QOR2DCstType_Perpend, &StaysPerpendicular}})
    if (relation->type == type && std::abs(relation->Measure(first, second, {})[0]) < Unchanged) return stays;
  if (relation->type != QOR2DCstType_Horizontal && relation->type != QOR2DCstType_Vertical) return relation;
  QORMathVector2D line = first.At(1) - first.At(0), axis = second.At(1) - second.At(0);
  return std::abs(line * axis) < std::abs(line ^ axis) ? FindRelation(QOR2DCstType_Parallel) : relation;
}

// Of two lines, the ends of one are measured from the other. From a short line far away they would hardly differ, so
// these are the ends of the shorter one, or of the one that can move.
static void MeasureFromLonger(const Picture& picture, Picture::Condition& condition) {
  auto& [relation, elements, value] = condition;
  bool isEither = relation->type == QOR2DCstType_Distance || relation->type == QOR2DCstType_On;
  if (!isEither || elements[2] >= 0) return;
  Drawn first = picture.Look(elements[0]), second = picture.Look(elements[1]);
  if (first.shape != Drawn::Line || second.shape != Drawn::Line) return;
  auto rank = [&](int element, const Drawn& line) {
    return std::pair(picture.isHeld[std::size_t(picture.elements[std::size_t(element)].places[0])], line.Limits().high);
  };
  if (rank(elements[0], first) < rank(elements[1], second)) std::swap(elements[0], elements[1]);
}

// Hardly any drawing needs a tenth of them.
static constexpr int Ways = 20;

namespace {
// Looks for conditions that cannot all hold, and for none beside them. A drawing in which some hold proves for good
// that these can; that there is none is only known from a long search. So all drawings that were found are remembered.
class Contradiction {
 public:
  Contradiction(Picture& picture, const std::vector<int>& all) : picture(picture), all(all), start(picture.numbers) {}

  Clash Find(const std::vector<int>& core);

 private:
  struct Found {
    Numbers numbers;
    std::vector<int> broken;  // the conditions that do not hold there
    bool hasTurned;
  };

  static constexpr int Long = 30;  // attempts

  std::vector<int> WithArcs(std::vector<int> some) const;
  const Found* Known(const std::vector<int>& some) const;
  bool CanHold(const std::vector<int>& some, int attempts);
  bool Remember(const std::vector<int>& some, bool hasTurned);
  bool CanSettle(const std::vector<int>& some);
  std::vector<int> Shrink(const std::vector<int>& some, int attempts);

  Picture& picture;
  const std::vector<int>& all;
  const Numbers start;
  std::vector<Found> known;
  int vanished = -1;
  bool mayTurn = true;
};

// Arcs that have other conditions are round as well, or these could hold where nothing can be drawn.
std::vector<int> Contradiction::WithArcs(std::vector<int> some) const {
  auto elementsOf = [&](int condition) { return picture.conditions[std::size_t(condition)].elements; };
  auto isRoundness = [&](int condition) { return picture.conditions[std::size_t(condition)].relation == &ArcIsRound; };
  const std::vector<int> others = some;
  for (int round : all) {
    auto needsIt = [&](int other) {
      return !isRoundness(other) && std::ranges::count(elementsOf(other), elementsOf(round)[0]);
    };
    if (isRoundness(round) && !std::ranges::count(others, round) && std::ranges::any_of(others, needsIt))
      some.push_back(round);
  }
  return some;
}

const Contradiction::Found* Contradiction::Known(const std::vector<int>& some) const {
  auto found = std::ranges::find_if(known, [&](const Found& one) {
    return mayTurn >= one.hasTurned &&
           std::ranges::none_of(one.broken, [&](int condition) { return std::ranges::count(some, condition); });
  });
  return found == known.end() ? nullptr : &*found;
}

bool Contradiction::Remember(const std::vector<int>& some, bool hasTurned) {
  known.push_back({picture.numbers, Settling(picture, all).FindOthers(some), hasTurned});
  return true;
}

bool Contradiction::CanHold(const std::vector<int>& some, int attempts) {
  if (some.empty() || Known(some)) return true;
  picture.numbers = start;
  Settling settling(picture, some);
  settling.mayTurn = mayTurn;
  bool found = settling.CanHold(attempts);
  vanished = settling.vanished;
  return found && Remember(some, mayTurn && settling.HasTurned());
}

// The same, and where it is likely to be the nearest place.
bool Contradiction::CanSettle(const std::vector<int>& some) {
  if (Known(some)) return true;
  picture.numbers = start;
  return Settling(picture, some).Solve(Ways, 8) ? Remember(some, false) : CanHold(some, Long);
}

// Leaves out each one without which the others still cannot hold.
std::vector<int> Contradiction::Shrink(const std::vector<int>& some, int attempts) {
  std::vector<int> least = some;
  for (int condition : some) {
    std::vector<int> rest = least;
    std::erase(rest, condition);
    rest = WithArcs(rest);
    if (rest.size() < least.size() && !CanHold(rest, attempts)) least = rest;
  }
  return least;
}

// When a few conditions can hold alone, those that do not hold there join them. Most of what is left out then needs no
// long search; when it did, the rest is found to hold after all. Only when all would hold turned inside out does that
// not count.
Clash Contradiction::Find(const std::vector<int>& core) {
  std::vector<int> few = core;
  for (;;) {
    while (few = WithArcs(few), CanSettle(few)) {
      const Found& found = *Known(few);
      picture.numbers = found.numbers;
      few.insert(few.end(), found.broken.begin(), found.broken.end());
      if (!found.broken.empty()) continue;
      if (!found.hasTurned) return {};
      mayTurn = false;
      few = core;
    }
    std::vector<int> least = few;
    for (int attempts : {4, 16, 64}) {
      least = Shrink(few, attempts);
      if (!CanSettle(least)) break;
      least = few;
    }
    if (Known(least)) continue;
    std::ranges::sort(least);
    return {least, vanished};
  }
}
}  // namespace

// Conditions in the form in which they are solved.
static void Prepare(Picture& picture) {
  for (auto& condition : picture.conditions) {
    condition.relation = Solvable(picture, condition);
    MeasureFromLonger(picture, condition);
  }
}

Clash Settle(Picture& picture) {
  Prepare(picture);
  Numbers start = picture.numbers;
  for (auto& group : picture.Groups()) {
    Settling all(picture, group);
    if (all.Solve(Ways, 0)) continue;
    const std::vector<int> few = all.vanished >= 0 ? all.FindShrinking() : all.FindCore();  // from the start again
    Clash clash = all.vanished >= 0 ? Clash{few, all.vanished} : Contradiction(picture, group).Find(few);
    if (clash.conditions.empty()) continue;
    picture.numbers = start;
    return clash;
  }
  return {};
}

// Conditions that have something in common by what is drawn, too.
static std::vector<std::vector<int>> FamiliesOf(const Picture& picture) {
  Picture joined = picture;
  for (int i = 0; i < int(picture.elements.size()); ++i) joined.conditions.push_back({nullptr, {i, -1, -1}});
  std::vector<std::vector<int>> families = joined.Groups();
  for (auto& family : families)
    std::erase_if(family, [&](int one) { return std::size_t(one) >= picture.conditions.size(); });
  std::erase_if(families, [](auto& family) { return family.empty(); });
  return families;
}

Clash SettleStraight(Picture& picture) {
  Prepare(picture);
  for (auto& group : FamiliesOf(picture)) {
    Settling all(picture, group, true);
    if (!all.Solve(2, 0)) return {all.vanished >= 0 ? all.FindShrinking() : all.FindCore(), all.vanished};
  }
  return {};
}
}  // namespace neighbours
