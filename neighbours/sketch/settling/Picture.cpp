#include "neighbours/sketch/settling/Picture.h"

#include <cmath>

#include "NumKit/QORMathConstants.h"
#include "solver/descent.h"

namespace neighbours {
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
  auto& [relation, used, value, known] = condition;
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
    if (side == -known) continue;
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
}  // namespace neighbours
