// A linkage that opens turns about its hinges. A stool that stands on a floor could turn about the upright meanwhile,
// and the middles of its rails would even have a shorter way. But nobody wants it askew: what all bodies turn together
// is taken back as far as the ties let them, about all axes but those about which they turn against each other.
#include <algorithm>
#include <iterator>
#include <numeric>
#include <set>
#include <utility>

#include "solver/newton.h"

namespace solver {
namespace {
constexpr double Unturned = 1e-8;  // radians that are none

class CommonTurn {
 public:
  CommonTurn(Problem& problem, const std::vector<int>& ties, const std::vector<Motion>& start, int held)
      : problem(problem), ties(ties), start(start), held(held), leaders(problem.bodies.size()) {
    std::set<int> moving;
    for (int tie : ties)
      for (int body : problem.ties[tie].bodies)
        if (body >= 0 && problem.bodies[body].moving > 0) moving.insert(body);
    bodies.assign(moving.begin(), moving.end());
    if (bodies.size() < 2) return;
    std::iota(leaders.begin(), leaders.end(), 0);
    for (int body : bodies) leaders[body] = bodies.front();
    std::ranges::copy_if(ties, std::back_inserter(outside), [&](int tie) { return HoldsWhole(problem.ties[tie]); });
  }

  void TakeBack() {
    if (bodies.size() < 2) return;
    const double whole = Length(Find());
    double left = whole;
    for (int round = 0; round < 20 && left > Unturned; ++round) {
      const std::vector<Body> before = problem.bodies;
      const bool holds = Turn(-1.0 * Find());
      const double last = std::exchange(left, Length(Find()));
      if (holds && left < last - Unturned) continue;
      problem.bodies = before;
      left = last;
      break;
    }
    if (left < whole) ShiftBack();
  }

 private:
  // Whether it holds the bodies to something that stays.
  bool HoldsWhole(const Tie& tie) const {
    const int count = tie.wish->hinge ? 3 : 2;
    return std::any_of(tie.bodies, tie.bodies + count,
                       [&](int body) { return body < 0 || leaders[body] != bodies.front(); });
  }

  Point TurnOf(int body) const { return (problem.bodies[body].motion * start[body].Back()).GetRotation(); }

  // What all turn together, or the one that people hold; nothing when they don't turn against each other.
  Point Find() const {
    std::vector<Point> against;
    Point common = held < 0 ? Point() : TurnOf(held);
    const Motion first = problem.bodies[bodies.front()].motion * start[bodies.front()].Back();
    for (int body : bodies) {
      against.push_back((problem.bodies[body].motion * start[body].Back() * first.Back()).GetRotation());
      if (held < 0) common = common + 1.0 / double(bodies.size()) * TurnOf(body);
    }
    for (int count = 0; count < 3; ++count) {
      const Point most = *std::ranges::max_element(against, {}, Length);
      if (Length(most) < 1e-6) return count ? common : Point();
      const Point axis = Unit(most);
      for (Point& turn : against) turn = turn - Dot(turn, axis) * axis;
      common = common - Dot(common, axis) * axis;
    }
    return {};
  }

  // Turns all as one, as far as the ties let them. False: the ties don't hold there.
  bool Turn(const Point& turn) {
    const int first = bodies.front();
    Problem whole = Joined(problem, leaders);
    whole.starts = 1;
    Body& leader = whole.bodies[first];
    HoldCentre(leader);
    std::vector<Pace> wanted(whole.bodies.size());
    wanted[first].turn = leader.rim * turn;
    const Pace pace = outside.empty() ? wanted[first] : Allowed(whole, outside, wanted)[first];
    leader.motion = Motion::Rotation(1 / leader.rim * pace.turn, leader.centre);
    leader.motion.shift = leader.motion.shift + pace.shift;
    if (!solver::Solve(whole, outside)) return false;
    for (int body : bodies) problem.bodies[body].motion = leader.motion * problem.bodies[body].motion;
    return true;
  }

  // What slides on others had gone along with the turn.
  void ShiftBack() {
    const double moving = held < 0 ? 0 : std::exchange(problem.bodies[held].moving, 0);
    solver::ShiftBack(problem, ties, start);
    if (held >= 0) problem.bodies[held].moving = moving;
  }

  // They turn about their middle, or about the spot to which people drew a body. That stays.
  void HoldCentre(Body& leader) const {
    leader.rim = problem.size;
    if (held >= 0) {
      leader.centre = problem.bodies[held].motion(problem.bodies[held].centre);
      leader.moving = 1e-4;
      leader.swinging = 1;
      return;
    }
    leader.rim *= 1000;  // so they rather shift than turn otherwise
    leader.centre = {};
    for (int body : bodies)
      leader.centre =
          leader.centre + 1.0 / double(bodies.size()) * problem.bodies[body].motion(problem.bodies[body].centre);
  }

  Problem& problem;
  const std::vector<int>& ties;
  const std::vector<Motion>& start;
  const int held;
  std::vector<int> leaders, bodies, outside;
};
}  // namespace

void TakeBackCommonTurn(Problem& problem, const std::vector<int>& ties, const std::vector<Motion>& start, int held) {
  CommonTurn(problem, ties, start, held).TakeBack();
}
}  // namespace solver
