#include "neighbours/sketch/settling/keep_still.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <optional>

#include "neighbours/sketch/settling/Price.h"
#include "neighbours/sketch/settling/keep_straight.h"
#include "neighbours/sketch/settling/mishaps.h"
#include "neighbours/sketch/settling/wishes.h"
#include "solver/untouched.h"

namespace neighbours {
namespace {
// Angles count as ways of what turns. Slopes are those where the other picture lies, and ways begin at this one.
void AddSums(const Picture& picture, const Picture& there, const Picture::Condition& condition,
             std::vector<solver::Aim>& aims) {
  const bool isAngle = condition.relation->Has(Relation::Turns);
  for (auto& [off, slopes] : there.MeasureSlopes(condition)) {
    double square = 0;
    for (auto& [place, slope] : slopes) square += picture.isHeld[std::size_t(place)] ? 0 : slope * slope;
    const double scale = isAngle && square > 1e-12 ? 1 / std::sqrt(square) : 1;
    solver::Aim& aim = aims.emplace_back();
    aim.value = -scale * off;
    for (auto& [place, slope] : slopes)
      if (!picture.isHeld[std::size_t(place)]) {
        aim.sum[place] = scale * slope;
        aim.value += scale * slope * (there.numbers[std::size_t(place)] - picture.numbers[std::size_t(place)]);
      }
  }
}

solver::Concern ConcernOf(const Picture& picture, const Wish& wish) {
  solver::Concern concern{wish.weight, {}};
  for (int place : wish.places)
    if (!picture.isHeld[std::size_t(place)]) concern.sums.push_back({{place, 1}});
  std::vector<solver::Aim> aims;
  if (wish.condition) AddSums(picture, picture, *wish.condition, aims);
  for (solver::Aim& aim : aims) concern.sums.push_back(aim.sum);
  return concern;
}

// Wishes that can all be had, as far as slopes tell, and the picture to which these lead.
struct Granted {
  std::vector<Wish> wishes;
  Picture ahead;
};

Granted Grant(const Picture& picture, const Picture& there, const std::vector<Wish>& wishes) {
  std::vector<solver::Aim> aims;
  for (auto& condition : picture.conditions) AddSums(picture, there, condition, aims);
  std::vector<solver::Concern> concerns;
  for (const Wish& wish : wishes) concerns.push_back(ConcernOf(picture, wish));
  const solver::ThriftyStep found = solver::FindThriftyStep(aims, concerns);
  Granted granted{{}, picture};
  for (std::size_t i = 0; i < wishes.size(); ++i)
    if (found.untouched[i]) granted.wishes.push_back(wishes[i]);
  for (auto& [place, way] : found.step) granted.ahead.numbers[std::size_t(place)] += way;
  return granted;
}

// Lines along an axis stay so unless that loses a smooth joint or a common centre, as where a strap has to tilt.
Granted GrantStraight(const Picture& picture, const Picture& there, const std::vector<Wish>& wishes) {
  std::vector<Wish> strict = wishes;
  for (Wish& wish : strict)
    if (wish.kind == Wish::Straight) wish.weight *= 30;
  const Granted granted = Grant(picture, there, strict);
  auto countAbove = [](const std::vector<Wish>& some) {
    return std::ranges::count_if(some, [](const Wish& wish) { return wish.kind > Wish::Straight; });
  };
  if (countAbove(granted.wishes) == countAbove(wishes)) return granted;
  const Granted leaning = Grant(picture, there, wishes);
  return countAbove(leaning.wishes) > countAbove(granted.wishes) ? leaning : granted;
}

struct Asked {
  std::set<int> straight;   // lines that stay along their axis: they ask for it without a condition
  std::vector<int> wishes;  // of each condition that was added, the number of its wish
};

Asked Ask(const std::vector<Wish>& wishes, Picture& picture) {
  for (const Wish& wish : wishes)
    for (int place : wish.places) picture.isHeld[std::size_t(place)] = true;
  auto isHeld = [&](int element) { return element < 0 || picture.IsHeld(element); };
  Asked asked;
  for (std::size_t i = 0; i < wishes.size(); ++i) {
    const Wish& wish = wishes[i];
    if (wish.kind == Wish::Straight) {
      asked.straight.insert(wish.condition->elements[0]);
    } else if (wish.condition && !std::ranges::all_of(wish.condition->elements, isHeld)) {
      picture.conditions.push_back(*wish.condition);
      asked.wishes.push_back(int(i));
    }
  }
  return asked;
}

bool NearlyHolds(const Picture& picture, const Wish& wish) {
  constexpr double Trace = 1e-3;
  return std::ranges::all_of(picture.MeasureSlopes(*wish.condition),
                             [](auto& slant) { return std::abs(slant.off) < Trace; });
}
}  // namespace

namespace {
// A source that moved may have passed what keeps a distance from it. Only the drawing that followed it all the way
// tells the right side.
Picture WithSidesOf(const Picture& solved, Picture picture) {
  for (auto& [relation, elements, value, side] : picture.conditions)
    if (relation->Has(Relation::KeepsApart))
      side = relation->SideOf(solved.Look(elements[0]), solved.Look(elements[1]), solved.Look(elements[2]));
  return picture;
}

// Looks for the drawing in which most wishes hold and least goes wrong.
class FewestMoves {
 public:
  FewestMoves(const Picture& before, const Picture& free, const std::function<Clash()>& solve, Picture& picture)
      : before(WithSidesOf(free, before)),
        free(free),
        solve(solve),
        picture(picture),
        straight(FindStillStraight(before, free)) {}

  bool Run();

 private:
  // Wishes that were listed together, with the picture that has what they speak of.
  struct Attempt {
    std::vector<Wish> wishes;
    Picture wished;
    std::vector<Wish> nearly = {};  // may be off by a trace
  };

  bool Try(const Attempt& attempt);
  bool TryMost(Attempt& attempt);
  bool Push(int looksAhead = 0);
  bool LookAhead();

  // Whether any line does. Else, as in a bent bar, whoever looked ahead would more often find elements that cross.
  bool RunsAlongAxis() const { return !FindStillStraight(before, before).empty(); }

  void Loosen();
  void Brace(Picture& wished, const std::set<int>& lines) const;
  void GiveUp();
  std::set<int> FindNext(const std::set<int>& elements, bool alsoStraight) const;
  std::set<int> FindBeside(const std::set<int>& reversed) const;
  bool IsAbout(const Wish& wish, const std::set<int>& elements) const;

  bool IsSound() const { return best && !leastWrong.Weight() && leastWrong.left.empty(); }

  const Picture before;  // with the sides of the next one
  const Picture free;    // as it is without any wish
  const std::function<Clash()>& solve;
  Picture& picture;
  const std::set<int> straight;
  std::optional<Attempt> first;  // that could be had
  Attempt last;
  std::optional<Picture> best;
  int refused = -1;  // the lightest wish among those that contradicted each other in the last attempt
  Mishaps left, firstLeft, leastWrong;  // in the drawing of the last attempt, of the first and in the best one
};

// Answers whether these wishes can be had.
bool FewestMoves::Try(const Attempt& attempt) {
  refused = -1;
  if (attempt.wishes.empty()) return false;
  picture = attempt.wished;
  const std::size_t count = picture.conditions.size();
  const Asked asked = Ask(attempt.wishes, picture);
  const Clash clash = SolveWith(asked.straight, picture, solve);
  const bool isNear =
      std::ranges::all_of(attempt.nearly, [this](const Wish& wish) { return NearlyHolds(picture, wish); });
  const Numbers numbers = std::exchange(picture, free).numbers;
  for (int condition : clash.conditions) {
    const std::size_t place = std::size_t(condition) - count;
    if (std::size_t(condition) < count || place >= asked.wishes.size()) continue;
    const int wish = asked.wishes[place];
    if (refused < 0 || attempt.wishes[std::size_t(wish)].weight < attempt.wishes[std::size_t(refused)].weight)
      refused = wish;
  }
  if (!clash.conditions.empty() || !isNear) return false;
  std::copy_n(numbers.begin(), picture.numbers.size(), picture.numbers.begin());
  left = FindMishaps(before, picture);
  if (!first) first = attempt, firstLeft = left;
  if (!best || leastWrong.IsWorseThan(left)) {
    best = picture;
    leastWrong = left;
  }
  return true;
}

// Slopes tell of what has to change by a trace only that it can stay, as of the width of a long rod's eye between its
// tangents. That is given up, and the rest can be had.
bool FewestMoves::TryMost(Attempt& attempt) {
  constexpr int Most = 10;
  Attempt most = attempt;
  for (int i = 0; i < Most && !Try(most); ++i) {
    if (refused < 0 || i + 1 == Most) return false;
    most.nearly.push_back(most.wishes[std::size_t(refused)]);
    most.wishes.erase(most.wishes.begin() + refused);
  }
  attempt = most;
  return true;
}

// Lines that others pass go along with these as they are. Where wishes cannot be had after all, the place to which
// slopes lead tells why. Whoever looks ahead has wishes chosen anew by the slopes there. Answers whether the first ones
// could be had.
bool FewestMoves::Push(int looksAhead) {
  std::optional<bool> isGranted;
  for (Mishaps known;;) {
    last.wished = before;
    const std::vector<Wish> wishes = ListWishes(last.wished, straight, known);
    Granted granted = GrantStraight(last.wished, last.wished, wishes);
    for (int i = 0; i < looksAhead; ++i) granted = GrantStraight(last.wished, granted.ahead, wishes);
    last.wishes = granted.wishes;
    const bool holds = TryMost(last);
    isGranted = isGranted.value_or(holds);
    if (IsSound() || !known.Add(holds ? left : FindMishaps(before, granted.ahead))) return *isGranted;
  }
}

// What turns also gets nearer, which slopes tell only where it has turned: a side that leaves its axis gets less high,
// and a hole that rises pulls at another one that has its distance from it, and so at the whole plate. After three
// looks ahead the slopes hardly change any more. Nothing comes of that unless it leads to a sound drawing, and to a
// cheaper one.
bool FewestMoves::LookAhead() {
  constexpr int Looks = 3;
  const Picture usual = picture;
  best.reset();
  Push(Looks);
  const bool isBetter = IsSound() && PriceOf(before, *best) < PriceOf(before, usual);
  picture = isBetter ? *best : usual;
  return isBetter;
}

// Elements that lie at the ends of these, further on when they are no straight lines themselves.
std::set<int> FewestMoves::FindNext(const std::set<int>& elements, bool alsoStraight) const {
  std::set<int> found;
  std::vector<int> open(elements.begin(), elements.end());
  while (!open.empty()) {
    const std::vector<int>& places = before.elements[std::size_t(open.back())].places;
    open.pop_back();
    for (int i = 0; i < int(before.elements.size()); ++i) {
      const std::vector<int>& its = before.elements[std::size_t(i)].places;
      const bool isStraight = straight.contains(i);
      if (std::ranges::find_first_of(its, places) == its.end() || elements.contains(i) || (isStraight && !alsoStraight))
        continue;
      if (found.insert(i).second && !isStraight) open.push_back(i);
    }
  }
  return found;
}

// The straight lines between which these run, with the slanted lines and arcs that go along with them. Where a corner
// is cut, the slanted line gives way as well.
std::set<int> FewestMoves::FindBeside(const std::set<int>& reversed) const {
  std::set<int> beside = FindNext(reversed, true);
  beside.merge(FindNext(beside, false));
  std::ranges::copy_if(reversed, std::inserter(beside, beside.end()),
                       [&](int line) { return !straight.contains(line); });
  return beside;
}

// Whether it keeps one of them in its place. Straight ones have that across them.
bool FewestMoves::IsAbout(const Wish& wish, const std::set<int>& elements) const {
  return std::ranges::any_of(elements, [&](int element) {
    std::vector<int> places = before.elements[std::size_t(element)].places;
    if (straight.contains(element)) {
      const auto [start, end] = PlacesAcross(before, element);
      places = {start, end};
    }
    const auto common =
        std::ranges::count_if(wish.places, [&](int place) { return std::ranges::count(places, place); });
    return common > (wish.kind == Wish::Corner ? 0 : 1) ||
           (wish.condition && std::ranges::count(wish.condition->elements, element));
  });
}

// Lines that ran into each other get something between their ends that can shrink, but not to nothing: it pushes what
// lies between them along. From one end to the next one along each axis is enough.
void FewestMoves::Brace(Picture& wished, const std::set<int>& lines) const {
  std::vector<int> ends;
  for (int line : lines)
    for (std::size_t i : {0, 2}) ends.push_back(before.elements[std::size_t(line)].places[i]);
  for (int axis : {0, 1}) {
    std::ranges::sort(ends, {}, [&](int end) { return before.numbers[std::size_t(end + axis)]; });
    for (std::size_t i = 1; i < ends.size(); ++i)
      if (ends[i - 1] != ends[i])
        wished.elements.push_back({Drawn::Line, {ends[i - 1], ends[i - 1] + 1, ends[i], ends[i] + 1}});
  }
}

// Where there is no room to go along as they are, only what lies beside the reversed lines gives way.
void FewestMoves::Loosen() {
  if (!first) return;
  Mishaps known = firstLeft;
  do {
    std::set<int> reversed = known.reversed;
    reversed.insert(known.passed.begin(), known.passed.end());
    const std::set<int> beside = FindBeside(reversed);
    Attempt attempt = *first;
    std::erase_if(attempt.wishes, [&](const Wish& wish) { return wish.kind < Wish::Radius && IsAbout(wish, beside); });
    Brace(attempt.wished, known.blocked);
    if (!Try(attempt)) return;
  } while (!IsSound() && known.Add(left));
}

// The least important kinds first, until the rest can be had. Then only those go that ask for no form.
void FewestMoves::GiveUp() {
  while (!last.wishes.empty()) {
    const Wish::Kind least = std::ranges::min_element(last.wishes, {}, &Wish::kind)->kind;
    if (IsSound() || (best && least >= Wish::Radius)) return;
    std::erase_if(last.wishes, [&](const Wish& wish) { return wish.kind == least; });
    Try(last);
  }
}

bool FewestMoves::Run() {
  const bool isGranted = Push();
  const bool isSound = IsSound();
  if (!IsSound()) Loosen();
  if (!IsSound()) GiveUp();
  picture = best && leastWrong.passed.empty() ? *best : free;
  return (!isGranted && RunsAlongAxis() && LookAhead()) || isSound;
}
}  // namespace

bool KeepStill(const Picture& before, Picture& picture, const std::function<Clash()>& solve) {
  return FewestMoves(before, Picture(picture), solve, picture).Run();
}
}  // namespace neighbours
