#pragma once
// The way of a ring of bodies, such as a crank with its slider, when people drag one of them. It goes step by step:
// each follows what the ties allow at that place, and counts only if the bodies come out where it led. So they stay on
// their side, though they could be put together on others as well.
//
// The ways that the ties leave to the dragged body are its courses. On each it has a speed, as a part of all that
// moves. A limit lies where that is zero, as where a crank and its rod are stretched: the others could fold to either
// side there. So bodies wait a trace before it, and leave it the way they came. On its other courses the dragged body
// goes on along the limit. A way also ends a trace before another one crosses it, as where all bars lie in one line,
// unless the next drag finds its way on from there.
#include <functional>
#include <limits>
#include <set>
#include <utility>
#include <vector>

#include "solver/newton.h"

namespace solver {
inline constexpr double Reluctant = 0.01;  // how easily dragged bodies give way

// Where a dragged body is to go from here. One that people hold at a spot takes that there, in any direction.
Motion GoalOf(const Body& body, const Motion& wanted);

class Way {
 public:
  // Lets the ties hold again, while the dragged bodies give way as easily as that.
  using Place = std::function<bool(double moving)>;

  // The heading tells how all went on at the end of the last drag; empty when nothing is known.
  Way(Problem& problem, const std::vector<int>& ties, const std::set<int>& dragged, const Motion& wanted,
      std::vector<Pace>& heading, Place place)
      : problem(problem), ties(ties), dragged(dragged), wanted(wanted), heading(heading), place(std::move(place)) {}

  // Goes on until the dragged bodies are where they are wanted, or no way leads closer.
  void Go();

  // The same for bodies in no ring. They can't leave their side, so they just go wherever it gets closer.
  void GoFreely();

 private:
  using Paces = std::vector<Pace>;

  bool Approach();
  Paces Homeward() const;
  double FromHome() const;
  void LieNearHome();
  double Left() const;
  Paces Asked(bool bent) const;
  double DotOfDragged(const Paces& a, const Paces& b) const;
  Paces AllowedOf(const Paces& paces, double moving, double* spare = nullptr);
  Paces AllowedWithout(const std::vector<int>& turning, const Paces& asked);
  bool IsWay(const Paces& pace);
  Paces KeepDirections(const Paces& asked, Paces pace);
  void Advance(const Paces& pace, double share);
  void Push();
  std::vector<Course> Courses();
  double SpeedOf(const Course& there) const;
  double FollowCourse(Paces& pace);
  bool IsRolling(const Course& course) const;
  double RoomOn(const Course& course, double sense);
  void MindLimit();
  bool StayBeforeLimit(double part);
  bool Choose(int round);
  double ShareOfStep() const;
  double Swerve(const std::vector<Body>& last, const Paces& turned, double part);
  bool AreWhereLed(const std::vector<Body>& last, const std::vector<Body>& led) const;
  bool Step(double part);
  double Crossing() const;
  bool LeadsOn();

  Problem& problem;
  const std::vector<int>& ties;
  const std::set<int>& dragged;
  const Motion& wanted;
  Paces& heading;
  Place place;

  Paces asked, pace, on;        // of the dragged bodies; of all; the same where the step ended
  std::vector<Course> courses;  // where the step begins
  bool isBent = true;           // the dragged bodies can go all the way about an axis
  double left = 0;              // of the way of the dragged bodies
  double share = 1;             // of the pace, for the next step
  double speed = 0;             // of all bodies
  double farthest = std::numeric_limits<double>::infinity();  // that they may go in the next step
  double spare = 0,
         spareThere = 0;  // conditions that follow from others: where the step begins, and where it ends
  double kept = 1;        // how much of the pace leads on where the step ended
  int tries = 0;          // that failed from here
};
}  // namespace solver
