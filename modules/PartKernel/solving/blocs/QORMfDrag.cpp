#include "PartKernel/solving/blocs/QORMfDrag.h"

#include <memory>
#include <utility>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/constraints/feature/constraint_events.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "solver/QORSolverSession.h"

using DragMatrix = double[4][4];

static QORIBloc_var dragRoot;
static QORBaseUnknown_var draggedNode;
static std::unique_ptr<DragMatrix[]> dragMatrix;
static QORListValQORICst_var changedInDrag;

static void SolveRootAgain() {
  if (QORIExtBloc_var root = dragRoot) root->SetSolved(0);
}

void QORMfDrag::SetDragModeOn(QORIBloc_var root, QORBaseUnknown_var node) {
  TracedCall call("QORMfDrag::SetDragModeOn");
  if (!root || !node) return;
  dragRoot = root;
  draggedNode = node;
  dragMatrix = std::make_unique<DragMatrix[]>(1);
  QORSolverSession::Reserve(0.001, 1000.0000000000001, 1);
  SetMatrix({});
}

void QORMfDrag::SetMatrix(QORMathTransformation step) {
  TracedCall call("QORMfDrag::SetMatrix");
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

void QORMfDrag::ModifiedCst(QORICst_var constraint) {
  TracedCall call("QORMfDrag::ModifiedCst");
  changedInDrag.AppendOnce(constraint);
}

void QORMfDrag::SetDragModeOff() {
  TracedCall call("QORMfDrag::SetDragModeOff");
  if (QORIExtBloc_var root = dragRoot) root->ReleaseSolveCsts(nullptr);
  SolveRootAgain();
  dragRoot = nullptr;
  for (const QORICst_var& constraint : std::exchange(changedInDrag, {})) TellConstraintModified(constraint);
  draggedNode = nullptr;
  if (!dragMatrix) return;
  QORSolverSession::SetDragOff();
  QORSolverSession::Release();
  dragMatrix.reset();
}

int QORMfDrag::DragModeIsOn() {
  TracedCall call("QORMfDrag::DragModeIsOn");
  return call.Answer(dragMatrix ? 1 : 0);
}

QORIBloc_var QORMfDrag::GetRootOfDragging() {
  TracedCall call("QORMfDrag::GetRootOfDragging");
  return dragRoot;
}

QORBaseUnknown_var QORMfDrag::GetNodeToDrag() {
  TracedCall call("QORMfDrag::GetNodeToDrag");
  return draggedNode;
}

double* QORMfDrag::GetMatrix() {
  TracedCall call("QORMfDrag::GetMatrix");
  return dragMatrix ? dragMatrix[0][0] : nullptr;
}

QORListValQORICst_var QORMfDrag::GetLitOfModifiedCst() {
  TracedCall call("QORMfDrag::GetLitOfModifiedCst");
  return changedInDrag;
}
