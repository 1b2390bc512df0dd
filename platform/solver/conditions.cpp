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

Case Nearest(Condition condition, const Case& wishes, const Element<double>& a, const Element<double>& b) {
  Case best;
  double least = std::numeric_limits<double>::infinity();
  auto fits = [](int wish, int choice) { return !wish || wish == choice; };
  for (int sense : {1, -1})
    for (int side : {1, -1})
      for (int orientation : {-1, 1}) {
        if (!fits(wishes.sense, sense) || !fits(wishes.side, side) || !fits(wishes.orientation, orientation)) continue;
        condition.solution = {sense, side, orientation};
        if (double error = ErrorOf(condition, a, b); error < least * (1 - 1e-9)) {
          least = error;
          best = condition.solution;
        }
      }
  return best;
}
}  // namespace solver
