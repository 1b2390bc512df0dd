// Where a body is to look the opposite way, or to stand square to what it lies along, slopes lead nowhere: it could
// turn about any axis across. So they do where it stands square to what it is to lie along, one way or the other. Here
// it does so by no more than it takes, about one of its own axes, before slopes do the rest. So does a pin whose plate
// was tipped by more than a right angle: slopes would push it through its bore on such a long way.
#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "solver/newton.h"

namespace solver {
namespace {
// Faces that are to meet while they stand square to each other are as near to looking the same way, where one part lies
// inside the other. If they can, they come to face each other.
std::set<int> ListFacing(const Problem& problem, const std::vector<int>& ties) {
  std::set<int> facing;
  for (int number : ties) {
    const Wish& wish = *problem.ties[number].wish;
    if (!wish.isUndecided || wish.constraint.GetType() == QORSolverParallel) continue;
    PresentTie tie(problem, problem.ties[number]);
    if (tie.first.kind == QORSolverTypePlane && tie.second.kind == QORSolverTypePlane &&
        std::abs(Dot(tie.first.direction, tie.second.direction)) < Tied)
      facing.insert(number);
  }
  return facing;
}

// How wrong the directions of a tie are: what no shift changes.
double Misdirection(const Problem& problem, int number, const std::set<int>& facing) {
  PresentTie tie(problem, problem.ties[number]);
  if (facing.count(number)) tie.condition.solution.sense = -1;
  auto sloped = [](const Element<double>& e) {
    return Element<Dual>{e.kind, Vector<Dual>(e.point), Vector<Dual>(e.direction), e.size, Vector<Dual>(e.beside)};
  };
  Element<Dual> first = sloped(tie.first);
  first.point.x.slopes[0] = first.point.y.slopes[1] = first.point.z.slopes[2] = 1;
  double largest = 0;
  WriteEquations(tie.condition, first, sloped(tie.second), [&](const Dual& error) {
    if (std::ranges::all_of(error.slopes, [](double slope) { return slope == 0; }))
      largest = std::max(largest, std::abs(error.value));
  });
  return largest / problem.size;
}

class Over {
 public:
  Over(Problem& problem, const std::vector<int>& ties, const std::set<int>& facing, int tie)
      : problem(problem), ties(ties), facing(facing), tie(tie) {
    PresentTie present(problem, problem.ties[tie]);
    first = present.first.direction;
    second = present.second.direction;
    across = Cross(first, second);
    if (present.condition.type == QORSolverAngle) value = present.condition.value;
  }

  bool IsNeeded() const {
    const Tie& asked = problem.ties[tie];
    if (asked.wish->hinge || !HasDirection(asked.first.kind) || !HasDirection(asked.second.kind)) return false;
    if (asked.wish->lastTurned && asked.sense * Dot(first, second) < 0) return true;  // goes along with what was turned
    const double sine = Length(across), wrong = Misdirection(tie);
    return (sine < 0.1 && wrong > (sine < Tied ? 2 * Tied : 1.1)) || (sine > 0.999 && wrong > 0.9);
  }

  // Of all ways to turn, the first one that leaves the fewest directions wrong.
  void Turn() {
    start = best = problem.bodies;
    least = Misdirections();
    const int* bodies = problem.ties[tie].bodies;
    const int later = bodies[1] > bodies[0];  // what came first stays
    for (int element : {later, 1 - later}) {
      const int body = bodies[element];
      if (!Moves(body)) continue;
      for (const std::vector<int>& along : {HangingOn(body), {body}})
        for (const Point& axis : AxesOf(body, along)) Try(along, element ? -1.0 * axis : axis);
    }
    problem.bodies = best;
  }

 private:
  bool Moves(int body) const { return body >= 0 && problem.bodies[body].moving > 0; }

  double Misdirection(int number) const { return solver::Misdirection(problem, number, facing); }

  double Misdirections() const {
    double sum = 0;
    for (int other : ties) sum += Misdirection(other);
    return sum;
  }

  // The body with all that other ties hold to it.
  std::vector<int> HangingOn(int body) const {
    std::vector<int> found = {body};
    for (size_t i = 0; i < found.size(); ++i)
      for (int other : ties) {
        const int* bodies = problem.ties[other].bodies;
        if (other == tie || !std::count(bodies, bodies + 2, found[i])) continue;
        for (int next : {bodies[0], bodies[1]})
          if (Moves(next) && !std::ranges::count(found, next)) found.push_back(next);
      }
    return found;
  }

  // The axes across about which it can turn, its own and those on which others hold it, like a hinge. An upright one of
  // its own comes first, as things mostly turn round on their floor, then hinges, then the one that lies best in its
  // face.
  std::vector<Point> AxesOf(int number, const std::vector<int>& along) const {
    if (Length(across) >= Tied) return {Unit(across)};
    std::vector<std::pair<double, Point>> ranked;
    auto add = [&](double rank, const Point& axis) {
      ranked.emplace_back(rank + Tied * double(ranked.size()), Unit(Across(axis, first)));
    };
    const Body& body = problem.bodies[number];
    for (const Point& given : body.axes) {
      const Point axis = body.motion.Turn(given);
      const double slant = std::abs(Dot(axis, first));
      if (slant < 0.7) add(4 * slant - std::abs(axis.z), axis);
    }
    for (int other : ties) {
      const int* bodies = problem.ties[other].bodies;
      const int holder = bodies[0] == number ? bodies[1] : bodies[0];
      if (other == tie || !std::count(bodies, bodies + 2, number) || std::ranges::count(along, holder)) continue;
      const Point axis = PresentTie(problem, problem.ties[other]).first.direction;
      if (Length(axis) > 0 && std::abs(Dot(axis, first)) < Tied) add(-0.9, axis);
    }
    std::ranges::stable_sort(ranked, {}, &std::pair<double, Point>::first);
    std::vector<Point> axes;
    for (auto& [rank, axis] : ranked) axes.push_back(axis);
    return axes;
  }

  // The angle between the directions becomes the nearest one at which the tie holds. Of a tie that stands square and
  // may hold either way there are two: first that at which it held before, so that what a body carries turns with it.
  void Try(const std::vector<int>& along, const Point& axis) {
    double present = std::atan2(Length(across), Dot(first, second));
    if (Length(across) < Tied) present = present < 1 ? 0 : M_PI;
    std::map<std::pair<double, double>, std::vector<std::vector<Body>>> ways;  // by what is wrong there, then by length
    auto steps = [](double amount) { return std::round(amount / Tied); };
    const double former = problem.ties[tie].wish->lastSense < 0 ? M_PI : 0;
    for (double wanted : {former, M_PI - former, M_PI / 2, std::acos(std::cos(value))}) {
      problem.bodies = start;
      for (int i : along) {
        Body& body = problem.bodies[i];
        body.motion = Motion::Rotation((present - wanted) * axis, body.motion(body.centre)) * body.motion;
      }
      ways[{steps(Misdirection(tie)), steps(std::abs(wanted - present))}].push_back(problem.bodies);
    }
    for (const std::vector<Body>& turned : ways.begin()->second) {
      problem.bodies = turned;
      if (double left = Misdirections(); left < least - Tied) {
        least = left;
        best = turned;
      }
    }
    problem.bodies = start;  // where the next axes are looked for
  }

  Problem& problem;
  const std::vector<int>& ties;
  const std::set<int>& facing;
  const int tie;
  Point first, second, across;
  double value = 0;  // of an angle
  std::vector<Body> start, best;
  double least = 0;  // of all misdirections
};
}  // namespace

bool TurnOver(Problem& problem, const std::vector<int>& ties) {
  const std::set<int> facing = ListFacing(problem, ties);
  bool isNeeded = false;
  for (int tie : ties)
    if (Over over(problem, ties, facing, tie); over.IsNeeded()) {
      over.Turn();
      isNeeded = true;
    }
  return isNeeded;
}
}  // namespace solver
