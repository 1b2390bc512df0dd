#include "neighbours/sketch/keep_straight.h"

#include <algorithm>
#include <cmath>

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
  constexpr double Rounding = 1e-7;
  Conditions keeping;
  for (int line : FindLines(before)) {
    const QORMathVector2D was = AlongLine(before, line), is = AlongLine(now, line);
    if (std::abs(was.GetY()) < Joined && std::abs(is.GetY()) > Rounding)
      keeping.push_back({&StaysLevel, {line, -1, -1}});
    else if (std::abs(was.GetX()) < Joined && std::abs(is.GetX()) > Rounding)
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

bool IsLength(const Picture::Condition& condition) { return condition.relation->value == Relation::Length; }

bool IsIn(const Conditions& some, const Picture::Condition& condition) {
  return std::ranges::any_of(
      some, [&](auto& one) { return one.relation == condition.relation && one.elements == condition.elements; });
}

// Those that take part in the clash; they stand behind the others of the picture. Lengths are given up first.
Conditions FindClashing(const Conditions& kept, std::size_t others, const Clash& clash) {
  Conditions clashing;
  for (int condition : clash.conditions)
    if (const std::size_t place = std::size_t(condition); place >= others && place < others + kept.size())
      clashing.push_back(kept[place - others]);
  if (std::ranges::any_of(clashing, IsLength)) std::erase_if(clashing, std::not_fn(IsLength));
  return clashing;
}
}  // namespace

// Each round keeps what the last one lost, as most of a large drawing stays where it is, and gives up what cannot be
// kept.
void KeepStraight(const Picture& before, Picture& picture, const std::function<Clash()>& settle) {
  constexpr int Rounds = 20;
  const Picture free = picture;
  Conditions kept = FindSlanted(before, free), givenUp;
  for (int round = 0; round < Rounds && !kept.empty(); ++round) {
    picture = before;
    picture.conditions.insert(picture.conditions.end(), kept.begin(), kept.end());
    const Clash clash = settle();
    if (clash.conditions.empty()) {
      const std::size_t count = kept.size();
      for (auto& lost : {FindSlanted(before, picture), FindPassed(before, free, picture)})
        std::ranges::copy_if(lost, std::back_inserter(kept),
                             [&](auto& condition) { return !IsIn(kept, condition) && !IsIn(givenUp, condition); });
      if (kept.size() > count) continue;
      picture.conditions = free.conditions;
      return;
    }
    const Conditions clashing = FindClashing(kept, before.conditions.size(), clash);
    if (clashing.empty()) break;
    std::erase_if(kept, [&](auto& condition) { return IsIn(clashing, condition); });
    givenUp.insert(givenUp.end(), clashing.begin(), clashing.end());
  }
  picture = free;
}
}  // namespace neighbours
