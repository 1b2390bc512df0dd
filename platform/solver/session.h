#pragma once
// The inside of a session.
#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "solver/QORSolverSession.h"
#include "solver/callbacks.h"
#include "solver/conditions.h"
#include "solver/newton.h"

namespace solver {
struct Callbacks {
  void (*name)(void*, char*) = nullptr;
  void (*transform)(const double (*)[4], void*) = nullptr;
  QOR_ALIGNED (*alignment)(void*) = nullptr;
  QOR_orientation_cst (*orientation)(void*) = nullptr;
  int (*tangencyLevel)(void*) = nullptr;
  QOR_HALF_SPACE (*halfSpace)(void*, void*) = nullptr;
  QOR_CONTINUE_SOLVE (*status)(void*, int&, void**&, QOR_dim_status*&) = nullptr;
  QOR_CONTINUE_SOLVE (*ignored)(void*, int&, void**&) = nullptr;
  void (*reserveConstraint)(void*) = nullptr;
  void (*freeConstraint)(void*) = nullptr;
  void (*freeNode)(void*) = nullptr;
  void (*freeLeaf)(void*) = nullptr;
};

Callbacks& Current();
void Trace(const char* text, void* key);  // a line with the name of the key, when traces are on

Element<double> ElementOf(const QORSolverNode& leaf);

struct Session {
  static Session* Top();     // null: none
  static Session& Needed();  // opened when there is none

  double tolerance = 0.001;
  Callbacks before;  // to be brought back at the end

  std::vector<std::unique_ptr<QORSolverNode>> nodes;                        // in the order of their making
  std::unordered_map<const void*, QORSolverNode*> known[QORSolverTypeAny];  // by type
  std::vector<std::unique_ptr<QORSolverConstraint>> constraints;
  std::unordered_map<const void*, std::vector<QORSolverConstraint*>> constraintsOf;

  struct Drag {
    QORSolverSet* set;
    std::vector<QORSolverNode*> nodes;
    double matrix[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    std::optional<Point> grip;
    std::vector<Motion> gone;   // how each body of the set came here since the drag began
    std::vector<Pace> heading;  // how each body of the set went on at the end of the last step
  };

  std::unique_ptr<Drag> drag;

  std::unordered_set<const void*>* moved = nullptr;  // of the running evaluation
};
}  // namespace solver
