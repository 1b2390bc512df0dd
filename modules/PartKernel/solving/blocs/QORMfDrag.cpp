#include "PartKernel/solving/blocs/QORMfDrag.h"

#include <memory>
#include <utility>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/constraints/feature/constraint_events.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "solver/QORSolverSession.h"
#include "system/errors.h"

using DragMatrix = double[4][4];

static QORIBloc_var dragRoot;
static QORBaseUnknown_var draggedNode;
static std::unique_ptr<DragMatrix[]> dragMatrix;
static std::optional<QORMathPoint> dragGrip;
static QORListValQORICst_var changedInDrag;

static void SolveRootAgain() {
  if (QORIExtBloc_var root = dragRoot) root->SetSolved(0);
}

void QORMfDrag::SetDragModeOn(QORIBloc_var root, QORBaseUnknown_var node) {
  TracedCall call("SetDragModeOn");
  if (!root || !node) return;
  dragRoot = root;
  draggedNode = node;
  dragMatrix = std::make_unique<DragMatrix[]>(1);
  QORSolverSession::Reserve(0.001, 1000.0000000000001, 1);
  dragGrip.reset();
  SetMatrix({});
}

void QORMfDrag::SetMatrix(QORMathTransformation step) {
  TracedCall call("SetMatrix");
  if (!dragMatrix) return;
  QORMath3x3Matrix turn = step.GetMatrix();
  const QORMathVector columns[] = {turn.GetFirstColumn(), turn.GetSecondColumn(), turn.GetThirdColumn(),
                                   step.GetVector()};
  DragMatrix& rows = dragMatrix[0];
  for (int i = 0; i < 4; ++i) {
    rows[0][i] = columns[i].GetX();
    rows[1][i] = columns[i].GetY();
    rows[2][i] = columns[i].GetZ();
    rows[3][i] = i == 3;
  }
  SolveRootAgain();
}

void QORMfDrag::SetGrip(const std::optional<QORMathPoint>& spot) { dragGrip = spot; }

const std::optional<QORMathPoint>& QORMfDrag::GetGrip() { return dragGrip; }

void QORMfDrag::ModifiedCst(QORICst_var constraint) {
  TracedCall call("ModifiedCst");
  changedInDrag.AppendOnce(constraint);
}

// The drag ends even when somebody who hears of a constraint fails.
void QORMfDrag::SetDragModeOff() {
  TracedCall call("SetDragModeOff");
  if (QORIExtBloc_var root = dragRoot) root->ReleaseSolveCsts(nullptr);
  SolveRootAgain();
  dragRoot = nullptr;
  QORError* error = qor::Guard([] {
    for (int i = 1; i <= changedInDrag.Size(); ++i) TellConstraintModified(QORICst_var(changedInDrag[i]));
  });
  changedInDrag.RemoveAll();
  draggedNode = nullptr;
  if (std::exchange(dragMatrix, nullptr)) {
    QORSolverSession::SetDragOff();
    QORSolverSession::Release();
  }
  if (error) qor::Raise(error);
}

int QORMfDrag::DragModeIsOn() {
  TracedCall call("DragModeIsOn");
  return call.Answer(dragMatrix ? 1 : 0);
}

QORIBloc_var QORMfDrag::GetRootOfDragging() {
  TracedCall call("GetRootOfDragging");
  return dragRoot;
}

QORBaseUnknown_var QORMfDrag::GetNodeToDrag() {
  TracedCall call("GetNodeToDrag");
  return draggedNode;
}

double* QORMfDrag::GetMatrix() {
  TracedCall call("GetMatrix");
  return dragMatrix ? dragMatrix[0][0] : nullptr;
}

QORListValQORICst_var QORMfDrag::GetLitOfModifiedCst() {
  TracedCall call("GetLitOfModifiedCst");
  return changedInDrag;
}
