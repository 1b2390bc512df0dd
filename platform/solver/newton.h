#pragma once
// Finds the positions of rigid bodies in which conditions hold.
#include <algorithm>
#include <set>
#include <vector>

#include "solver/constraints.h"

namespace solver {
struct Body {
  Point centre;       // about which it turns, at the start
  double rim = 1;     // how far its outermost point lies from there: a turn counts as much as it moves that
  double moving = 1;  // 0: held; a smaller one moves less than the others
  Motion motion;      // from the start
  Motion home;        // the one to where it was when people took hold of a body
  Point axes[3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};  // its own, at the start

  // Of a body that people hold at a spot, which is its centre then: how easily it turns about that. Else 0.
  double swinging = 0;

  double Turning() const { return moving > 0 ? std::max(moving, swinging) : 0; }
};

// How far a body goes from one place to the other.
double WayOf(const Body& body, const Motion& from, const Motion& to);

// One constraint between two bodies.
struct Tie {
  const Wish* wish;
  Element<double> first, second;  // at the start
  Element<double> hinge;
  int bodies[3];  // of the two elements and the hinge; -1: none, which never moves
  bool parallelAxes;
  int sense = 0;  // of the directions, where the wish leaves it open. 0: the nearest one
};

struct Problem {
  // Callers refer to single ones while others solve: it gets new values, but is never exchanged for another vector.
  std::vector<Body> bodies;
  std::vector<Tie> ties;
  double size = 1;              // the largest lever arm or gap
  int starts = 7;               // how many to try: where the bodies are, then turned
  int rounds = 100;             // after which a descent is given up
  bool keepsDirections = true;  // where shifts are enough, else turns in place come first
  bool hasLeapt = false;        // the last solution lies where no way led: a linkage may be folded to its other side
};

// Where ties that cannot hold come closest to it.
struct Miss {
  explicit Miss(const Problem& problem) : errors(problem.ties.size()) {
    for (const Body& body : problem.bodies) motions.push_back(body.motion);
  }

  std::vector<double> errors;   // of the ties
  std::vector<Motion> motions;  // of the bodies
};

// Where the elements of a tie are, and what is asked of them there. Senses and sides that are open are chosen by that.
struct PresentTie {
  PresentTie(const Problem& problem, const Tie& tie);

  Element<double> first, second;
  Condition condition;
};

// Groups of ties that have no moving body in common.
std::vector<std::vector<int>> Split(const Problem&, const std::vector<int>& ties);

// Whether bodies are tied in a ring: then some could also be put together on the other side.
bool HasRing(const Problem&, const std::vector<int>& ties);

// For each body the one on which it hangs: no way from it leads past that to the dragged ones or to what doesn't move.
// Such are a lever on the carriage that is drawn, or boxes on a slider. All others hang on themselves. Where nothing
// holds the bodies, a ring stands for that.
std::vector<int> ListCarriers(const Problem&, const std::vector<int>& ties, const std::set<int>& dragged);

// The largest error of the ties, where the bodies are now.
double ErrorOf(const Problem&, const std::vector<int>& ties);

// How a body goes on from a place, as lengths: its rim turns about its centre, and the centre shifts.
struct Pace {
  Point turn, shift;
};

// Of these paces of the bodies, what the ties allow; of all that they allow, it is the closest. With more damping also
// what they nearly allow. Spare is the number of conditions that follow from others: one that nearly does counts in
// part.
std::vector<Pace> Allowed(Problem&, const std::vector<int>& ties, const std::vector<Pace>& wanted,
                          double* spare = nullptr, double damping = 1e-13);

// One way in which the ties let some bodies go, with all others. The paces have length 1 together, and the speed tells
// how much of that is theirs.
struct Course {
  double speed;
  std::vector<Pace> pace;
};

// All such ways, each at right angles to the others, the slowest first. Those who are held at a spot may turn as they
// like.
std::vector<Course> CoursesOf(Problem&, const std::vector<int>& ties, const std::set<int>& bodies);

// Whether nobody has to turn for the ties: only places are wrong.
bool HoldDirections(Problem&, const std::vector<int>& ties);

// Turns bodies that are to look the opposite way, or to stand square to what they lie along. False: there are none.
bool TurnOver(Problem&, const std::vector<int>& ties);

// Turns each body of the ties a little, where no slope leads on.
void Push(Problem&, const std::vector<int>& ties, double angle);

// Bodies shift back as near to their start as the ties let them, and keep their directions.
void ShiftBack(Problem&, const std::vector<int>& ties, const std::vector<Motion>& start);

// Takes back what bodies that turn against each other turned together since their start, as far as the ties hold. Where
// people hold one of them, its centre stays, and only its own turn counts.
void TakeBackCommonTurn(Problem&, const std::vector<int>& ties, const std::vector<Motion>& start, int held = -1);

// Moves the bodies as little as it takes, from where they are. False: not all ties can hold, and the bodies stay.
bool Solve(Problem&, const std::vector<int>& ties, Miss* miss = nullptr);

// The same problem where bodies go along with their leaders as they lie. Leaders lead themselves, and start anew.
Problem Joined(const Problem&, const std::vector<int>& leaders);
}  // namespace solver
