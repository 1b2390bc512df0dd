// Ways along slopes, on which all that changed gets to its value together.
#include "neighbours/sketch/settling/Solving.h"

#include <algorithm>
#include <cmath>

#include "neighbours/sketch/settling/Directions.h"

namespace neighbours {
// By which factor elements grow, and above all how far they turn: steps that keep both let one part of a drawing follow
// another, where the shortest ones would squeeze or turn what lies between them.
std::vector<solver::Slope> Solving::Forms() {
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
void Solving::KeepIndependent() {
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
bool Solving::GlideIn(int parts, double rest, const std::vector<Span>& spans) {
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
Numbers Solving::GrowthOf(int element) {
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
Numbers Solving::GrowthOf(const std::vector<Span>& spans) const {
  Numbers direction(free.size());
  for (const Span& span : spans)
    for (auto [place, slope] : {std::pair(span.low, -1), {span.high, 1}})
      if (const int unknown = unknownOf[std::size_t(place)]; unknown >= 0) direction[std::size_t(unknown)] += slope;
  return direction;
}

bool Solving::IsDetermined(const Numbers& direction) const {
  Directions known;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) { known.Add(DirectionOf(row, measure), Determined); });
  return LengthOf(known.Beyond(direction)) < Determined;
}

// A line that shrinks to nothing has no direction in the end, so no way leads quite there. Just before, all that was
// off is off by the same small part, and the line is as small. Where its constraints leave it any size, another way
// leads on.
int Solving::FindVanishing() {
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
  auto found = std::ranges::find_if(vanishing, [this](int element) { return IsDetermined(GrowthOf(element)); });
  return found == vanishing.end() ? -1 : *found;
}

// Those of all lines, slanted ones included, whose size is left open.
std::vector<Solving::Span> Solving::FindSpans() {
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
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) { known.Add(DirectionOf(row, measure), Determined); });
  std::erase_if(spans,
                [&](const Span& span) { return LengthOf(known.Beyond(GrowthOf(std::vector{span}))) < Determined; });
  return spans;
}

// A number counts for all corners that share it.
solver::Inertia Solving::InertiaWith(const std::vector<Span>& spans) const {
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

// Where lines shrink to nothing on the way, and their length together is determined, there is no other one.
bool Solving::GlideStraight() {
  const std::vector<Span> spans = FindSpans();
  if (GlideIn(1, 0, spans)) return true;
  const Numbers there = std::exchange(picture.numbers, start);
  auto sizeOf = [](const Span& span, const Numbers& numbers) {
    return numbers[std::size_t(span.high)] - numbers[std::size_t(span.low)];
  };
  std::ranges::copy_if(spans, std::back_inserter(squeezed),
                       [&](const Span& span) { return sizeOf(span, there) < 1e-2 * sizeOf(span, start); });
  if (!squeezed.empty() && IsDetermined(GrowthOf(squeezed)))
    vanished = squeezed.front().line;
  else
    squeezed.clear();
  return false;
}

// The last trace of the way.
bool Solving::Arrive() {
  ChooseSides();
  const std::vector<Drawn> before = Look();
  return solver::Descend(*this) <= solver::Acceptable * size && IsSound(before);
}

bool Solving::ArriveStraight() {
  ChooseSides();
  return solver::Descend(*this) <= solver::Acceptable * size && IsSound(Look());
}

// What holds at the start holds all the way, and all that changed gets there together.
bool Solving::Glide() {
  KeepIndependent();
  if (keepsSides) {
    const bool leads = GlideStraight();
    if (vanished >= 0) return false;
    if (leads && ArriveStraight()) return true;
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
  return Arrive();
}
}  // namespace neighbours
