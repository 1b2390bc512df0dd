#include "neighbours/sketch/settling/Picture.h"

#include <algorithm>
#include <cmath>

#include "solver/descent.h"

namespace neighbours {
Drawn Picture::Look(int element) const {
  if (element < 0) return {};
  auto& [shape, places] = elements[std::size_t(element)];
  Drawn drawn{shape, {}};
  for (int place : places) drawn.numbers.push_back(numbers[std::size_t(place)]);
  return drawn;
}

bool Picture::IsLine(int element) const { return element >= 0 && elements[std::size_t(element)].shape == Drawn::Line; }

bool Picture::IsHeld(int element) const {
  return std::ranges::all_of(elements[std::size_t(element)].places,
                             [this](int place) { return isHeld[std::size_t(place)]; });
}

bool Picture::Holds(const Condition& condition) const {
  return std::ranges::all_of(MeasureSlopes(condition), [](auto& slant) { return std::abs(slant.off) < Joined; });
}

bool Picture::KeepsHeldOf(const Picture& there) const {
  for (std::size_t i = 0; i < there.numbers.size(); ++i)
    if (there.isHeld[i] && std::abs(numbers[i] - there.numbers[i]) > Joined) return false;
  return true;
}

bool Picture::HoldsAsIn(const Picture& there) const {
  return KeepsHeldOf(there) && std::ranges::all_of(conditions, [this](auto& condition) { return Holds(condition); });
}

bool Picture::HaveEdgesMoved() const {
  return std::ranges::any_of(edges,
                             [this](auto& edge) { return !AreNear(edge.second.numbers, Look(edge.first).numbers); });
}

Picture Picture::WithFormerEdges() const {
  Picture former = *this;
  for (auto& [edge, before] : edges)
    for (std::size_t i = 0; i < before.numbers.size(); ++i)
      former.numbers[std::size_t(elements[std::size_t(edge)].places[i])] = before.numbers[i];
  return former;
}

bool Picture::AsksForChange() const { return HaveEdgesMoved() || !HoldsAsIn(*this); }

std::vector<Drawn> Picture::Seen() const {
  std::vector<Drawn> seen;
  for (int element : drawn) seen.push_back(Look(element));
  return seen;
}

std::vector<int> Picture::ListRemembered() const {
  std::set<int> all = drawn;
  for (auto& [edge, before] : edges) all.insert(edge);
  return {all.begin(), all.end()};
}

Numbers Picture::Measure(const Condition& condition) const {
  auto& elements = condition.elements;
  return condition.relation->Measure(Look(elements[0]), Look(elements[1]), Look(elements[2]));
}

std::vector<Picture::Slant> Picture::MeasureSlopes(const Condition& condition) const {
  std::vector<Slant> nearest;
  double least = HUGE_VAL;
  for (int side : {1, -1}) {
    if (side == -condition.side) continue;
    std::vector<Slant> slants;
    double sum = 0;
    for (const Sloped& off : MeasureOff<Sloped>(condition, side, [](int) { return false; })) {
      Slant& slant = slants.emplace_back(off.value);
      sum += std::abs(slant.off);
      for (std::size_t i = 0; i < 3; ++i) {
        if (condition.elements[i] < 0) continue;
        auto& places = elements[std::size_t(condition.elements[i])].places;
        for (std::size_t k = 0; k < places.size(); ++k) slant.slopes[places[k]] += off.slopes[6 * i + k];
      }
    }
    if (sum < least - 1e-12) least = sum, nearest = slants;
  }
  return nearest;
}

int Picture::NearerSide(Condition condition) const {
  auto offOn = [&](int side) {
    condition.side = side;
    double sum = 0;
    for (const Slant& slant : MeasureSlopes(condition)) sum += std::abs(slant.off);
    return sum;
  };
  return offOn(-1) < offOn(1) ? -1 : 1;
}

void Picture::Shift(const QORMathVector2D& way) {
  Numbers ways(numbers.size());
  for (auto& [shape, places] : elements)
    for (std::size_t i = 0; i < places.size() / 2 * 2; ++i)
      ways[std::size_t(places[i])] = i % 2 ? way.GetY() : way.GetX();
  for (std::size_t i = 0; i < numbers.size(); ++i) numbers[i] += ways[i];
  for (auto& [edge, before] : edges) before = Shifted(before, way);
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

std::vector<int> Picture::FreePlacesOf(int element) const {
  std::vector<int> free;
  for (int place : element < 0 ? std::vector<int>() : elements[std::size_t(element)].places)
    if (!isHeld[std::size_t(place)]) free.push_back(place);
  return free;
}

std::vector<std::vector<int>> Picture::ListConcerned() const {
  std::vector<std::vector<int>> concerned;
  for (auto& condition : conditions) {
    auto& places = concerned.emplace_back();
    for (int element : condition.elements)
      for (int place : FreePlacesOf(element)) places.push_back(place);
  }
  return concerned;
}

std::vector<Picture::Family> Picture::Families() const {
  std::vector<std::vector<int>> joined = ListConcerned();
  for (int i = 0; i < int(elements.size()); ++i) joined.push_back(FreePlacesOf(i));
  std::vector<Family> families;
  const int count = int(conditions.size());
  for (auto& group : solver::Group(joined, int(numbers.size()))) {
    Family& family = families.emplace_back();
    for (int one : group) one < count ? family.conditions.push_back(one) : family.elements.push_back(one - count);
  }
  return families;
}

std::vector<std::vector<int>> Picture::Groups() const { return solver::Group(ListConcerned(), int(numbers.size())); }
}  // namespace neighbours
