#include "solver/session.h"

#include <exception>
#include <utility>

namespace solver {
static std::vector<std::unique_ptr<Session>> sessions;  // the newest last

Callbacks& Current() {
  static Callbacks callbacks;
  return callbacks;
}

Session* Session::Top() { return sessions.empty() ? nullptr : sessions.back().get(); }

Session& Session::Needed() {
  if (sessions.empty()) QORSolverSession::Reserve(0.001, 1000, 1);
  return *sessions.back();
}

template <class Made>
static Made* Known(QORSolverTypeNode type, const void* key) {
  Session* session = key ? Session::Top() : nullptr;
  if (!session) return nullptr;
  auto at = session->known[type].find(key);
  return at == session->known[type].end() ? nullptr : static_cast<Made*>(at->second);
}
}  // namespace solver

using solver::Current, solver::Known, solver::Session, solver::sessions;

FILE* QORSolverSession::trace_file = nullptr;
static int depth = 0;

void QORSolverSession::trace_indent(int by) { depth += by; }

void solver::Trace(const char* text, void* key) {
  if (!QORSolverSession::trace_file) return;
  char name[64] = {};
  if (key && Current().name) Current().name(key, name);
  fprintf(QORSolverSession::trace_file, "%*s%s%s\n", 2 * std::max(depth, 0), "", text, name);
}

void QORSolverSession::Reserve(double tolerance, double, int) {
  auto& session = sessions.emplace_back(std::make_unique<Session>());
  session->tolerance = tolerance;
  session->before = Current();
}

// Every key is given back, whatever the functions throw; the first error goes on afterwards.
void QORSolverSession::Release() {
  if (sessions.empty()) return;
  auto session = std::move(sessions.back());
  sessions.pop_back();
  solver::Callbacks callbacks = std::exchange(Current(), session->before);

  std::exception_ptr error;
  auto give = [&](void (*function)(void*), void* key) {
    try {
      if (function && key) function(key);
    } catch (...) {
      if (!error) error = std::current_exception();
    }
  };
  for (auto& constraint : session->constraints) give(callbacks.freeConstraint, constraint->GetKey());
  for (bool sets : {false, true})
    for (auto& node : session->nodes)
      if (sets == (node->GetType() == QORSolverTypeSet))
        give(sets ? callbacks.freeNode : callbacks.freeLeaf, node->GetKey());
  if (error) std::rethrow_exception(error);
}

// --- Look-ups ---

QORSolverPoint* QORSolverSession::AlreadyKnowsAsAPoint(const void* key) {
  return Known<QORSolverPoint>(QORSolverTypePoint, key);
}

QORSolverLine* QORSolverSession::AlreadyKnowsAsALine(const void* key) {
  return Known<QORSolverLine>(QORSolverTypeLine, key);
}

QORSolverPlane* QORSolverSession::AlreadyKnowsAsAPlane(const void* key) {
  return Known<QORSolverPlane>(QORSolverTypePlane, key);
}

QORSolverCircle* QORSolverSession::AlreadyKnowsAsACircle(const void* key) {
  return Known<QORSolverCircle>(QORSolverTypeCircle, key);
}

QORSolverSphere* QORSolverSession::AlreadyKnowsAsASphere(const void* key) {
  return Known<QORSolverSphere>(QORSolverTypeSphere, key);
}

QORSolverCylinder* QORSolverSession::AlreadyKnowsAsACylinder(const void* key) {
  return Known<QORSolverCylinder>(QORSolverTypeCylinder, key);
}

QORSolverCone* QORSolverSession::AlreadyKnowsAsACone(const void* key) {
  return Known<QORSolverCone>(QORSolverTypeCone, key);
}

QORSolverSet* QORSolverSession::AlreadyKnowsAsASet(const void* key) {
  return Known<QORSolverSet>(QORSolverTypeSet, key);
}

QORSolverNode* QORSolverSession::AlreadyKnowsAsANode(const void* key) {
  if (auto* set = AlreadyKnowsAsASet(key)) return set;
  for (int type = 0; type < QORSolverTypeAny; ++type)
    if (auto* leaf = Known<QORSolverNode>(QORSolverTypeNode(type), key)) return leaf;
  return nullptr;
}

QORSolverConstraint** QORSolverSession::AlreadyKnowsAsAConstraint(const void* key, int& count) {
  count = 0;
  Session* session = key ? Session::Top() : nullptr;
  if (!session) return nullptr;
  auto at = session->constraintsOf.find(key);
  if (at == session->constraintsOf.end()) return nullptr;
  count = int(at->second.size());
  return at->second.data();
}

// --- Drag, marks ---

void QORSolverSession::SetDragOn(QORSolverSet* set, QORSolverNode* const* nodes, int count) {
  Session& session = Session::Needed();
  session.drag = std::make_unique<Session::Drag>();
  session.drag->set = set;
  session.drag->nodes.assign(nodes, nodes + count);
}

void QORSolverSession::SetDragMatrix(const double* matrix) {
  if (DragIsActivated()) std::copy_n(matrix, 16, Session::Top()->drag->matrix);
}

void QORSolverSession::SetDragGrip(const double* place) {
  if (!DragIsActivated()) return;
  auto& grip = Session::Top()->drag->grip;
  grip.reset();
  if (place) grip = {place[0], place[1], place[2]};
}

int QORSolverSession::DragIsActivated() { return Session::Top() && Session::Top()->drag; }

void QORSolverSession::SetDragOff() {
  if (DragIsActivated()) Session::Top()->drag = nullptr;
}

int QORSolverSession::IsAlreadyCurrentlyTransformed(const void* key) {
  return Session::Top() && Session::Top()->moved ? int(Session::Top()->moved->count(key)) : 0;
}

void QORSolverSession::IsCurrentlyTransformed(const void* key) {
  if (Session::Top() && Session::Top()->moved) Session::Top()->moved->insert(key);
}

// --- Call-backs ---

void SetQORSolverName(void (*f)(void*, char*)) { Current().name = f; }

void SetQORSolverTransform(void (*f)(const double (*)[4], void*)) { Current().transform = f; }

void SetQORSolverConstraintAlignment(QOR_ALIGNED (*f)(void*)) { Current().alignment = f; }

void SetQORSolverConstraintOrientation(QOR_orientation_cst (*f)(void*)) { Current().orientation = f; }

void SetQORSolverTangencyLevel(int (*f)(void*)) { Current().tangencyLevel = f; }

void SetQORSolverHalfSpace(QOR_HALF_SPACE (*f)(void*, void*)) { Current().halfSpace = f; }

void SetQORSolverConstraintStatus(QOR_CONTINUE_SOLVE (*f)(void*, int&, void**&, QOR_dim_status*&)) {
  Current().status = f;
}

void SetQORSolverIgnoredDim(QOR_CONTINUE_SOLVE (*f)(void*, int&, void**&)) { Current().ignored = f; }

void SetQORSolverReserveConstraint(void (*f)(void*)) { Current().reserveConstraint = f; }

void SetQORSolverFreeConstraint(void (*f)(void*)) { Current().freeConstraint = f; }

void SetQORSolverFreeNode(void (*f)(void*)) { Current().freeNode = f; }

void SetQORSolverFreeLeaf(void (*f)(void*)) { Current().freeLeaf = f; }

void SetQORSolverExternalSolver(void*) {}

void SetQORSolverReadLocation(void*) {}
