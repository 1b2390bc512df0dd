#include "neighbours/sketch/settle.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <optional>

#include "NumKit/QORMathConstants.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/solve_sketch.h"
#include "solver/descent.h"

namespace neighbours {
Drawn Picture::Look(int element) const {
  if (element < 0) return {};
  auto& [shape, places] = elements[std::size_t(element)];
  Drawn drawn{shape, {}};
  for (int place : places) drawn.numbers.push_back(numbers[std::size_t(place)]);
  return drawn;
}

namespace {
// Conditions that have something in common to move.
class Settling : public solver::System {
 public:
  Settling(Picture& picture, const std::vector<int>& conditions);
  bool Solve(int attempts);
  Clash FindClash();

  std::vector<double> Errors() override;
  std::vector<solver::Slope> Slopes() override;

  void Keep() override { kept = picture.numbers; }

  void Step(const std::vector<double>& step) override {
    for (std::size_t i = 0; i < free.size(); ++i) Number(free[i]) = kept[std::size_t(free[i])] + step[i];
  }

 private:
  struct Row {
    int condition;
    std::size_t part;  // of what it measures
    double scale;      // from the measure to the way that something moves when it changes
  };

  double& Number(int place) { return picture.numbers[std::size_t(place)]; }

  template <class Number>
  std::vector<Number> Measure(int condition, int side) const;
  template <class Number, class Function>
  void ForEachRow(const Function& call) const;  // with its measure
  Numbers DirectionOf(const Row& row, const Sloped& measure) const;
  bool HasSides(int condition) const;
  void ChooseSides();
  double TryOtherSides(double error, solver::System& steps);
  std::vector<solver::Slope> Forms();
  void KeepIndependent(const std::vector<bool>& isChanged);
  bool GlideIn(int parts, solver::System& steps);
  bool Glide(bool isThorough, solver::System& elastic);
  bool Search(int attempts, solver::System& elastic);
  int FindVanished() const;
  bool LeadsOn(const std::vector<Drawn>& before) const;
  std::vector<Drawn> Look() const;

  Picture& picture;
  const std::vector<int>& conditions;
  std::vector<int> free, unknownOf, moving;  // places; by place; elements
  std::vector<Row> rows;
  std::vector<int> sides;  // by condition
  Numbers kept, start;
  Numbers closest;  // where the conditions come closest to holding; the start when nothing can be measured
  double least = std::numeric_limits<double>::infinity();
  int vanished = -1;
};

Settling::Settling(Picture& picture, const std::vector<int>& conditions)
    : picture(picture),
      conditions(conditions),
      unknownOf(picture.numbers.size(), -1),
      sides(picture.conditions.size(), 1),
      start(picture.numbers),
      closest(picture.numbers) {
  for (int condition : conditions)
    for (int element : picture.conditions[std::size_t(condition)].elements)
      for (int place : element < 0 ? std::vector<int>() : picture.elements[std::size_t(element)].places) {
        int& unknown = unknownOf[std::size_t(place)];
        if (unknown >= 0 || picture.isHeld[std::size_t(place)]) continue;
        unknown = int(free.size());
        free.push_back(place);
      }
  unknowns = int(free.size());
  for (std::size_t i = 0; i < picture.elements.size(); ++i)
    if (std::ranges::any_of(picture.elements[i].places, [&](int place) { return unknownOf[std::size_t(place)] >= 0; }))
      moving.push_back(int(i));

  auto [low, high] = std::ranges::minmax(free.empty() ? Numbers{0} : start);
  size = std::max(high - low, 1.0);
  for (int condition : conditions) {
    auto& asked = picture.conditions[std::size_t(condition)];
    if (asked.relation->value == Relation::Length) size = std::max(size, asked.value);
  }
}

// --- Equations ---

template <class Number>
std::vector<Number> Settling::Measure(int condition, int side) const {
  auto& [relation, elements, value] = picture.conditions[std::size_t(condition)];
  Three<Number> seen;
  for (std::size_t i = 0; i < 3; ++i) {
    if (elements[i] < 0) continue;
    auto& [shape, places] = picture.elements[std::size_t(elements[i])];
    seen[i].shape = shape;
    for (std::size_t k = 0; k < places.size(); ++k) {
      Number& number = seen[i].numbers[k] = picture.numbers[std::size_t(places[k])];
      if constexpr (std::is_same_v<Number, Sloped>) number.slopes[6 * i + k] = 1;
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

// The side on which the elements lie.
void Settling::ChooseSides() {
  rows.clear();
  for (int condition : conditions) {
    double off[2] = {};
    for (int i : {0, 1})
      for (double error : Measure<double>(condition, i ? -1 : 1)) off[i] += std::abs(error);
    int side = sides[std::size_t(condition)] = off[1] < off[0] ? -1 : 1;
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

// Small values first: what is near a line is soon on its other side. Answers the largest error left.
double Settling::TryOtherSides(double error, solver::System& steps) {
  std::vector<std::pair<double, int>> order;
  for (int condition : conditions)
    if (HasSides(condition)) order.emplace_back(picture.conditions[std::size_t(condition)].value, condition);
  std::ranges::stable_sort(order, {}, &std::pair<double, int>::first);
  for (bool isNearer = true; isNearer;) {
    isNearer = false;
    for (auto& [value, condition] : order) {
      Numbers before = picture.numbers;
      sides[std::size_t(condition)] *= -1;
      double left = solver::Descend(steps, 10);
      if (left < 0.1 * error) left = solver::Descend(steps);
      if (left <= solver::Acceptable * size) return left;
      if (left < 0.9 * error) {
        error = left;
        isNearer = true;
      } else {
        sides[std::size_t(condition)] *= -1;
        picture.numbers = before;
      }
    }
  }
  return error;
}

// --- What must not happen on the way ---

std::vector<Drawn> Settling::Look() const {
  std::vector<Drawn> seen;
  for (int element : moving) seen.push_back(picture.Look(element));
  return seen;
}

static bool IsThere(const Drawn& drawn) {
  if (drawn.shape == Drawn::Point) return true;
  if (drawn.shape == Drawn::Circle) return drawn.Radius() > Joined;
  bool hasEnds = drawn.At(drawn.shape == Drawn::Arc).DistanceTo(drawn.At(drawn.shape == Drawn::Arc ? 2 : 1)) > Joined;
  return hasEnds && (drawn.shape == Drawn::Line || drawn.Radius() > Joined);
}

int Settling::FindVanished() const {
  auto found = std::ranges::find_if(moving, [&](int element) { return !IsThere(picture.Look(element)); });
  return found == moving.end() ? -1 : *found;
}

// In one part of the way no line turns round, and no arc becomes the rest of its circle.
bool Settling::LeadsOn(const std::vector<Drawn>& before) const {
  std::vector<Drawn> now = Look();
  for (std::size_t i = 0; i < now.size(); ++i) {
    const Drawn &a = before[i], &b = now[i];
    if (!IsThere(b)) return false;
    if (a.shape == Drawn::Line && (a.At(1) - a.At(0)) * (b.At(1) - b.At(0)) <= 0) return false;
    auto sweep = [](const Drawn& arc) { return arc.Limits().high - arc.Limits().low; };
    if (a.shape == Drawn::Arc && std::abs(sweep(a) - sweep(b)) > QORPI) return false;
  }
  return true;
}

// --- Solving ---

// What elements look like: steps that keep it let one part of a drawing follow another, where the shortest ones would
// squeeze small elements between them. So the smaller an element is, the more a change of it counts.
std::vector<solver::Slope> Settling::Forms() {
  std::vector<solver::Slope> forms;
  int form = 0;
  auto add = [&](int place, double weight) {
    if (int unknown = unknownOf[std::size_t(place)]; unknown >= 0) forms.push_back({form, unknown, weight});
  };
  auto weigh = [&](double length) { return 10 * std::sqrt(size / std::max(length, Joined)); };
  auto keep = [&](int from, int to) {
    double weight = weigh(std::hypot(Number(to) - Number(from), Number(to + 1) - Number(from + 1)));
    for (int k : {0, 1}) {
      add(from + k, -weight);
      add(to + k, weight);
      ++form;
    }
  };
  for (int element : moving) {
    auto& [shape, places] = picture.elements[std::size_t(element)];
    if (shape == Drawn::Line || shape == Drawn::Arc) keep(places[0], places[2]);
    if (shape == Drawn::Arc) keep(places[0], places[4]);
    if (shape != Drawn::Circle) continue;
    add(places[2], weigh(Number(places[2])));
    ++form;
  }
  return forms;
}

// Conditions that only say again what others do would not hold on the way, when all errors shrink evenly. Those that
// changed are left out first, and among them distances, as they can be on two sides.
void Settling::KeepIndependent(const std::vector<bool>& isChanged) {
  auto order = [&](const Row& row) {
    const Relation* relation = picture.conditions[std::size_t(row.condition)].relation;
    int chosen = relation->value == Relation::None ? 0 : relation->chosen + HasSides(row.condition);
    return std::pair(bool(isChanged[std::size_t(row.condition)]), chosen);
  };
  std::ranges::stable_sort(rows, {}, order);
  std::vector<Numbers> known;  // directions at right angles to each other
  std::vector<Row> kept;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) {
    Numbers direction = DirectionOf(row, measure);
    for (int round = 0; round < 2; ++round)  // the second one takes out what rounding left
      for (auto& one : known) {
        double common = std::inner_product(one.begin(), one.end(), direction.begin(), 0.0);
        for (std::size_t i = 0; i < one.size(); ++i) direction[i] -= common * one[i];
      }
    double length = LengthOf(direction);
    if (length < 3e-3) return;
    for (double& number : direction) number /= length;
    known.push_back(direction);
    kept.push_back(row);
  });
  rows = kept;
}

bool Settling::GlideIn(int parts, solver::System& steps) {
  picture.numbers = start;
  std::vector<double> errors = Errors();
  for (int left = parts - 1; left >= 0; --left) {
    std::vector<Drawn> before = Look();
    std::vector<double> wanted = errors;
    for (double& error : wanted) error *= double(left) / parts;
    if (!solver::Glide(steps, wanted) || !LeadsOn(before)) return false;
  }
  return true;
}

// What holds at the start holds all the way. The few changed values that lead on from there may end on the other side.
bool Settling::Glide(bool isThorough, solver::System& elastic) {
  std::vector<bool> isChanged(picture.conditions.size());
  ForEachRow<double>([&](const Row& row, double measure) {
    if (std::abs(row.scale * measure) > 1e-9 * size) isChanged[std::size_t(row.condition)] = true;
  });
  KeepIndependent(isChanged);
  const std::vector<Row> independent = rows;
  const std::vector<int> sidesNow = sides;
  std::vector<int> open;
  for (const Row& row : independent)
    if (isThorough && row.part == 0 && isChanged[std::size_t(row.condition)] && HasSides(row.condition))
      open.push_back(row.condition);
  open.resize(std::min<std::size_t>(open.size(), 3));

  std::vector<solver::System*> ways{this};
  if (isThorough) ways.push_back(&elastic);
  for (unsigned turned = 0; turned < 1u << open.size(); ++turned)
    for (solver::System* steps : ways) {
      auto arrives = [&](int parts) {
        rows = independent;
        sides = sidesNow;
        for (std::size_t i = 0; i < open.size(); ++i)
          if (turned >> i & 1) sides[std::size_t(open[i])] *= -1;
        return GlideIn(parts, *steps);
      };
      constexpr int parts[] = {1, 4, 16, 64};
      if (std::ranges::none_of(parts, arrives)) continue;
      ChooseSides();
      if (solver::Descend(*steps) <= solver::Acceptable * size && FindVanished() < 0) return true;
      break;  // what was left out says something else
    }
  return false;
}

// Where no way leads on, as at the widest place of a disc, others start beside it, and small values are tried from both
// sides. The nearest place that is found counts.
bool Settling::Search(int attempts, solver::System& elastic) {
  std::optional<Numbers> best;
  double way = 0;
  for (int attempt = 0; attempt < attempts && !(best && attempt % 4 == 0); ++attempt) {
    picture.numbers = start;
    for (std::size_t i = 0; i < free.size() && attempt; ++i)
      Number(free[i]) += std::sin(double(attempt * 131 + int(i) * 71)) * size * 0.02 * std::pow(1.3, attempt);
    ChooseSides();
    double error = solver::Descend(elastic);
    if (error > solver::Acceptable * size) error = TryOtherSides(error, elastic);
    if (error < least) closest = picture.numbers;
    least = std::min(least, error);
    if (error > solver::Acceptable * size) continue;
    if (int gone = FindVanished(); gone >= 0) {
      vanished = gone;
      continue;
    }
    double moved = 0;
    for (int place : free) moved += std::pow(Number(place) - start[std::size_t(place)], 2);
    if (best && moved >= way) continue;
    best = picture.numbers;
    way = moved;
  }
  if (best) picture.numbers = *best;
  return bool(best);
}

bool Settling::Solve(int attempts) {
  ChooseSides();
  std::vector<double> errors = Errors();
  if (std::ranges::all_of(errors, [&](double error) { return std::abs(error) <= solver::Precision * size; }))
    return true;
  solver::Elastic elastic(*this, Forms());
  return Glide(attempts > 2, elastic) || Search(attempts, elastic);
}

// Of those that do not hold where all come closest to it, the ones without which the rest would hold.
Clash Settling::FindClash() {
  picture.numbers = closest;
  ChooseSides();
  std::vector<int> clash;
  ForEachRow<double>([&](const Row& row, double measure) {
    bool isOff = std::abs(row.scale * measure) > 1e-6 * size;
    if (isOff && (clash.empty() || clash.back() != row.condition)) clash.push_back(row.condition);
  });
  if (clash.empty()) clash = conditions;  // they hold, but something is gone
  constexpr std::size_t Many = 24;        // each further look costs another solution
  for (int condition : clash.size() > Many ? std::vector<int>() : std::vector(clash)) {
    std::vector<int> rest = clash;
    std::erase(rest, condition);
    Picture without = picture;
    if (!rest.empty() && !Settling(without, rest).Solve(2)) clash = rest;
  }
  picture.numbers = start;
  return {clash, vanished};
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
  if (relation->type != QOR2DCstType_Horizontal && relation->type != QOR2DCstType_Vertical) return relation;
  QORMathVector2D line = first.At(1) - first.At(0), axis = second.At(1) - second.At(0);
  return std::abs(line * axis) < std::abs(line ^ axis) ? FindRelation(QOR2DCstType_Parallel) : relation;
}

Clash Settle(Picture& picture) {
  for (auto& condition : picture.conditions) condition.relation = Solvable(picture, condition);
  std::vector<std::vector<int>> unknowns;
  for (auto& condition : picture.conditions) {
    auto& places = unknowns.emplace_back();
    for (int element : condition.elements)
      if (element >= 0)
        for (int place : picture.elements[std::size_t(element)].places)
          if (!picture.isHeld[std::size_t(place)]) places.push_back(place);
  }
  Numbers start = picture.numbers;
  for (auto& group : solver::Group(unknowns, int(picture.numbers.size()))) {
    Settling settling(picture, group);
    if (settling.Solve(24)) continue;
    Clash clash = settling.FindClash();
    picture.numbers = start;
    return clash;
  }
  return {};
}
}  // namespace neighbours
