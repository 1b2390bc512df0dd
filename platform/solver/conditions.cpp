#include "solver/conditions.h"

#include <limits>
#include <set>

namespace solver {
using Kinds = std::set<int>;

bool CanTreat(int type, int first, int second) {
  static const Kinds plain = {QORSolverTypePoint, QORSolverTypeLine, QORSolverTypePlane};
  static const Kinds round = {QORSolverTypeSphere, QORSolverTypeCylinder};
  static const Kinds all = {QORSolverTypePoint, QORSolverTypeLine, QORSolverTypePlane, QORSolverTypeSphere,
                            QORSolverTypeCylinder};

  struct Pairs {
    int type;
    Kinds one, other;
  };

  static const Pairs table[] = {
      {QORSolverDistance, all, all},
      {QORSolverCoincidence, plain, plain},
      {QORSolverCoincidence, {QORSolverTypePoint}, round},
      {QORSolverCoincidence, {QORSolverTypeCircle}, {QORSolverTypeSphere, QORSolverTypeCone}},
      {QORSolverCoincidence, {QORSolverTypeCone}, {QORSolverTypeCone}},
      {QORSolverTangency, {QORSolverTypeLine, QORSolverTypePlane, QORSolverTypeSphere, QORSolverTypeCylinder}, round},
      {QORSolverTangency, {QORSolverTypeCone}, {QORSolverTypeSphere, QORSolverTypeCone}},
  };
  if (type >= QORSolverAngle && type <= QORSolverPerpendicular) return HasDirection(first) && HasDirection(second);
  return std::any_of(std::begin(table), std::end(table), [&](const Pairs& pairs) {
    return pairs.type == type && ((pairs.one.count(first) && pairs.other.count(second)) ||
                                  (pairs.one.count(second) && pairs.other.count(first)));
  });
}

double ErrorOf(const Condition& condition, const Element<double>& a, const Element<double>& b) {
  double largest = 0;
  WriteEquations(condition, a, b, [&](double error) { largest = std::max(largest, std::abs(error)); });
  return largest;
}

// A distance can also count through a round element to its far side, where the surfaces cut each other. That is only
// meant when somebody asks for it.
static bool CountsThrough(const Condition& condition, const Element<double>& a, const Element<double>& b) {
  if (condition.type != QORSolverDistance || condition.value == 0) return false;
  Case solution = condition.solution;
  if (b.kind == QORSolverTypePlane && a.kind != QORSolverTypePlane) {
    solution.side *= -solution.orientation;
    return CountsThrough({.type = condition.type, .value = condition.value, .solution = solution, .hinge = {}}, b, a);
  }
  bool firstRound = IsRound(a.kind), secondRound = IsRound(b.kind);
  if (a.kind == QORSolverTypePlane) return secondRound && solution.side == solution.orientation;
  if (!firstRound && !secondRound) return false;
  double offset = Offset(firstRound ? a.size : 0, secondRound ? b.size : 0, condition.value, solution);
  if (solution.side > 0) return solution.orientation > 0 && offset > 0;
  return offset < 0 || (firstRound && secondRound && solution.orientation < 0);
}

Case Nearest(Condition condition, const Case& wishes, const Element<double>& a, const Element<double>& b) {
  Case best;
  std::pair least(true, std::numeric_limits<double>::infinity());
  auto fits = [](int wish, int choice) { return !wish || wish == choice; };
  for (int sense : {1, -1})
    for (int side : {1, -1})
      for (int orientation : {-1, 1}) {
        if (!fits(wishes.sense, sense) || !fits(wishes.side, side) || !fits(wishes.orientation, orientation)) continue;
        condition.solution = {sense, side, orientation};
        bool through = CountsThrough(condition, a, b);
        double error = ErrorOf(condition, a, b);
        if (std::pair(through, error * (1 + 1e-9)) >= least) continue;
        least = {through, error};
        best = condition.solution;
      }
  return best;
}
}  // namespace solver
