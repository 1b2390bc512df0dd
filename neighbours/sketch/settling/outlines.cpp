#include "neighbours/sketch/settling/outlines.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

#include "neighbours/sketch/settling/Figures.h"

namespace neighbours {
namespace {
struct Outline {
  std::vector<int> elements;
  std::vector<Drawn> was, is;

  // Nothing when it is another one now.
  std::optional<QORMathVector2D> Way() const {
    const QORMathVector2D way = is[0].At(0) - was[0].At(0);
    auto hasGone = [&](const Drawn& one, const Drawn& now) { return AreNear(Shifted(one, way).numbers, now.numbers); };
    return std::ranges::equal(was, is, hasGone) ? std::optional(way) : std::nullopt;
  }
};

// Whether they lead round to where they began: an even number of them ends in each corner.
bool IsClosed(const Picture& picture, const std::vector<int>& elements) {
  std::map<int, int> ends;  // by the place of their corner
  for (int element : elements) {
    auto& [shape, places] = picture.elements[std::size_t(element)];
    const std::size_t first = shape == Drawn::Arc ? 2 : 0;
    if (shape != Drawn::Circle) ++ends[places[first]], ++ends[places[first + 2]];
  }
  return std::ranges::all_of(ends, [](auto& end) { return end.second % 2 == 0; });
}

std::vector<Outline> ListOutlines(const Picture& before, const Picture& now) {
  const Figures figures(before, before.profile);
  std::vector<Outline> outlines;
  for (auto& figure : figures.All()) {
    Outline outline;
    outline.elements = figure;
    for (int element : figure) {
      outline.was.push_back(before.Look(element));
      outline.is.push_back(now.Look(element));
    }
    if (IsClosed(before, outline.elements)) outlines.push_back(outline);
  }
  return outlines;
}

std::vector<QORMathPoint2D> PointsOn(const Drawn& drawn) {
  const QORCrvLimits limits = drawn.Limits();
  std::vector<QORMathPoint2D> points;
  for (double part : {0.0, 0.25, 0.5, 0.75})
    points.push_back(drawn.Evaluate(limits.low + part * (limits.high - limits.low)));
  return points;
}

double DistanceTo(const Drawn& drawn, const QORMathPoint2D& point) {
  const QORCrvLimits limits = drawn.Limits();
  if (limits.high < Joined) return point.DistanceTo(drawn.At(0));
  return point.DistanceTo(drawn.Evaluate(std::clamp(drawn.ParameterNear(point), limits.low, limits.high)));
}

// Counts the lines to the right of the point. An arc is its chord here, and the round piece beyond that counts apart.
bool LiesIn(const std::vector<Drawn>& outline, const QORMathPoint2D& point) {
  bool isIn = false;
  for (const Drawn& drawn : outline) {
    const bool isInRound = drawn.IsRound() && point.DistanceTo(drawn.At(0)) < drawn.Radius();
    if (drawn.shape == Drawn::Circle) {
      isIn ^= isInRound;
      continue;
    }
    const QORMathVector2D from = drawn.At(drawn.IsRound()) - point, to = drawn.At(drawn.IsRound() + 1) - point;
    const bool isLeft = (from ^ to) > 0, rises = to.GetY() > from.GetY();
    if ((from.GetY() > 0) != (to.GetY() > 0)) isIn ^= isLeft == rises;
    isIn ^= isInRound && !isLeft;
  }
  return isIn;
}

// Whether the inside lies to the left of the element, as that runs.
bool HasInsideLeft(const std::vector<Drawn>& outline, const Drawn& drawn) {
  constexpr double Little = 1e-6;
  const QORCrvLimits limits = drawn.Limits();
  const QORMathPoint2D middle = drawn.Evaluate((limits.low + limits.high) / 2);
  const QORMathVector2D along = drawn.Along(), left(-along.GetY(), along.GetX());
  return LiesIn(outline, middle + Little * (drawn.IsRound() ? drawn.At(0) - middle : left));
}

// Nothing where both are the same. What touches in one point leaves no wall there, as if it crossed.
std::optional<Lying> FindLying(const std::vector<Drawn>& outline, const std::vector<Drawn>& other) {
  int inside = 0, outside = 0, between = 0;
  for (const Drawn& drawn : outline)
    for (const QORMathPoint2D& point : PointsOn(drawn))
      if (std::ranges::any_of(other, [&](const Drawn& one) { return DistanceTo(one, point) < Joined; }))
        ++between;
      else
        ++(LiesIn(other, point) ? inside : outside);
  if (!inside && !outside) return std::nullopt;
  if (!inside) return Lying::Apart;
  return outside || between == 1 ? Lying::Across : Lying::Within;
}

// How far a point lies beside a line, or out of a circle.
double Beside(const Drawn& drawn, const QORMathPoint2D& point) {
  if (drawn.IsRound()) return point.DistanceTo(drawn.At(0)) - drawn.Radius();
  const QORMathVector2D along = drawn.Along();
  return (along ^ (point - drawn.At(0))) / along.Norm();
}

// The nearest side that moved past the outline, and what of that was nearest to it.
Stray FindPassed(const Outline& outline, const Outline& other) {
  Stray stray{{}, {}, outline.elements[0], -1};
  double nearest = HUGE_VAL;
  for (std::size_t i = 0; i < outline.was.size(); ++i)
    for (const QORMathPoint2D& point : PointsOn(outline.was[i]))
      for (std::size_t k = 0; k < other.was.size(); ++k) {
        const double distance = DistanceTo(other.was[k], point);
        const bool hasMoved = std::abs(Beside(other.was[k], point) - Beside(other.is[k], point)) > Joined;
        if (!hasMoved || distance > nearest - Joined) continue;
        nearest = distance;
        stray.element = outline.elements[i];
        stray.passed = other.elements[k];
      }
  return stray;
}
}  // namespace

bool IsInsideOut(const Picture& before, const Picture& now, int element) {
  const std::vector<Outline> outlines = ListOutlines(before, now);
  return std::ranges::any_of(outlines, [&](const Outline& outline) {
    return std::ranges::count(outline.elements, element) &&
           HasInsideLeft(outline.was, before.Look(element)) != HasInsideLeft(outline.is, now.Look(element));
  });
}

std::vector<Stray> FindStrays(const Picture& before, const Picture& now) {
  std::vector<Stray> strays;
  const std::vector<Outline> outlines = ListOutlines(before, now);
  std::vector<std::optional<QORMathVector2D>> ways;
  for (const Outline& outline : outlines) ways.push_back(outline.Way());
  auto wentTogether = [&](std::size_t i, std::size_t k) {
    return ways[i] && ways[k] && (*ways[i] - *ways[k]).Norm() < Joined;
  };
  for (std::size_t i = 0; i < outlines.size(); ++i)
    for (std::size_t k = 0; k < outlines.size(); ++k) {
      if (i == k || wentTogether(i, k)) continue;
      const auto was = FindLying(outlines[i].was, outlines[k].was), is = FindLying(outlines[i].is, outlines[k].is);
      if (!was || !is || *was == Lying::Across || *was == *is) continue;
      Stray& stray = strays.emplace_back(FindPassed(outlines[i], outlines[k]));
      stray.was = *was;
      stray.is = *is;
    }
  return strays;
}
}  // namespace neighbours
