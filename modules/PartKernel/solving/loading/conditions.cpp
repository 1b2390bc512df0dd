// Which solver constraints stand for a constraint between two kinds of elements, with which values and wishes.
#include <cmath>

#include "NumKit/QORMathPlane.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/constraints/feature/raise_traced.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/loading/QORCppLoadInSolver.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "solver/QORSolverConstraint.h"
#include "solver/QORSolverSession.h"
#include "system/catalogs.h"

static constexpr int LinePart = QORFeatureType_Line, PlanePart = QORFeatureType_Plane,
                     SpherePart = QORFeatureType_Sphere, CylinderPart = QORFeatureType_Cylinder,
                     ConePart = QORFeatureType_Cone;

bool QORCppLoadInSolver::Are(int kindA, int kindB) const {
  return QORFTestTypeElem(kindA, kindB, parts[0].kind, parts[1].kind);
}

bool QORCppLoadInSolver::IsMode(const QORUnicodeString& mode) {
  QORUnicodeString own;
  return GetMode(own) == 0 && own == mode;
}

int QORCppLoadInSolver::Ask(int (QORCppLoadInSolver::*attribute)(int*)) {
  int answer = 0;
  return (this->*attribute)(&answer) == 0 ? answer : 0;
}

int QORCppLoadInSolver::LoadConstraint() {
  TracedCall call("LoadConstraint", GetImpl());
  int count = 0;
  if (QORSolverSession::AlreadyKnowsAsAConstraint(SolverKey(GetImpl()), count)) {
    QORMfStatic::TraceCst("Constraint already exists", 0);
    return 0;
  }
  if (cstType == CstType_Reference) {
    parts[0].set->SetFix(1);
    return 0;
  }
  if (!HaveEqualSizes()) return E_FAIL;
  CheckKinds();
  ListConditions();
  AddParallelism();
  if (cstType == CstType_Angle) AddHinge();
  for (Condition& condition : conditions)
    if (condition.first && condition.second) MakeConstraint(condition);
  return 0;
}

// Two round surfaces lie on each other only when they are equally large. The solver would move them in vain.
bool QORCppLoadInSolver::HaveEqualSizes() {
  QORIExtCst_var solving = GetImpl();
  bool round = Are(SpherePart, SpherePart) || Are(CylinderPart, CylinderPart) || Are(ConePart, ConePart);
  if (cstType != CstType_On || !round || !solving) return true;
  if (std::abs(solving->GetBlocDim1(parts[0].kind) - solving->GetBlocDim2(parts[1].kind)) <= 0.001) return true;

  double value;
  if (GetRealValue(&value)) RaiseTraced("LoadConstraint", 1, new QORMfErrInvalidType("_typ"));
  QORIUpdateError_var errors = GetImpl();
  if (!errors) return false;
  auto* impossible = new QORMfErrUpdate;
  impossible->SetDiagnostic(1, QORMsgCatalog::BuildMessage("MechModError", "StrError2"));
  TraceCstError("LoadConstraint", 2);
  KeptErrors::Raise(impossible, errors);
}

void QORCppLoadInSolver::CheckKinds() {
  bool alongAxis = HasReferenceAxis() && parts[0].kind == LinePart;
  int allowed = alongAxis ? 1 : QORFCheckTypeCst(cstType, parts[0].kind, parts[1].kind);
  if (allowed < 0) RaiseTraced("LoadConstraint", 3, new QORMfErrNotYetImplemented);
  if (!allowed || Are(ConePart, LinePart) || Are(ConePart, CylinderPart))
    RaiseTraced("LoadConstraint", 3, new QORMfErrInvalidType("_typ"));
}

void QORCppLoadInSolver::ListConditions() {
  conditions.clear();
  auto& [first, second, third] = parts;
  auto add = [&](int type, QORSolverNode* a, QORSolverNode* b, double value = 0) {
    conditions.push_back({type, a, b, value, nullptr});
  };
  auto between = [&](int type, double value = 0) { add(type, first.leaf, second.leaf, value); };
  auto betweenCentres = [&](int type) { add(type, first.secondLeaf, second.secondLeaf); };
  double value = 0;
  if (GetRealValue(&value)) value = 0;

  switch (cstType) {
    case CstType_Distance:
    case CstType_DistanceDirected:
      return between(QORSolverDistance, std::abs(value));
    case CstType_On:
      if (Are(LinePart, CylinderPart)) {
        between(QORSolverDistance);
        return between(QORSolverParallel);
      }
      if (Are(SpherePart, ConePart)) return between(QORSolverTangency);
      if (Are(SpherePart, SpherePart) || Are(CylinderPart, CylinderPart)) return betweenCentres(QORSolverCoincidence);
      return between(QORSolverCoincidence);
    case CstType_Concentric:
      return Are(SpherePart, SpherePart) ? betweenCentres(QORSolverCoincidence) : between(QORSolverCoincidence);
    case CstType_Tangent:
      return between(QORSolverTangency);
    case CstType_Angle:
      return between(QORSolverAngle, CstToSolverValue(value));
    case CstType_AnglePlanar:
      if (third.kind != LinePart) return;
      between(QORSolverAngle, CstToSolverValue(value));
      add(QORSolverCoincidence, first.leaf, third.leaf);
      add(QORSolverCoincidence, second.leaf, third.leaf);
      hinged = true;
      return;
    // The direction of a plane is its normal.
    case CstType_Parallel:
    case CstType_ParallelAxis:
      return between(Are(LinePart, PlanePart) ? QORSolverPerpendicular : QORSolverParallel);
    case CstType_Perpend:
    case CstType_PerpendAxis:
      return between(Are(LinePart, PlanePart) ? QORSolverParallel : QORSolverPerpendicular);
    default:
      RaiseTraced("LoadConstraint", 4, new QORMfErrInvalidType("_typ"));
  }
}

// Axes at a distance are parallel unless the constraint leaves that open. Cones have no axis in the solver.
void QORCppLoadInSolver::AddParallelism() {
  auto hasAxis = [](const Part& part) { return part.kind == LinePart || part.kind == CylinderPart; };
  bool axes = hasAxis(parts[0]) && hasAxis(parts[1]);
  bool apart = cstType == CstType_Distance && axes,
       touching = cstType == CstType_Tangent && Are(CylinderPart, CylinderPart);
  if ((apart || touching) && Ask(&QORCppLoadInSolver::GetParallelism) != CstParallelism::NoParallel)
    conditions.push_back({QORSolverParallel, parts[0].leaf, parts[1].leaf});
}

// Two directions tell an angle up to its sense: the hinge does, at right angles to both. A driving constraint remembers
// it from solve to solve; the first time, and for parallel elements, any will do.
void QORCppLoadInSolver::AddHinge() {
  const double *a = parts[0].leaf->GetMath(), *b = parts[1].leaf->GetMath();
  QORMathVector first(a + 3), second(b + 3), known, direction = first ^ second;
  double x, y, z;
  bool remembered = !IsMode(QORCstVal_Mode_Measured) && GetHinge(&x, &y, &z) == 0;
  if (remembered) known = {x, y, z};
  if (direction.Norm() <= 0.001)
    direction = remembered ? known : QORMathPlane(QORMathPoint(a), first).GetFirstDirection();
  else if (remembered && direction * known < 0)
    direction = -direction;

  double line[6];
  for (int i = 0; i < 3; ++i) line[i] = (a[i] + b[i]) / 2;
  direction.GetCoord(line + 3);
  Part& hinge = parts[2];
  hinge.leaf = new QORSolverLine(nullptr, line);
  hinge.set = new QORSolverSet(nullptr);
  for (int i : {0, 1}) conditions.push_back({QORSolverPerpendicular, hinge.leaf, parts[std::size_t(i)].leaf});
  hinged = true;
}

void QORCppLoadInSolver::MakeConstraint(Condition& condition) {
  QORMfStatic::TraceCst("chargement contrainte", 0);
  condition.constraint =
      new QORSolverConstraint(SolverKey(GetImpl()), condition.type, condition.first, condition.second);
  QORSolverConstraint& made = *condition.constraint;
  if (hinged && condition.type == QORSolverAngle) made.SetHinge(parts[2].leaf);
  int priority = 2;
  if (GetAuxiliary(&priority) == 0) made.SetPriority(priority);

  int orientation = Ask(&QORCppLoadInSolver::GetOrientation);
  auto has = [&](int type) { return condition.first->GetType() == type || condition.second->GetType() == type; };
  if (cstType == CstType_On && condition.type == QORSolverCoincidence && has(QORSolverTypeCircle))
    made.SetOrientation(has(QORSolverTypeCone) ? -orientation : orientation);
  if (cstType == CstType_Tangent && Are(ConePart, ConePart)) {
    if (orientation) made.SetOrientation(orientation);
    made.SetAlign(1);
  }
}

int QORCppLoadInSolver::LoadValueAndInfo() {
  TracedCall call("LoadValueAndInfo", GetImpl());
  bool driving = IsMode(QORCstVal_Mode_Constrained);
  for (Condition& condition : conditions) {
    if (!condition.constraint) continue;
    QORSolverConstraint& made = *condition.constraint;
    bool planes = condition.first->GetType() == QORSolverTypePlane && condition.second->GetType() == QORSolverTypePlane;
    bool apart = cstType == CstType_Distance && condition.type == QORSolverDistance;
    bool together = cstType == CstType_On && condition.type == QORSolverCoincidence;
    made.SetLastAlign(GetLastSense(), GetLastTurned());
    made.SetNew(!HasHeld());
    if (planes && (apart || together)) made.SetAlign(Ask(&QORCppLoadInSolver::GetOrientation));
    if (planes && apart) SetSides(made);
    if (driving && (condition.type == QORSolverDistance || condition.type == QORSolverAngle))
      made.SetValue(condition.value);
  }
  return 0;
}

void QORCppLoadInSolver::SetSides(QORSolverConstraint& constraint) {
  double value = 0;
  if (GetRealValue(&value)) value = 0;
  int side = Ask(&QORCppLoadInSolver::GetSide), signOfValue = (value > 0) - (value < 0);
  int sign = std::abs(side) == CstSide::Positive ? side / CstSide::Positive : side * signOfValue;
  constraint.SetHalfSpace(sign, 1);
  if (side) constraint.SetHalfSpace(-Ask(&QORCppLoadInSolver::GetOrientation) * sign, 2);
}

// --- Angles ---

// Side and orientation say in which of the four sectors an angle is counted.
static double InSolverSector(double degrees, int side, int orientation) {
  if (orientation == -1 && side == CstSide::Positive) return degrees - 180;
  if (orientation == -1 && side == CstSide::Negative) return 180 - degrees;
  if (orientation == 1 && side == CstSide::Negative) return -degrees;
  return degrees;
}

static double WithinTurn(double degrees) { return degrees - 360 * std::floor(degrees / 360); }

double QORCppLoadInSolver::CstToSolverValue(double degrees) {
  if (cstType != CstType_Angle && cstType != CstType_AnglePlanar) return degrees;
  degrees = InSolverSector(degrees, Ask(&QORCppLoadInSolver::GetSide), Ask(&QORCppLoadInSolver::GetOrientation));
  if (Are(LinePart, PlanePart)) degrees -= 90;
  return WithinTurn(degrees) * QORDegreeToRadian;
}

double QORCppLoadInSolver::SolverToCstValue(double radians) {
  if (cstType != CstType_Angle && cstType != CstType_AnglePlanar) return radians;
  double degrees = radians * QORRadianToDegree;
  if (Are(LinePart, PlanePart)) degrees += 90;
  return InSolverSector(degrees, Ask(&QORCppLoadInSolver::GetSide), Ask(&QORCppLoadInSolver::GetOrientation));
}
