#include "neighbours/sketch/keep_straight.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "knowledge/outside/sketch_codes.h"
#include "neighbours/sketch/solve_sketch.h"

namespace neighbours {
namespace {
using Conditions = std::vector<Picture::Condition>;

QORMathVector2D AlongLine(const Picture& picture, int element) {
  const Drawn line = picture.Look(element);
  return line.At(1) - line.At(0);
}

std::vector<int> FindLines(const Picture& picture) {
  std::vector<int> lines;
  for (int i = 0; i < int(picture.elements.size()); ++i)
    if (picture.elements[std::size_t(i)].shape == Drawn::Line) lines.push_back(i);
  return lines;
}

// What would have kept the lines that lay along an axis before and do not any more.
Conditions FindSlanted(const Picture& before, const Picture& now) {
  auto slants = [](double was, double is) { return std::abs(was) < Joined && std::abs(is) > std::abs(was) + 1e-7; };
  Conditions keeping;
  for (int line : FindLines(before)) {
    const QORMathVector2D was = AlongLine(before, line), is = AlongLine(now, line);
    if (slants(was.GetY(), is.GetY()))
      keeping.push_back({&StaysLevel, {line, -1, -1}});
    else if (slants(was.GetX(), is.GetX()))
      keeping.push_back({&StaysUpright, {line, -1, -1}});
  }
  return keeping;
}

// By which factor a length becomes smaller that is asked for; the smallest one.
double FindShrinkage(const Picture& picture) {
  double least = 1;
  for (auto& condition : picture.conditions)
    if (condition.relation->value == Relation::Length && condition.value > 0)
      if (double drawn = picture.Measure(condition)[0]; drawn > 0) least = std::min(least, condition.value / drawn);
  return least;
}

// Where lines cannot turn, a short one may shrink until its ends pass each other, and the profile would cross itself.
// What would have let those that only point the other way because of that shrink no more than what is asked for.
Conditions FindPassed(const Picture& before, const Picture& free, const Picture& now) {
  const double shrinkage = FindShrinkage(before);
  Conditions keeping;
  for (int line : FindLines(before)) {
    const QORMathVector2D was = AlongLine(before, line);
    if (was * AlongLine(now, line) < 0 && was * AlongLine(free, line) > 0)
      keeping.push_back({FindRelation(QOR2DCstType_Length), {line, -1, -1}, shrinkage * was.Norm()});
  }
  return keeping;
}

// Whether it asks for another direction than the drawn one.
bool IsTurned(const Picture& picture, const Picture::Condition& condition) {
  const double drawn = picture.Measure(condition)[0];
  if (condition.relation->value != Relation::Angle) return std::abs(drawn) > Joined;
  return std::abs(std::cos(drawn) - std::cos(condition.value)) > 1e-9;  // on either side
}

// Of both elements, what can turn.
std::set<int> FindFree(const Picture& picture, const Picture::Condition& condition) {
  std::set<int> free;
  for (int element : {condition.elements[0], condition.elements[1]})
    if (element >= 0 && !std::ranges::all_of(picture.elements[std::size_t(element)].places,
                                             [&](int place) { return picture.isHeld[std::size_t(place)]; }))
      free.insert(element);
  return free;
}

// Lines that turn, and those that keep their direction to them.
std::set<int> WithFollowers(const Picture& picture, std::set<int> turning) {
  for (std::size_t known = 0; known < turning.size();) {
    known = turning.size();
    for (auto& condition : picture.conditions) {
      if (!condition.relation->Directs() || IsTurned(picture, condition)) continue;
      const std::set<int> free = FindFree(picture, condition);
      if (std::ranges::any_of(free, [&](int line) { return turning.contains(line); }))
        turning.insert(free.begin(), free.end());
    }
  }
  return turning;
}

// Of two that get another direction to each other it is enough that one turns: the one that lay slanted, or else the
// second one.
int ChooseTurning(const Picture& picture, const Picture::Condition& condition) {
  const int first = condition.elements[0], second = condition.elements[1];
  const std::set<int> free = FindFree(picture, condition);
  if (free.size() < 2) return free.empty() ? -1 : *free.begin();
  auto isStraight = [&](int line) {
    const QORMathVector2D along = AlongLine(picture, line);
    return std::min(std::abs(along.GetX()), std::abs(along.GetY())) < Joined;
  };
  return isStraight(second) && !isStraight(first) ? first : second;
}

// A drawing that is turned as a whole needs no attempt for each of its lines.
std::set<int> FindTurning(const Picture& picture) {
  std::set<int> turning;
  for (auto& condition : picture.conditions)
    if (condition.relation->Directs() && IsTurned(picture, condition))
      turning.insert(ChooseTurning(picture, condition));
  return WithFollowers(picture, turning);
}

bool IsLength(const Picture::Condition& condition) { return condition.relation->value == Relation::Length; }

bool IsIn(const Conditions& some, const Picture::Condition& condition) {
  return std::ranges::any_of(
      some, [&](auto& one) { return one.relation == condition.relation && one.elements == condition.elements; });
}

// Those that take part in the clash; they stand behind the others of the picture. Lengths are given up first,
// all of them when the clash names none: people see that a profile crosses itself, but not that it leans.
Conditions FindClashing(const Conditions& kept, std::size_t others, const Clash& clash) {
  Conditions clashing;
  for (int condition : clash.conditions)
    if (const std::size_t place = std::size_t(condition); place >= others && place < others + kept.size())
      clashing.push_back(kept[place - others]);
  Conditions lengths;
  std::ranges::copy_if(std::ranges::any_of(clashing, IsLength) ? clashing : kept, std::back_inserter(lengths),
                       IsLength);
  return clashing.empty() || lengths.empty() ? clashing : lengths;
}
}  // namespace

// Each round keeps what the last one lost, as most of a large drawing stays where it is, and gives up what cannot be
// kept.
void KeepStraight(const Picture& before, Picture& picture, const std::function<Clash()>& settle) {
  constexpr int Rounds = 20;
  const Picture free = picture;
  const Conditions slanted = FindSlanted(before, free);
  if (slanted.empty()) return;
  std::set<int> turning = FindTurning(before), shrinking;
  auto isGivenUp = [&](const Picture::Condition& condition) {
    return (IsLength(condition) ? shrinking : turning).contains(condition.elements[0]);
  };
  Conditions kept;
  auto keep = [&](const Conditions& lost) {
    std::ranges::copy_if(lost, std::back_inserter(kept),
                         [&](auto& condition) { return !isGivenUp(condition) && !IsIn(kept, condition); });
  };
  keep(slanted);
  for (int round = 0; round < Rounds && !kept.empty(); ++round) {
    picture = before;
    picture.conditions.insert(picture.conditions.end(), kept.begin(), kept.end());
    const Clash clash = settle();
    if (clash.conditions.empty()) {
      const std::size_t count = kept.size();
      keep(FindSlanted(before, picture));
      keep(FindPassed(before, free, picture));
      if (kept.size() > count) continue;
      picture.conditions = free.conditions;
      return;
    }
    const Conditions clashing = FindClashing(kept, before.conditions.size(), clash);
    if (clashing.empty()) break;
    for (auto& condition : clashing) (IsLength(condition) ? shrinking : turning).insert(condition.elements[0]);
    turning = WithFollowers(before, turning);
    std::erase_if(kept, isGivenUp);
  }
  picture = free;
}
}  // namespace neighbours
