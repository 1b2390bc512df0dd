#include "neighbours/sketch/settling/mishaps.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>

#include "neighbours/sketch/settling/Figures.h"
#include "neighbours/sketch/settling/outlines.h"

namespace neighbours {
namespace {
// Whether they have something in common besides a corner that they share.
bool Cross(const Drawn& line, const Drawn& other) {
  const QORMathVector2D along = line.Along(), its = other.Along();
  auto isBetween = [](const QORMathVector2D& way, const QORMathVector2D& from, const QORMathVector2D& to) {
    const double one = way ^ from, last = way ^ to, least = Joined * way.Norm();
    return std::min(one, last) < -least && std::max(one, last) > least;
  };
  if (std::abs(along ^ its) < 1e-6 * along.Norm() * its.Norm() &&
      std::abs(along ^ (other.At(0) - line.At(0))) < Joined * along.Norm()) {
    const double from = along * (other.At(0) - line.At(0)), to = along * (other.At(1) - line.At(0));
    return std::min(along * along, std::max(from, to)) - std::max(0.0, std::min(from, to)) > Joined * along.Norm();
  }
  return isBetween(along, other.At(0) - line.At(0), other.At(1) - line.At(0)) &&
         isBetween(its, line.At(0) - other.At(0), line.At(1) - other.At(0));
}

// The same for an arc and a line or another arc. What only touches it does not cross.
bool CrossesArc(const Drawn& arc, const Drawn& other) {
  const QORMathPoint2D centre = arc.At(0);
  const double radius = arc.Radius();
  QORMathVector2D along = other.Along();  // in the direction from one common point to the other one
  QORMathPoint2D middle = centre;         // between these
  if (other.shape == Drawn::Arc) {
    const QORMathVector2D between = other.At(0) - centre;
    const double square = between * between;
    if (square < Joined * Joined) return false;
    middle = centre + (square + radius * radius - other.Radius() * other.Radius()) / (2 * square) * between;
    along = {-between.GetY(), between.GetX()};
  } else {
    middle = other.Evaluate(other.ParameterNear(centre));
  }
  const double beside = middle.DistanceTo(centre);
  if (beside > radius - Joined) return false;
  const QORMathVector2D half = std::sqrt(radius * radius - beside * beside) / along.Norm() * along;
  auto isOn = [](const Drawn& drawn, const QORMathPoint2D& point) {
    const QORCrvLimits limits = drawn.Limits();
    const double least = Joined / (drawn.IsRound() ? drawn.Radius() : 1), there = drawn.ParameterNear(point);
    return there > limits.low + least && there < limits.high - least;
  };
  return std::ranges::any_of(std::array{middle - half, middle + half},
                             [&](const QORMathPoint2D& point) { return isOn(arc, point) && isOn(other, point); });
}

// A line or an arc, which starts at its centre here: its radius is a line as well.
struct Change {
  int element, figure;
  Drawn was, is;

  bool HasPassed() const { return was.Along() * is.Along() <= 0; }

  bool PointsBack() const { return was.Along() * is.Along() < -1e-6 * was.Along().Norm() * is.Along().Norm(); }

  // A line without length, or an arc whose radius is nothing or less.
  bool IsGone() const {
    const double from = was.Along().Norm(), to = is.Along().Norm();
    const bool hasTurned = std::abs(was.Along() ^ is.Along()) > 0.1 * from * to;
    return to < Joined || (was.shape == Drawn::Arc && HasPassed() && !hasTurned);
  }

  bool IsParallelTo(const Change& other) const {
    const QORMathVector2D along = was.Along(), its = other.was.Along();
    return std::abs(along ^ its) < 1e-6 * along.Norm() * its.Norm();
  }
};

// Of all that is drawn as a part of some outline.
std::vector<Change> ListChanges(const Picture& before, const Picture& now) {
  const std::vector<std::vector<int>> figures = Figures(before).All();
  std::vector<Change> changes;
  for (std::size_t i = 0; i < figures.size(); ++i)
    for (int element : figures[i]) {
      const Change change{element, int(i), before.Look(element), now.Look(element)};
      const bool hasWay = change.was.shape == Drawn::Line || change.was.shape == Drawn::Arc;
      if (figures[i].size() > 2 && hasWay && change.was.Along().Norm() > Joined) changes.push_back(change);
    }
  return changes;
}

// A slanted line that cuts the corner of two straight ones, and no longer does: it would lead out of the profile.
bool IsFolded(const Picture& picture, const std::vector<Change>& lines, const Change& cut) {
  auto meets = [&](bool isLevel) {
    auto& places = picture.elements[std::size_t(cut.element)].places;
    return std::ranges::any_of(lines, [&](const Change& line) {
      auto& its = picture.elements[std::size_t(line.element)].places;
      return line.was.IsStraight() && line.was.IsLevel() == isLevel &&
             std::ranges::find_first_of(its, places) != its.end();
    });
  };
  const QORMathVector2D was = cut.was.Along(), is = cut.is.Along();
  const double least = std::min(is.GetX() * (was.GetX() > 0 ? 1 : -1), is.GetY() * (was.GetY() > 0 ? 1 : -1));
  return least < Joined && !cut.was.IsStraight() && meets(true) && meets(false);
}

// Steps of a shaft may pass each other. But when no other line in that direction stays, the whole figure is turned
// over.
bool IsTurnedOver(const std::vector<Change>& lines, const Change& passed) {
  return std::ranges::none_of(lines, [&](const Change& line) {
    return line.figure == passed.figure && line.IsParallelTo(passed) && !line.HasPassed();
  });
}

// Figures of which one came out of the other one: what crosses there did not run into anything.
std::set<std::pair<int, int>> ListParted(const std::vector<Change>& lines, const Mishaps& found) {
  std::map<int, int> figures;  // by element
  for (const Change& change : lines) figures.emplace(change.element, change.figure);
  std::set<std::pair<int, int>> parted;
  for (auto& [inner, side] : found.left)
    if (figures.contains(inner) && figures.contains(side))
      parted.insert(std::minmax(figures.at(inner), figures.at(side)));
  return parted;
}
}  // namespace

bool Mishaps::Add(const Mishaps& others) {
  auto count = [this] { return passed.size() + blocked.size() + reversed.size() + left.size(); };
  const std::size_t known = count();
  passed.insert(others.passed.begin(), others.passed.end());
  blocked.insert(others.blocked.begin(), others.blocked.end());
  reversed.insert(others.reversed.begin(), others.reversed.end());
  left.insert(others.left.begin(), others.left.end());
  return count() > known;
}

Mishaps FindMishaps(const Picture& before, const Picture& now) {
  Mishaps found;
  std::vector<Change> lines = ListChanges(before, now);
  for (const Change& change : lines)
    if (change.IsGone()) found.passed.insert(change.element);
  if (!found.passed.empty()) return found;

  for (const Stray& stray : FindStrays(before, now))
    if (stray.was != Lying::Apart && stray.passed >= 0) found.left.emplace(stray.element, stray.passed);
  const std::set<std::pair<int, int>> parted = ListParted(lines, found);
  for (const Change& arc : lines)
    for (const Change& other : lines)
      if (arc.was.shape == Drawn::Arc && &arc != &other && CrossesArc(arc.is, other.is) &&
          !CrossesArc(arc.was, other.was) && !parted.contains(std::minmax(arc.figure, other.figure)))
        found.reversed.insert(arc.element);
  std::erase_if(lines, [](const Change& change) { return change.was.shape != Drawn::Line; });
  std::set<int> crossing, figures;
  for (auto one = lines.begin(); one != lines.end(); ++one)
    for (auto other = lines.begin(); other != one; ++other)
      if (Cross(one->is, other->is) && !Cross(one->was, other->was) &&
          !parted.contains(std::minmax(one->figure, other->figure))) {
        crossing.insert({one->element, other->element});
        figures.insert({one->figure, other->figure});
      }
  for (const Change& line : lines)
    if (line.HasPassed() && (figures.contains(line.figure) || IsTurnedOver(lines, line)))
      found.passed.insert(line.element);
    else if (line.PointsBack() || IsFolded(before, lines, line))
      found.reversed.insert(line.element);
  if (found.passed.empty()) found.blocked = crossing;
  return found;
}

bool IsSound(const Picture& before, const Picture& now) {
  return !FindMishaps(before, now).Weight() && FindStrays(before, now).empty();
}
}  // namespace neighbours
