#include <algorithm>
#include <utility>

#include "solver/conditions.h"
#include "solver/session.h"

using solver::Session;

// How many numbers each kind is given, and where its direction stands.
struct Layout {
  int count, direction;
};

static Layout LayoutOf(int type) {
  static const Layout layouts[] = {{3, 0}, {6, 3}, {6, 3}, {0, 0}, {4, 0}, {7, 3}, {7, 3}, {7, 3}};
  return layouts[type];
}

QORSolverNode::QORSolverNode(void* key, QORSolverTypeNode type, const double* numbers) : type(type), key(key) {
  Session& session = Session::Needed();
  session.nodes.emplace_back(this);
  if (key) session.known[type].emplace(key, this);
  if (!numbers) return;
  if (type == QORSolverTypeCone) math[6] = numbers[6];
  SetMath(numbers);
}

QORSolverNode::~QORSolverNode() = default;

void QORSolverNode::SetMath(const double* numbers) {
  Layout layout = LayoutOf(type);
  std::copy_n(numbers, type == QORSolverTypeCone ? 6 : layout.count, math);
  if (!layout.direction) return;
  solver::Point unit = solver::Unit({math[3], math[4], math[5]});
  math[3] = unit.x;
  math[4] = unit.y;
  math[5] = unit.z;
}

QORSolverSet::QORSolverSet(void* key, int) : QORSolverNode(key, QORSolverTypeSet, nullptr) {}

static bool IsBelow(const QORSolverNode* node, const QORSolverNode* above) {
  while (node && node != above) node = node->GetFather();
  return node != nullptr;
}

void QORSolverSet::AddNode(QORSolverNode* node) {
  if (!node || IsBelow(node, this) || IsBelow(this, node)) return;
  if (node->father) std::erase(node->father->children, node);
  node->father = this;
  children.push_back(node);
}

void QORSolverSet::Absorb(QORSolverSet* set) {
  if (!set || set == this) return;
  for (QORSolverNode* child : std::vector(set->children)) {
    if (IsBelow(this, child)) continue;
    std::erase(set->children, child);
    child->father = this;
    children.push_back(child);
  }
  for (QORSolverConstraint* constraint : std::exchange(set->active, {})) Activate(constraint, 1);
  if (father && set->father == father) {  // the body counts as loaded when its first part was
    auto& bodies = father->children;
    auto own = std::ranges::find(bodies, this), other = std::ranges::find(bodies, set);
    if (other < own) std::iter_swap(own, other);
  }
  if (set->father) std::erase(set->father->children, set);
  set->father = nullptr;
}

void QORSolverSet::SetExtent(const double* middle, double reach) {
  std::copy_n(middle, 3, extent);
  extent[3] = reach;
  hasExtent = true;
}

void QORSolverSet::SetAxes(const double* directions) { std::copy_n(directions, 9, axes); }

void QORSolverSet::Activate(QORSolverConstraint* constraint, int on) {
  std::erase(active, constraint);
  if (constraint && on) active.push_back(constraint);
}
