#include "neighbours/sketch/place/same_walls.h"

#include <algorithm>
#include <vector>

#include "NumKit/QORMathPlane.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "neighbours/sketch/feature/Profile.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/place/position.h"
#include "neighbours/sketch/settling/join_ends.h"

namespace neighbours {
namespace {
struct Border {
  std::string name;
  Drawn drawn;
};

using Outline = std::vector<Border>;

Outline ReadOutline(const QORISpecObject_var& sketch, const QORMathPlane& plane) {
  Outline outline;
  for (const QORISpecObject_var& element : qor::ChildrenOf(sketch, QORI2DGeomReport::ClassName())) {
    if (!IsInProfile(element)) continue;
    Numbers numbers = Project(element, plane);
    outline.push_back({QORI2DGeomReport_var(element)->GetReportName().Characters(), {ShapeOf(numbers), numbers}});
  }
  return outline;
}

// From where to where both run together, in parameters of the first one; empty when they don't.
QORCrvLimits FindCommon(const Drawn& one, const Drawn& other) {
  QORCrvLimits own = one.Limits(), its = other.Limits();
  if (one.IsRound() != other.IsRound()) return {};
  if (one.IsRound()) {
    if (one.At(0).DistanceTo(other.At(0)) + std::abs(one.Radius() - other.Radius()) > MeantAsOne) return {};
    if (its.low > own.high) its = {its.low - QOR2PI, its.high - QOR2PI};
    if (its.high < own.low) its = {its.low + QOR2PI, its.high + QOR2PI};
  } else {
    double start = one.ParameterNear(other.At(0)), end = one.ParameterNear(other.At(1));
    if (one.Evaluate(start).DistanceTo(other.At(0)) + one.Evaluate(end).DistanceTo(other.At(1)) > MeantAsOne) return {};
    its = {start, end};
  }
  double start = std::max(own.low, its.low), end = std::min(own.high, its.high);
  return end - start > MeantAsOne ? QORCrvLimits(start, end) : QORCrvLimits();
}

// A way from inside to infinity crosses the outline an odd number of times. This one begins on the outline.
bool IsFilled(const Outline& outline, const QORMathPoint2D& start, const QORMathVector2D& way) {
  bool isFilled = false;
  auto cross = [&](const QORMathVector2D& from, const QORMathVector2D& to) {
    QORMathVector2D side(-way.GetY(), way.GetX());
    double before = from * side, after = to * side;
    if ((before > 0) == (after > 0)) return;
    isFilled ^= (from + before / (before - after) * (to - from)) * way > MeantAsOne;
  };
  for (auto& [name, drawn] : outline) {
    QORCrvLimits limits = drawn.Limits();
    int steps = drawn.IsRound() ? 64 : 1;
    auto at = [&](int step) { return drawn.Evaluate(limits.low + (limits.high - limits.low) * step / steps) - start; };
    for (int step = 0; step < steps; ++step) cross(at(step), at(step + 1));
  }
  return isFilled;
}

// Away from the centre, or to one side of a line.
QORMathVector2D WayFrom(const Drawn& drawn, const QORMathPoint2D& place) {
  QORMathVector2D way = place - drawn.At(0);
  if (!drawn.IsRound()) {
    const QORMathVector2D along = drawn.Along();
    way = {-along.GetY(), along.GetX()};
  }
  way.Normalize();
  return way;
}
}  // namespace

std::map<std::string, SameWall> FindSameWalls(const QORISpecObject_var& before, const QORISpecObject_var& after) {
  std::map<std::string, SameWall> same;
  QORMathPlane plane = PlaneOfAxis(AxisOf(before));
  Outline old = ReadOutline(before, plane), made = ReadOutline(after, plane);
  for (auto& [name, drawn] : old) {
    double longest = 0;
    for (auto& border : made) {
      QORCrvLimits common = FindCommon(drawn, border.drawn);
      if (common.IsEmpty()) continue;
      QORMathPoint2D place = drawn.Evaluate((common.low + common.high) / 2);
      QORMathVector2D way = WayFrom(drawn, place);
      if (IsFilled(old, place, way) != IsFilled(made, place, way)) continue;
      SameWall& wall = same[name];
      wall.isWhole = !longest;
      if (common.high - common.low <= longest) continue;
      longest = common.high - common.low;
      wall.name = border.name;
    }
  }
  return same;
}
}  // namespace neighbours
