#include "ShiftDesk/services/ComponentDrag.h"

#include <utility>

#include "NumKit/QORMathLine.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/solving/blocs/QORMfDrag.h"
#include "commands/history/turn.h"
#include "features/QORIDomain.h"
#include "neighbours/assembly/assembly_constraints.h"
#include "neighbours/kinematics/rigid_joints.h"
#include "products/QORAsmCout.h"
#include "products/QORIMove.h"
#include "products/QORPrdDragNotification.h"
#include "products/services.h"
#include "system/errors.h"

ComponentDrag::ComponentDrag(const QORIProduct_var& product, const char* traceName)
    : product(product), traceName(traceName) {
  QORAsmCout trace(traceName, "ComponentDrag");
  if (product) father = product->FatherOf();
  QORIProduct_var reference = father ? father->ReferenceOf() : nullptr;
  if (reference) movable = product->ComponentIn(reference);
  if (!product) trace << "QORIProduct IS NULL";
  if (product && !father) trace << "fatherProduct IS NULL";
  if (father && !reference) trace << "refFatherProduct IS NULL";
  if (reference && !movable) trace << "QORIMovable IS NULL";
}

void ComponentDrag::Begin() const {
  if (!movable) return;
  QORAsmCout trace(traceName, "Begin");
  trace << "product = " << product->GetInstanceName();
  qor::TellDrag<QORPrdBeginDragNotification>(product);
  trace << "ok dispath";
}

void ComponentDrag::End() const {
  if (movable) qor::TellDrag<QORPrdEndDragNotification>(product);
}

// What is rigidly tied together moves as one: the highest such bloc below the root.
static QORIBloc_var NodeToDrag(const QORIBloc_var& own, const QORIBloc_var& root) {
  QORIBloc_var node = own;
  for (QORIBloc_var bloc = own->GetFatherBloc(); bloc && !bloc->IsEqual(root); bloc = bloc->GetFatherBloc())
    if (bloc->IsRigid() == QORBlocRigid_Rigid) node = bloc;
  return node;
}

void ComponentDrag::BeginWithConstraints() {
  start = Place();
  hasFailed = turnsElsewhere = false;
  QORIProduct_var moved = movable, holder = moved ? moved->FatherOf() : nullptr;
  QORIBloc_var own = moved ? QORAsmGetBlocOfProd(moved) : nullptr;
  root = holder ? QORAsmGetBlocOfProd(holder) : nullptr;
  if (!own) root = nullptr;
  if (root) QORMfDrag::SetDragModeOn(root, NodeToDrag(own, root));
}

void ComponentDrag::EndWithConstraints() {
  QORMfDrag::SetDragModeOff();
  root = nullptr;
}

bool ComponentDrag::Solve(const QORMathTransformation& step, const std::optional<QORMathPoint>& spot) {
  if (!root) return true;
  QORError* error = qor::Guard([&] {
    // Before the solver reads where everything is: from then on what is rigidly joined is one body to it.
    if (!QORIExtBloc_var(root)->GetLoaded()) kinematics::PutTogether(root, {movable});
    QORMfDrag::SetMatrix(PrdNormalizeMatrix(step));
    QORMfDrag::SetGrip(spot);
    root->Solve(QORIDomain_var());
  });
  if (!error) return true;
  if (!std::exchange(hasFailed, true)) qor::TellUser(error->GetNLSMessage());
  Flush(error);
  return false;
}

// The first steps about the asked axis show whether constraints leave the component there.
bool ComponentDrag::Turn(const QORMathTransformation& asked) {
  if (!turnsElsewhere) {
    const bool isSolved = Solve(asked * Done().Inverse(), std::nullopt);
    QORMathLine axis;
    double degrees = 0;
    if (!asked.IsRotation(axis, degrees)) return isSolved;
    const QORMathPoint centre = axis.GetOrigin();
    if ((Done() * centre - centre).Norm() < 0.001) return isSolved;
    turnsElsewhere = true;
  }
  return Solve(TurnLeft(asked), std::nullopt);
}

// About the axis on which the component has turned so far; before that, about its own origin.
QORMathTransformation ComponentDrag::TurnLeft(const QORMathTransformation& asked) const {
  const QORMathTransformation done = Done();
  const QORMath3x3Matrix turn = (asked * done.Inverse()).GetMatrix();
  QORMathVector fixed = Place().GetVector();
  QORMathLine axis;
  double degrees = 0;
  if (done.IsRotation(axis, degrees)) fixed = axis.GetOrigin() - QORMathO;
  return {turn, fixed - turn * fixed};
}

QORMathTransformation ComponentDrag::Place() const {
  int status = 0;
  return movable ? movable->PlaceIn(nullptr, status, 1) : QORMathTransformation();
}

void ComponentDrag::Move(const QORMathTransformation& motion) const {
  int status = 0;
  if (movable) movable->MoveBy(motion, nullptr, status, 1);
}
