#pragma once
// A constraint as its session sees it at present.
#include <optional>

#include "solver/conditions.h"

namespace solver {
struct Wish {
  // Asks the call-backs for what was never set.
  explicit Wish(const QORSolverConstraint&);

  const QORSolverConstraint& constraint;
  QORSolverNode &first, &second;
  QORSolverNode* hinge;
  int priority;
  std::optional<double> value;
  Case solution;             // 0: open
  bool isUndecided = false;  // nobody tells which of two senses is meant
  int lastSense;             // that in which it held; 0: unknown
  int lastTurned;            // the element that was turned since, 1 or 2; 0: unknown
  bool isNew;                // it never held yet
  bool measures;             // binds nothing

  Condition ConditionAt(double size) const;  // with directions compared at that distance
};

Element<double> ElementOf(const QORSolverNode& leaf);
}  // namespace solver
