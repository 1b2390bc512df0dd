// Outlines that cross each other, or themselves: what lies within is cut into trapezoids by horizontals. There is one
// at each height where a side ends or two of them cross, so between two horizontals the sides stand beside each other,
// and counting them from left to right tells what is within.
#include <algorithm>
#include <map>

#include "geometry/filling.h"

namespace {
struct Side {
  QORMathPoint2D low, high;
  int sense;  // 1: what lies on its right is within

  double At(double y) const {
    if (y <= low.GetY()) return low.GetX();
    if (y >= high.GetY()) return high.GetX();
    return low.GetX() + (y - low.GetY()) / (high.GetY() - low.GetY()) * (high.GetX() - low.GetX());
  }
};

// Sorted by their lower ends, without those that are level.
std::vector<Side> ListSides(const std::vector<std::vector<QORMathPoint2D>>& outlines) {
  std::vector<Side> sides;
  for (const auto& outline : outlines)
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const QORMathPoint2D &from = outline[i], &to = outline[(i + 1) % outline.size()];
      if (from.GetY() > to.GetY()) sides.push_back({to, from, 1});
      if (from.GetY() < to.GetY()) sides.push_back({from, to, -1});
    }
  std::ranges::sort(sides, {}, [](const Side& side) { return side.low.GetY(); });
  return sides;
}

std::vector<double> ListHeights(const std::vector<Side>& sides) {
  std::vector<double> heights;
  for (auto side = sides.begin(); side != sides.end(); ++side) {
    heights.insert(heights.end(), {side->low.GetY(), side->high.GetY()});
    for (auto other = side + 1; other != sides.end() && other->low.GetY() < side->high.GetY(); ++other) {
      double bottom = other->low.GetY(), top = std::min(side->high.GetY(), other->high.GetY());
      double before = side->At(bottom) - other->At(bottom), after = side->At(top) - other->At(top);
      if (before * after < 0) heights.push_back(bottom + (top - bottom) * before / (before - after));
    }
  }
  std::ranges::sort(heights);
  heights.erase(std::unique(heights.begin(), heights.end()), heights.end());
  return heights;
}

void Put(const Side& left, const Side& right, double bottom, double top, qor::FilledArea& area) {
  const int first = int(area.points.size());
  area.points.insert(
      area.points.end(),
      {{left.At(bottom), bottom}, {right.At(bottom), bottom}, {right.At(top), top}, {left.At(top), top}});
  if (left.At(bottom) < right.At(bottom)) area.triangles.push_back({first, first + 1, first + 2});
  if (left.At(top) < right.At(top)) area.triangles.push_back({first, first + 2, first + 3});
}
}  // namespace

qor::FilledArea qor::FillCrossing(const std::vector<std::vector<QORMathPoint2D>>& outlines) {
  FilledArea area;
  const std::vector<Side> sides = ListSides(outlines);
  const std::vector<double> heights = ListHeights(sides);
  using Bottoms = std::map<std::pair<const Side*, const Side*>, double>;
  Bottoms open;  // of the trapezoids that go on, by the sides to the left and right of them
  std::vector<const Side*> beside;
  auto next = sides.begin();
  for (std::size_t i = 0; i < heights.size(); ++i) {
    const double bottom = heights[i], middle = i + 1 < heights.size() ? (bottom + heights[i + 1]) / 2 : bottom;
    std::erase_if(beside, [&](const Side* side) { return side->high.GetY() <= bottom; });
    for (; next != sides.end() && next->low.GetY() <= bottom; ++next) beside.push_back(&*next);
    std::ranges::sort(beside, {}, [&](const Side* side) { return side->At(middle); });
    Bottoms now;
    const Side* left = nullptr;
    for (int count = 0; const Side* side : beside) {
      const bool wasWithin = count > 0;
      count += side->sense;
      if (!wasWithin) left = side;
      if (!wasWithin || count > 0) continue;
      auto former = open.extract({left, side});
      now[{left, side}] = former ? former.mapped() : bottom;
    }
    for (auto& [around, from] : open) Put(*around.first, *around.second, from, bottom, area);
    open = std::move(now);
  }
  return area;
}
