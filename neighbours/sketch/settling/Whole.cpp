#include "neighbours/sketch/settling/Whole.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace neighbours {
Whole::Whole(Picture& picture, const std::set<int>& elements, const QORMathPoint2D& pivot, double size)
    : picture(picture), start(picture.numbers), pivot(pivot) {
  this->size = size;
  for (int element : elements) {
    auto& places = picture.elements[std::size_t(element)].places;
    for (std::size_t i = 0; i + 1 < places.size(); i += 2) corners.emplace(places[i], places[i + 1]);
  }
  for (auto& condition : picture.conditions) {
    const auto count = std::ranges::count_if(condition.elements, [&](int one) { return elements.contains(one); });
    if (count && count < 3 - std::ranges::count(condition.elements, -1)) ties.push_back(&condition);
  }
}

double Whole::Go(const Way& from, bool mayTurn) {
  unknowns = mayTurn ? 3 : 2;
  Place(from);
  return solver::Descend(*this);
}

void Whole::Place(const Way& there) {
  way = there;
  const double c = std::cos(way.turn), s = std::sin(way.turn);
  for (auto& [x, y] : corners) {
    const double u = start[std::size_t(x)] - pivot.GetX(), v = start[std::size_t(y)] - pivot.GetY();
    picture.numbers[std::size_t(x)] = pivot.GetX() + c * u - s * v + way.x;
    picture.numbers[std::size_t(y)] = pivot.GetY() + s * u + c * v + way.y;
  }
}

// A turn is told as a length, too: that of an arc as wide as the whole.
void Whole::Step(const std::vector<double>& step) {
  Place({kept.x + step[0], kept.y + step[1], kept.turn + (unknowns > 2 ? step[2] / size : 0)});
}

std::vector<double> Whole::Errors() {
  std::vector<double> errors;
  for (const Picture::Condition* tie : ties)
    for (const Picture::Slant& slant : picture.MeasureSlopes(*tie)) errors.push_back(ScaleOf(*tie) * slant.off);
  return errors;
}

std::vector<solver::Slope> Whole::Slopes() {
  std::vector<solver::Slope> slopes;
  int error = 0;
  for (const Picture::Condition* tie : ties)
    for (const Picture::Slant& slant : picture.MeasureSlopes(*tie)) {
      auto slopeOf = [&](int place) {
        const auto found = slant.slopes.find(place);
        return found == slant.slopes.end() ? 0 : ScaleOf(*tie) * found->second;
      };
      std::array<double, 3> sum{};
      for (auto& [x, y] : corners) {
        const double alongX = slopeOf(x), alongY = slopeOf(y);
        sum[0] += alongX;
        sum[1] += alongY;
        sum[2] += (alongY * (picture.numbers[std::size_t(x)] - pivot.GetX() - way.x) -
                   alongX * (picture.numbers[std::size_t(y)] - pivot.GetY() - way.y)) /
                  size;
      }
      for (int i = 0; i < unknowns; ++i) slopes.push_back({error, i, sum[std::size_t(i)]});
      ++error;
    }
  return slopes;
}
}  // namespace neighbours
