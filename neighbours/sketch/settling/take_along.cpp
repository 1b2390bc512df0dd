#include "neighbours/sketch/settling/take_along.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <numeric>
#include <set>

#include "neighbours/sketch/settling/Figures.h"
#include "neighbours/sketch/settling/mishaps.h"

namespace neighbours {
namespace {
// Along each axis for itself: a plate can move along one of them and get another size along the other one.
QORMathVector2D WayOf(const QORMathBox2D& was, const QORMathBox2D& is) {
  const QORMathVector2D low = is.GetLow() - was.GetLow(), high = is.GetHigh() - was.GetHigh();
  auto common = [](double one, double other) { return std::abs(one - other) < Joined ? one : 0; };
  return {common(low.GetX(), high.GetX()), common(low.GetY(), high.GetY())};
}

// What got another distance from outside, along the first axis and along the second one.
std::array<std::set<int>, 2> ListTold(const Picture& before) {
  std::array<std::set<int>, 2> told;
  for (const Picture::Condition& condition : before.conditions) {
    const auto& elements = condition.elements;
    auto isOutside = [&](int one) { return one >= 0 && !before.drawn.contains(one); };
    if (condition.relation->value != Relation::Length || std::ranges::none_of(elements, isOutside) ||
        before.Holds(condition))
      continue;
    for (int axis : {0, 1}) {
      auto runsAlong = [&](int one) {
        return one >= 0 && before.IsLine(one) && before.Look(one).IsLevel() == (axis == 0);
      };
      if (std::ranges::any_of(elements, runsAlong)) continue;
      std::ranges::copy_if(elements, std::inserter(told[std::size_t(axis)], told[std::size_t(axis)].end()),
                           [&](int one) { return before.drawn.contains(one); });
    }
  }
  return told;
}

// Whether several of its sides, or of what is drawn in it, were told so. Then they only happen to go equally far, and
// the next value would part them again.
bool AreToldOneByOne(const Figures& figures, int figure, const std::set<int>& told) {
  return std::ranges::count_if(told, [&](int element) {
           return figures.Of(element) == figure || figures.LiesAround(figure, figures.Of(element));
         }) > 1;
}

// The smallest ones first.
std::vector<int> SortBySize(const Figures& figures) {
  std::vector<int> sorted(figures.All().size());
  std::iota(sorted.begin(), sorted.end(), 0);
  std::ranges::sort(sorted, {}, [&](int figure) {
    return (figures.ExtentOf(figure).GetHigh() - figures.ExtentOf(figure).GetLow()).Norm();
  });
  return sorted;
}
}  // namespace

bool TakeAlong(const Picture& before, Picture& picture) {
  const Figures figures(before), found(picture);
  const auto told = ListTold(before);
  Picture along = picture;
  bool hasContents = false;
  for (int figure : SortBySize(figures)) {
    QORMathVector2D way = WayOf(figures.ExtentOf(figure), found.ExtentOf(figure));
    if (AreToldOneByOne(figures, figure, told[0])) way = {0, way.GetY()};
    if (AreToldOneByOne(figures, figure, told[1])) way = {way.GetX(), 0};
    if (way.Norm() < Joined) continue;
    for (int element : before.drawn) {
      const int its = figures.Of(element);
      if (its != figure && !figures.LiesAround(figure, its)) continue;
      hasContents |= its != figure;
      const std::vector<int>& places = before.elements[std::size_t(element)].places;
      for (std::size_t i = 0; i < places.size() / 2 * 2; ++i)
        if (const double by = i % 2 ? way.GetY() : way.GetX(); std::abs(by) > Joined)
          along.numbers[std::size_t(places[i])] = before.numbers[std::size_t(places[i])] + by;
    }
  }
  const bool isSame = AreNear(along.numbers, picture.numbers);
  if ((isSame && !hasContents) || !along.HoldsAsIn(before) || !IsSound(before, along)) return false;
  if (!isSame) picture = along;
  return true;
}
}  // namespace neighbours
