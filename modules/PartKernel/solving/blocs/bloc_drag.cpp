// One step of a drag, in the bloc that is its root. The constraints are loaded at the first step and stay in the
// solver; each further step only brings a new matrix.
#include <array>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORISolverAccess.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/blocs/QORMfDrag.h"
#include "PartKernel/solving/blocs/QORMfMFBloc.h"
#include "PartKernel/solving/blocs/solve_errors.h"
#include "PartKernel/solving/loading/keyed_set.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "knowledge/outside/QORISketch.h"
#include "solver/QORSolverNodes.h"
#include "solver/QORSolverSession.h"

void QORMfMFBloc::SolveDragStep(const Constraints& wanted) {
  TracedCall call("SolveDragStep", GetImpl());
  if (!QORIBloc_var(GetImpl())) RaiseSolveError(1, new QORMfErrNullPointerAccess("ThisBloc"));
  if (QORISketch_var(GetImpl())) {
    QORISpecObject_var(GetImpl())->Update(nullptr);
    return;
  }
  Objects held = SolveSubBlocs();
  QORIExtBloc_var extension = GetImpl();
  if (!extension->GetLoaded()) LoadForDrag(wanted, extension);
  DragNode(QORSolverSession::AlreadyKnowsAsASet(GetImpl()));
  ReadMeasuredCsts();
  for (const QORIBloc_var bloc : held) bloc->SetFixed(Unfixed);
  extension->SetSolved(1);
}

// Answers the blocs that were to be held for this step only. Their mark goes up to the next father.
QORMfMFBloc::Objects QORMfMFBloc::SolveSubBlocs() {
  Objects held, blocs = ListBlocs();
  for (int i = blocs.Size(); i >= 1; --i) {
    QORIBloc_var bloc = blocs[i];
    if (!bloc) RaiseSolveError(3, new QORMfErrNullPointerAccess("BlocCurrent"));
    if (QORError* error = qor::Guard([&] { bloc->Solve(nullptr); })) RaiseSolveError(2, error);
    if (bloc->IsFixed() != ForNextUpdate) continue;
    if (IsFixed() == Unfixed && GetFatherBloc()) SetFixed(ForNextUpdate);
    held.Append(bloc);
  }
  return held;
}

void QORMfMFBloc::LoadForDrag(const Constraints& wanted, const QORIExtBloc_var& extension) {
  RegisterSolverCallbacks(SolverUse::DragStep);
  QORMfStatic::SetAnalyse(0);
  QORSolverSet* set = KnownSet();
  extension->SetLoaded(1);
  Constraints driving = ChooseCsts(wanted, false).driving;
  QORError* error = qor::Guard([&] {
    for (int i = driving.Size(); i >= 1; --i) LoadForDrag(driving[i], set);
  });
  ResetSolverData(driving);
  if (!error) return;
  QORSolverSession::Release();
  RaiseSolveError(6, error);
}

void QORMfMFBloc::LoadForDrag(const QORICst_var& constraint, QORSolverSet* set) {
  QORIExtCst_var extension = constraint;
  if (!extension) RaiseSolveError(5, new QORMfErrNullPointerAccess("Cst"));
  int type = constraint->GetCstType(), elements = type == CstType_Reference ? 1 : type == CstType_AnglePlanar ? 3 : 2;
  QORSolverSet* sets[3] = {};
  for (int i = 1; i <= elements; ++i) extension->LoadBloc(i, set, &sets[i - 1]);
  if (type == CstType_Reference) return;

  constexpr int Failed = 2;
  QORISolverAccess_var access = constraint;
  int kinds[3] = {};
  for (int i = 1; i <= elements; ++i)
    if (access->LoadLeafs(i, sets[i - 1], &kinds[i - 1], set) == Failed) break;
  if (!kinds[0] || !kinds[1]) return;
  if (QORIUpdateError_var errors = constraint) errors->UnsetUpdateError();
  access->LoadInSolver(set);
}

void QORMfMFBloc::DragNode(QORSolverSet* set) {
  QORBaseUnknown_var dragged = QORMfDrag::GetNodeToDrag();
  if (!dragged) RaiseSolveError(8, new QORMfErrNullPointerAccess("NodeToDrag"));
  QORBaseUnknown* key = dragged->GetImpl();
  QORSolverNode* node = QORSolverSession::AlreadyKnowsAsANode(key);
  if (!node) {
    if (!QORIBloc_var(dragged)) RaiseSolveError(7, new QORMfErrInternalError("iNodeToDrag not a QORIBloc"));
    node = MakeBodyIn(*set, dragged);
  }
  double* matrix = QORMfDrag::GetMatrix();
  if (!matrix) RaiseSolveError(9, new QORMfErrNullPointerAccess("QORMfDrag::_Matrix"));
  if (!QORSolverSession::DragIsActivated()) QORSolverSession::SetDragOn(set, &node, 1);
  QORSolverSession::SetDragMatrix(matrix);
  const auto& grip = QORMfDrag::GetGrip();
  QORSolverSession::SetDragGrip(grip ? std::array{grip->GetX(), grip->GetY(), grip->GetZ()}.data() : nullptr);
  set->Evaluate(QORSolverSet::DragStep);
}

void QORMfMFBloc::ReadMeasuredCsts() {
  for (const QORICst_var constraint : ListCsts()) {
    if (constraint->GetCstMode() != QORCstVal_Mode_Measured) continue;
    QORListValQORUnicodeString kinds = QORICstData_var(constraint->GetCstObjectType())->ListValueMagnitudes();
    if (!kinds.Size()) continue;
    constraint->SetRealValue(kinds[1] == "Length"  ? constraint->ReadDistance()
                             : kinds[1] == "Angle" ? constraint->ReadAngle()
                                                   : 0);
    ResetSolverData({constraint});
  }
}
