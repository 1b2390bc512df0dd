// Where no way leads on: one value after the other, then places beside.
#include "neighbours/sketch/settling/Solving.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>

#include "neighbours/sketch/settling/Directions.h"

namespace neighbours {
double Solving::Off(const Row& row) const {
  return std::abs(row.scale * Measure<double>(row.condition, sides[std::size_t(row.condition)])[row.part]);
}

// The changed values one after the other, each on the side where it is, then on the other one.
bool Solving::ReachInTurn(int ways, solver::System& elastic) {
  picture.numbers = start;
  ChooseSides();
  std::vector<Row> held = rows;
  auto changed = std::ranges::stable_partition(held, [&](const Row& row) { return Off(row) <= Unchanged * size; });
  std::vector<Row> open(changed.begin(), changed.end());
  held.erase(changed.begin(), changed.end());
  return ReachRest(held, open, elastic, ways);
}

// What the held ones already determine must hold by itself, or something before went to the wrong side. So sizes come
// first, which have no sides, distances between points last, and of the same kind the one that has least freedom left.
// What is left when nothing has any freedom is reached all together: points that keep their distance may have turned
// past each other on the way, and turn back.
bool Solving::ReachRest(std::vector<Row> held, const std::vector<Row>& open, solver::System& elastic, int& ways) {
  Directions known;
  rows = held;
  ForEachRow<Sloped>([&](const Row& row, const Sloped& measure) { known.Add(DirectionOf(row, measure), Determined); });

  std::vector<Row> left;
  std::optional<Row> next;
  std::pair<int, double> first;
  for (const Row& row : open) {
    int& side = sides[std::size_t(row.condition)];
    double here = Off(row);
    side *= -1;
    if (Off(row) >= here) side *= -1;
    double freedom = LengthOf(known.Beyond(DirectionOf(row, Measure<Sloped>(row.condition, side)[row.part])));
    // Where errors touch zero without crossing it, places are only known to the root of the precision.
    if (Off(row) <= (freedom < Determined ? 1e-4 : solver::Acceptable) * size) {
      held.push_back(row);
      continue;
    }
    left.push_back(row);
    bool isSize = picture.conditions[std::size_t(row.condition)].relation->chosen == 1;
    std::pair order(isSize ? 0 : HasSides(row.condition) ? 1 : 2, freedom);
    if (freedom < Determined && order.first < 2) return false;
    if (freedom < Determined || (next && order >= first)) continue;
    next = row;
    first = order;
  }
  if (!next) {
    ChooseSides();
    return solver::Descend(elastic) <= solver::Acceptable * size && IsSound(initial);
  }

  std::erase_if(left, [&](const Row& row) { return row.condition == next->condition && row.part == next->part; });
  held.push_back(*next);
  const Numbers before = picture.numbers;
  const std::vector<int> sidesBefore = sides;
  for (bool isOther : {false, true}) {
    if (--ways < 0) return false;
    picture.numbers = before;
    sides = sidesBefore;
    rows = held;
    if (Reach(*next, isOther, elastic) && ReachRest(held, left, elastic, ways)) return true;
  }
  return false;
}

bool Solving::Reach(const Row& row, bool isOther, solver::System& elastic) {
  if (isOther && std::abs(offsets[std::size_t(row.condition)]) > Joined) return false;  // it would have crossed
  if (isOther && !HasSides(row.condition)) return false;
  if (isOther) sides[std::size_t(row.condition)] *= -1;
  const Numbers before = picture.numbers;
  for (solver::System* steps : {&elastic, static_cast<solver::System*>(this)}) {
    picture.numbers = before;
    if (solver::Descend(*steps) <= solver::Acceptable * size && IsSound(initial)) return true;
  }
  return false;
}

// The first attempt starts at the place itself, each other one somewhere else, so far away as a part of the size.
void Solving::StartBeside(int attempt, double way) {
  picture.numbers = start;
  for (std::size_t i = 0; i < asked && attempt; ++i)
    Number(free[i]) += std::sin(double(attempt * 131 + int(i) * 71)) * size * way;
  ChooseSides();
}

// Where no way leads on, as at the widest place of a disc, others start beside it. The nearest place that is found
// counts.
bool Solving::Search(int attempts, solver::System& elastic) {
  std::optional<Numbers> best;
  double way = 0;
  for (int attempt = 0; attempt < attempts && !(best && attempt % 4 == 0); ++attempt) {
    StartBeside(attempt, 0.02 * std::pow(1.3, attempt));
    if (solver::Descend(elastic) > solver::Acceptable * size) continue;
    if (int gone = FindVanished(); gone >= 0) vanished = gone;
    if (!IsSound(initial)) continue;
    double moved = 0;
    for (int place : free) moved += std::pow(Number(place) - start[std::size_t(place)], 2);
    if (best && moved >= way) continue;
    best = picture.numbers;
    way = moved;
  }
  if (best) picture.numbers = *best;
  return bool(best);
}

// Whether there is nothing to do.
bool Solving::Holds() {
  ChooseSides();
  return std::ranges::all_of(Errors(), [&](double error) { return std::abs(error) <= solver::Precision * size; });
}

bool Solving::SolveAtOnce() {
  if (Holds()) return true;
  KeepIndependent();
  return keepsSides ? GlideStraight() && ArriveStraight() : GlideIn(1, 0) && FindVanished() < 0 && Arrive();
}

bool Solving::Solve(int ways, int attempts) {
  if (Holds()) return true;
  solver::Elastic elastic(*this, [&] { return Forms(); });
  if (Glide()) return true;
  if (vanished >= 0) return false;
  return ReachInTurn(ways, elastic) || Search(attempts, elastic);
}

// What does not hold here, except for the known ones.
std::vector<int> Solving::FindOthers(const std::vector<int>& known) {
  ChooseSides();
  std::vector<int> others;
  for (const Row& row : rows)
    if (Off(row) > solver::Acceptable * size && !std::ranges::count(known, row.condition) &&
        !std::ranges::count(others, row.condition))
      others.push_back(row.condition);
  return others;
}

// Whether there is a place where all hold, near or far: every other attempt looks for it where one distance is measured
// on the other side. What vanishes in all places that are found is the reason.
bool Solving::CanHold(int attempts) {
  std::vector<int> sided;
  for (int condition : conditions)
    if (HasSides(condition)) sided.push_back(condition);
  std::set<int> gone;
  for (int attempt = 0; attempt < attempts; ++attempt) {
    std::size_t other = attempt % 2 ? std::size_t(attempt / 2) : sided.size();
    StartBeside(other < sided.size() ? 0 : attempt, 0.02 * std::pow(2, attempt % 5));
    if (other < sided.size()) sides[std::size_t(sided[other])] *= -1;
    if (solver::Descend(*this, 20) > solver::Acceptable * size) continue;
    if (IsSound(initial)) return true;
    gone.insert(FindVanished());
  }
  vanished = gone.size() == 1 ? *gone.begin() : -1;
  return false;
}
}  // namespace neighbours
