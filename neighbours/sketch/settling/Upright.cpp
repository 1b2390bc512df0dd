#include "neighbours/sketch/settling/Upright.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

#include "NumKit/QORMathConstants.h"
#include "neighbours/sketch/settling/Figures.h"
#include "neighbours/sketch/settling/join_ends.h"
#include "neighbours/sketch/settling/solve.h"
#include "solver/descent.h"

namespace neighbours {
namespace {
// Typed places turn lines by no more than this.
constexpr double Trace = 1e-3;

QORMathPoint2D TurnedBy(const QORMathPoint2D& point, double by) {
  const double c = std::cos(by), s = std::sin(by);
  return {c * point.GetX() - s * point.GetY(), s * point.GetX() + c * point.GetY()};
}

// From the nearer axis.
double LeaningOf(const QORMathVector2D& way) { return std::remainder(std::atan2(way.GetY(), way.GetX()), QORPIBY2); }

std::vector<QORMathVector2D> FindLines(const std::vector<Drawn>& drawing) {
  std::vector<QORMathVector2D> lines;
  for (const Drawn& drawn : drawing)
    if (drawn.shape == Drawn::Line && drawn.Limits().high > MeantAsOne) lines.push_back(drawn.Along());
  return lines;
}

// From one centre to the next one.
std::vector<QORMathVector2D> FindSteps(const std::vector<Drawn>& drawing) {
  std::vector<QORMathVector2D> steps;
  const Drawn* last = nullptr;
  for (const Drawn& drawn : drawing) {
    if (!drawn.IsRound()) continue;
    if (last && last->At(0).DistanceTo(drawn.At(0)) > MeantAsOne) steps.push_back(drawn.At(0) - last->At(0));
    last = &drawn;
  }
  return steps;
}

// At how many places along both axes something lies: the fewer, the more is in line, runs along an axis or has one
// centre.
int CountPlaces(const std::vector<Drawn>& drawing, double angle) {
  const double c = std::cos(angle), s = std::sin(angle);
  int count = 0;
  for (const QORMathVector2D& axis : {QORMathVector2D(c, s), QORMathVector2D(-s, c)}) {
    Numbers known;
    for (const Drawn& drawn : drawing)
      for (int i = 0; i < int(drawn.numbers.size()) / 2; ++i) known.push_back((drawn.At(i) - QORMathPoint2D()) * axis);
    std::ranges::sort(known);
    for (std::size_t i = 0; i < known.size(); ++i) count += !i || known[i] - known[i - 1] > MeantAsOne;
  }
  return count;
}

// How much of these runs along the axes then.
double LengthAt(const std::vector<QORMathVector2D>& ways, double angle) {
  double length = 0;
  for (auto& way : ways)
    if (std::abs(std::remainder(LeaningOf(way) - angle, QORPIBY2)) < Trace) length += way.Norm();
  return length;
}

// Angles at which most is drawn, that first. The longer a way, the better it tells its angle. Which of two equal
// lengths comes first may not hang on rounding, which is another one wherever the drawing lies.
Numbers FindAngles(std::vector<QORMathVector2D> ways) {
  constexpr std::size_t Most = 10;
  std::ranges::sort(ways, {}, LeaningOf);
  std::vector<std::pair<double, double>> found;  // a length and its angle
  for (auto first = ways.begin(), last = first; first != ways.end(); first = last) {
    double length = 0, sum = 0, weight = 0;
    for (; last != ways.end() && LeaningOf(*last) - LeaningOf(*first) < Trace; ++last) {
      length += last->Norm();
      sum += *last * *last * LeaningOf(*last);
      weight += *last * *last;
    }
    if (std::abs(sum / weight) > Trace) found.emplace_back(std::round(length / Joined), sum / weight);
  }
  std::ranges::sort(found, std::greater());
  Numbers angles;
  for (std::size_t i = 0; i < std::min(found.size(), Most); ++i) angles.push_back(found[i].second);
  return angles;
}

// Numbers of places along an axis that differ by rounding alone become equal, also on both sides of the origin, and one
// place leads all on its side. What is held stays.
void Align(Picture& picture, std::vector<int> places, std::vector<int>& leaders) {
  auto at = [&](int place) -> double& { return picture.numbers[std::size_t(place)]; };
  auto isHeld = [&](int place) { return bool(picture.isHeld[std::size_t(place)]); };
  std::ranges::sort(places, {}, [&](int place) { return std::abs(at(place)); });
  for (auto first = places.begin(), last = first; first != places.end(); first = last) {
    const double least = std::abs(at(*first));
    double sum = 0;
    for (; last != places.end() && std::abs(at(*last)) - least < MeantAsOne; ++last) sum += std::abs(at(*last));
    std::stable_partition(first, last, isHeld);
    const double common = least < MeantAsOne ? 0 : isHeld(*first) ? std::abs(at(*first)) : sum / double(last - first);
    for (auto one = first; one != last; ++one) {
      if (isHeld(*one)) continue;
      at(*one) = common > 0 ? std::copysign(common, at(*one)) : 0;
      leaders[std::size_t(*one)] = *std::find_if(first, one, [&](int other) { return at(other) == at(*one); });
    }
    if (common == 0) picture.isHeld[std::size_t(leaders[std::size_t(*first)])] = true;
  }
}

// Arcs that are round, and joints that are smooth, but for rounding.
std::vector<Picture::Condition> FindRounded(const Picture& picture) {
  std::vector<Picture::Condition> rounded = FindJoints(picture, Trace);
  for (Picture::Condition& joint : rounded) joint.value = 0;
  for (int i = 0; i < int(picture.elements.size()); ++i) {
    const Picture::Condition round{&ArcIsRound, {i, -1, -1}};
    if (picture.elements[std::size_t(i)].shape == Drawn::Arc && std::abs(picture.Measure(round)[0]) < MeantAsOne)
      rounded.push_back(round);
  }
  return rounded;
}
}  // namespace

static Drawn Turned(const Drawn& drawn, double by) {
  Drawn turned = drawn;
  for (std::size_t i = 0; by != 0 && i + 1 < drawn.numbers.size(); i += 2)
    TurnedBy(drawn.At(int(i / 2)), by).GetCoord(turned.numbers[i], turned.numbers[i + 1]);
  return turned;
}

double FindLeaning(const std::vector<Drawn>& drawing) {
  std::vector<QORMathVector2D> ways = FindLines(drawing);
  const std::vector<QORMathVector2D> steps = FindSteps(drawing);
  ways.insert(ways.end(), steps.begin(), steps.end());
  double all = 0, leaning = 0;
  for (auto& way : ways) all += way.Norm();
  const double straight = LengthAt(ways, 0);
  if (3 * straight > all) return 0;
  int least = CountPlaces(drawing, 0) - 1;  // one line alone does not tell
  for (double angle : FindAngles(ways)) {
    const int count = CountPlaces(drawing, angle);
    if (count >= least || LengthAt(ways, angle) < 2 * straight) continue;
    least = count;
    leaning = angle;
  }
  return leaning;
}

Upright::Upright(Picture& picture, double leaning) : picture(picture), before(picture), leaning(leaning) {
  if (leaning == 0) return;
  Turn(-leaning);
  for (auto& [edge, drawn] : picture.edges) drawn = Turned(drawn, -leaning);
  Straighten();
}

// What was typed along the axes lies along them, arcs are round, and values that held do so again: else each of them
// would ask for a change.
void Upright::Straighten() {
  Picture exact = picture;
  std::vector<int> leaders(picture.numbers.size());
  std::iota(leaders.begin(), leaders.end(), 0);
  for (int axis : {0, 1}) {
    std::vector<int> places;
    for (int point : points) places.push_back(point + axis);
    Align(exact, places, leaders);
  }
  for (auto& element : exact.elements)
    for (int& place : element.places) place = leaders[std::size_t(place)];
  const std::vector<Picture::Condition> rounded = FindRounded(exact);
  std::erase_if(exact.conditions, [this](auto& condition) { return !before.Holds(condition); });
  exact.conditions.insert(exact.conditions.end(), rounded.begin(), rounded.end());
  if (!Solve(exact).conditions.empty()) {
    exact.conditions = rounded;
    Solve(exact);
  }
  for (std::size_t i = 0; i < leaders.size(); ++i) picture.numbers[i] = exact.numbers[std::size_t(leaders[i])];
}

Upright::~Upright() {
  if (leaning == 0) return;
  Turn(leaning);
  picture.edges = before.edges;
  LeaveUntouched();
}

// Those of elements that came in since as well.
void Upright::Turn(double by) {
  for (; known < picture.elements.size(); ++known) {
    auto& places = picture.elements[known].places;
    for (std::size_t i = 0; i + 1 < places.size(); i += 2) points.insert(places[i]);
  }
  for (int point : points) {
    double &x = picture.numbers[std::size_t(point)], &y = picture.numbers[std::size_t(point) + 1];
    TurnedBy(QORMathPoint2D(x, y), by).GetCoord(x, y);
  }
}

// What has nothing to do with the new values stays to the last digit.
void Upright::LeaveUntouched() {
  auto restore = [this](int place) { picture.numbers[std::size_t(place)] = before.numbers[std::size_t(place)]; };
  auto stays = [this](int place) {
    return std::abs(picture.numbers[std::size_t(place)] - before.numbers[std::size_t(place)]) < MeantAsOne;
  };
  for (int place = 0; place < int(before.numbers.size()); ++place)
    if (before.isHeld[std::size_t(place)]) restore(place);
  for (const Picture::Family& family : before.Families()) {
    std::vector<int> places;
    for (int element : family.elements)
      for (int place : before.FreePlacesOf(element)) places.push_back(place);
    const bool isTouched = std::ranges::any_of(
        family.conditions, [this](int one) { return !before.Holds(before.conditions[std::size_t(one)]); });
    if (!isTouched && std::ranges::all_of(places, stays)) std::ranges::for_each(places, restore);
  }
}
}  // namespace neighbours
