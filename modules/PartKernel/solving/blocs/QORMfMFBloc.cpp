// The solve of a bloc. Constraints around blocs stand in bloc_constraints.cpp, dragging in bloc_drag.cpp.
#include "PartKernel/solving/blocs/QORMfMFBloc.h"

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORILoadForUpdate.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORISolverAccess.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/blocs/QORMfDrag.h"
#include "PartKernel/solving/blocs/solve_errors.h"
#include "PartKernel/solving/blocs/solve_groups.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIMove.h"
#include "products/QORIProduct.h"
#include "solver/QORSolverNodes.h"
#include "solver/QORSolverSession.h"

QOR_REGISTER(QORMfMFBloc, Implementation, "RidadudovaZavuzaz", "QORNull")

int QORMfMFBloc::Solve(QORIDomain_var domain) {
  Constraints all;
  return QORIBloc_var(GetImpl())->Solve(all, domain);
}

namespace {
// Marks the process as solving. Whatever ends the solve, the marks are what they were before.
class SolveMarks {
 public:
  explicit SolveMarks(bool isDragRoot) {
    BlocSolve::solving = 1;
    BlocSolve::dragRoot = isDragRoot;
    QORMfMovableAncestryFlag = 1;
    QORSolverSession::trace_indent(1);
  }

  SolveMarks(const SolveMarks&) = delete;

  ~SolveMarks() {
    QORSolverSession::trace_indent(-1);
    BlocSolve::solving = solving;
    BlocSolve::dragRoot = dragRoot;
    QORMfMovableAncestryFlag = ordering;
  }

 private:
  int solving = BlocSolve::solving, dragRoot = BlocSolve::dragRoot, ordering = QORMfMovableAncestryFlag;
};
}  // namespace

int QORMfMFBloc::Solve(Constraints& wanted, QORIDomain_var) {
  TracedCall call("Solve", GetImpl());
  QORIExtBloc_var extension = GetImpl();
  if (extension->GetSolved()) return 0;
  bool isDragRoot = QORMfDrag::DragModeIsOn() && QORMfDrag::GetRootOfDragging() == GetImpl();
  if (!isDragRoot) extension->ReleaseSolveCsts(nullptr);
  QORError* error;
  {
    SolveMarks marks(isDragRoot);
    error = qor::Guard([&] { isDragRoot ? SolveDragStep(wanted) : SolveInt(wanted); });
  }
  if (!error) {
    if (!isDragRoot) extension->ReleaseSolveCsts(nullptr);
    return 0;
  }
  Flush(qor::Guard([&] { extension->ReleaseSolveCsts(nullptr); }));
  qor::Raise(error);
}

bool QORMfMFBloc::SolveAlone(const Objects& constraints, const Objects& movers) {
  TracedCall call("SolveAlone", GetImpl());
  QORIExtBloc_var extension = GetImpl();
  bool isSolved = false;
  extension->ReleaseSolveCsts(nullptr);
  Flush(qor::Guard([&] {  // a whole solve meets the same error, and tells it
    SolveMarks marks(false);
    isSolved = SolveChoice(ChooseCsts(constraints, {}, true), &movers);
  }));
  extension->ReleaseSolveCsts(nullptr);
  return isSolved;
}

// --- Choice ---

// With some constraints wanted, those that hold are solved too: they are to go on holding.
QORMfMFBloc::Choice QORMfMFBloc::ChooseCsts(const Objects& all, const Constraints& wanted, bool forgetErrors) {
  Choice choice;
  for (const QORICst_var constraint : all) {
    if (!constraint) RaiseSolveError(4, new QORMfErrNullPointerAccess("LaContrainte"));
    QORUnicodeString mode = constraint->GetCstMode();
    if (mode == QORCstVal_Mode_Measured) choice.measured.Append(constraint);
    if (mode != QORCstVal_Mode_Constrained || !!qor::IsInactive(constraint)) continue;
    if (wanted.Size() && !wanted.Locate(constraint) && constraint->ReadStatus() != CstStatus_True) continue;
    choice.driving.Append(constraint);
    if (QORIUpdateError_var errors = forgetErrors ? constraint : nullptr) errors->UnsetUpdateError();
  }
  return choice;
}

// A selected face leads to what moves it only once its shape is built.
static bool CanMove(const QORBaseUnknown_var& element) {
  QORIMove_var move = element;
  if (!move) return false;
  if (move->GetMovable().Size()) return true;
  QORISpecObject_var selection = element;
  if (!selection || selection->IsUpToDate(nullptr)) return false;
  selection->Update(nullptr);
  return move->GetMovable().Size();
}

// All elements of the type are there, and something can move each of them. A constraint that lost the parameter of its
// value would else draw its elements together.
static bool CanBeSolved(const QORICst_var& constraint) {
  bool can = false;
  Flush(qor::Guard([&] {
    int count = 0;
    bool move = true;
    for (const QORBaseUnknown_var& element : constraint->GetElements()) {
      if (!element) continue;
      move &= CanMove(element);
      ++count;
    }
    QORICstData_var type = constraint->GetCstObjectType();
    bool hasValue = constraint->GetValue() || !type->ListValueMagnitudes().Size();
    can = move && hasValue && count == type->GetNbElements();
  }));
  return can;
}

// --- Levels ---

void QORMfMFBloc::ResetSolverData(const Constraints& constraints) {
  for (const QORIExtCst_var data : constraints)
    if (data) data->ResetSolverData();
}

// The ancestries of blocs are known only while they are solved.
static void ForgetAncestries(const QORListValQORBaseUnknown_var& blocs) {
  for (const QORBaseUnknown_var& bloc : blocs) {
    QORIBloc_var source;
    QORBaseUnknown_var whole;
    QORIPartition_var partition = bloc;
    if (partition && partition->IsAPartition(source, whole)) partition = whole;
    if (partition) partition->ResetPartition();
    if (QORIExtBloc_var extension = bloc) extension->CleanMoveData();
  }
}

void QORMfMFBloc::SolveInt(const Constraints& wanted) {
  TracedCall call("SolveInt", GetImpl());
  if (!QORIBloc_var(GetImpl())) RaiseSolveError(1, new QORMfErrNullPointerAccess("ThisBloc"));
  if (QORISketch_var(GetImpl())) {  // a sketch solves itself
    QORISpecObject_var(GetImpl())->Update(nullptr);
    return;
  }
  const Choice choice = ChooseCsts(wanted, true);
  if (choice.driving.Size() && !QORIProduct_var(GetImpl()))  // assemblies see to their constraints themselves
    SolveGroups(choice);
  else
    SolveChoice(choice, nullptr);
}

// Moves all or nothing. Where not all can hold, each group of constraints that have something in common to move is
// solved and judged by itself: a contradiction elsewhere is no reason to stay.
void QORMfMFBloc::SolveGroups(const Choice& choice) {
  FailedSolve failure(GetImpl(), choice.driving, [&] { SolveChoice(choice, nullptr); });
  if (!failure) return;
  const std::vector<Constraints> groups = GroupByMovers(choice.driving);
  if (groups.size() < 2) failure.Raise();
  failure.Forget();
  for (const Constraints& group : groups) {
    FailedSolve next(GetImpl(), group, [&] { SolveChoice({group, {}}, nullptr); });
    next ? failure.Join(next) : BuildMoved(group);
  }
  for (const QORISpecObject_var constraint : choice.measured) constraint->Build();
  if (failure) failure.Raise();
}

bool QORMfMFBloc::SolveChoice(const Choice& choice, const Objects* movers) {
  Constraints driving, ordered;
  for (const QORICst_var& constraint : choice.driving)
    if (CanBeSolved(constraint)) driving.Append(constraint);

  QORIExtBloc_var extension = GetImpl();
  QORRawCollint levelSizes;
  Objects blocs;
  bool isSolved = false;
  QORError* error = qor::Guard([&] {
    extension->OrderCsts(driving, ordered, levelSizes, blocs);
    isSolved = SolveCsts(ordered, levelSizes, movers);
    ForgetAncestries(blocs);
    for (const QORICst_var& constraint : isSolved ? choice.measured : Constraints())
      QORISpecObject_var(constraint)->Build();
  });
  if (error) {
    CleanWhenErrorInSolve(extension, blocs, ordered);
    ResetSolverData(choice.measured);
    qor::Raise(error);
  }
  ResetSolverData(choice.measured);
  ResetSolverData(ordered);
  return isSolved;
}

void QORMfMFBloc::CleanWhenErrorInSolve(const QORIExtBloc_var& extension, const Objects& blocs,
                                        const Constraints& constraints) {
  TracedCall call("CleanWhenErrorInSolve");
  Flush(qor::Guard([&] { extension->ReleaseSolveCsts(nullptr); }));
  ForgetAncestries(blocs);
  ResetSolverData(constraints);
  BlocSolve::ordered = nullptr;
}

namespace {
struct SolverSession {
  SolverSession() { QORSolverSession::Reserve(0.001, 1000.0000000000001, 1); }

  SolverSession(const SolverSession&) = delete;

  ~SolverSession() {
    Flush(qor::Guard([] { QORSolverSession::Release(); }));
  }
};
}  // namespace

// Sketches that slide stay in space while their supports move away below them. They are built where those went before
// they stand on them again. What fails here fails again, and is told, when the part updates its features.
static void SettleSketches(const QORListValQORICst_var& ordered) {
  for (const QORICst_var& constraint : ordered) {
    QORISpecObject_var axis = QORISpecObject_var(constraint) ? NULL_var : constraint->GetElement2();
    if (axis) Flush(qor::Guard([&] { axis->Update(nullptr); }));
  }
}

bool QORMfMFBloc::SolveCsts(const Constraints& ordered, const QORRawCollint& levelSizes, const Objects* movers) {
  TracedCall call("SolveCsts", GetImpl());
  if (!ordered.Size()) return true;
  if (movers && levelSizes.Size() > 1) return false;  // what the first one places may not be taken back
  SolverSession session;
  RegisterSolverCallbacks(SolverUse::Update);
  QORMfStatic::SetAnalyse(0);
  int offset = 0;
  for (int level = 1; level <= levelSizes.Size(); ++level) {
    QORMfStatic::TraceCst("NIVEAU ", level, 0);
    Constraints section;
    for (int i = 1; i <= levelSizes[level]; ++i) section.Append(ordered[offset + i]);
    if (!SolveSection(section, offset, movers)) return false;
    offset += section.Size();
  }
  SettleSketches(ordered);
  for (const QORISolverAccess_var access : ordered)
    if (access) access->Refresh();
  return true;
}

// One that the solver does not know between these elements keeps no other from being solved. The part tells of it.
static void Load(const QORILoadForUpdate_var& constraint, QORSolverSet* set, int priority) {
  QORError* error = qor::Guard([&] { constraint->LoadForUpdate(set, priority); });
  bool isUnknown = error && (error->IsAKindOf(QORMfErrInvalidType::ClassName()) ||
                             error->IsAKindOf(QORMfErrNotYetImplemented::ClassName()));
  if (error && !isUnknown) qor::Raise(error);
  Flush(error);
}

template <class Work>  // void Work(const QORBaseUnknown_var& bloc, QORSolverNode& body): which moves as a whole
static void ForEachBloc(const QORListValQORICst_var& constraints, const QORSolverSet* set, Work&& work) {
  for (const QORIExtCst_var data : constraints)
    for (int element : {1, 2, 3})
      for (const QORBaseUnknown_var& bloc : data->ListElementBlocs(element)) {
        QORSolverNode* body = QORSolverSession::AlreadyKnowsAsASet(SolverKey(bloc));
        while (body && body->GetFather() != set) body = body->GetFather();
        if (body) work(bloc, *body);
      }
}

// What earlier levels placed holds harder than this one: the offset tells its priority. 0 is that of blocs that give
// way last.
bool QORMfMFBloc::SolveSection(const Constraints& section, int offset, const Objects* movers) {
  TracedCall call("SolveSection", offset);
  QORSolverSet* set = KnownSet();
  for (const QORICst_var& constraint : section) {
    if (QORILoadForUpdate_var loader = constraint)
      Load(loader, set, offset + 1);
    else
      QORMfStatic::TraceCst("Cst non chargee dans le solver", constraint, 0);
  }
  ForEachBloc(section, set, [&](const QORBaseUnknown_var& bloc, QORSolverNode& body) {
    if (movers && !movers->Locate(bloc))
      body.SetFix(1);
    else if (body.IsFixed() > 1 && GivesWayLast(bloc))
      body.SetFixIfPossible(0);
    if (double wayBack[12]; IsLaidAside(bloc, wayBack)) body.SetLaidAside(wayBack);
  });
  return !set->Evaluate(movers ? QORSolverSet::AllOrNothing : QORSolverSet::Solution);
}

QORSolverSet* QORMfMFBloc::KnownSet() {
  QORBaseUnknown* key = GetImpl();
  if (QORSolverSet* known = QORSolverSession::AlreadyKnowsAsASet(key)) return known;
  key->AddRef();  // until the solver lets the key go
  return new QORSolverSet(key, 2);
}

// --- Update of a bloc feature ---

int QORMfMFBloc::Update(QORIDomain_var domain) {
  TracedCall call("Update", GetImpl());
  QORIBloc_var(GetImpl())->Solve(domain);
  for (const QORISpecObject_var bloc : ListBlocs()) bloc->Update(domain);
  QORSpecObjectExt::Update(domain);
  return 0;
}
