// Whether a loaded constraint holds, what it measures, and what a solve leaves behind.
#include <cmath>
#include <utility>

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathPoint.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/solving/loading/QORCppLoadInSolver.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/QORMfCstDistDirProvider.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmAsStored.h"
#include "solver/QORSolverConstraint.h"

using Validity = QORSolverConstraint::Validity;

static constexpr double LengthTolerance = 0.001, AngleTolerance = 0.000001;  // millimetres, degrees

namespace {
// What the solver tells of one of its constraints.
struct SolverReading {
  explicit SolverReading(const QORSolverConstraint& constraint) {
    int extra;
    constraint.GetInformation(type, specified, current, orientation, halfSpace, invalid, several, extra);
  }

  int type, orientation, halfSpace, invalid, several;
  double specified, current;
};

// Two round surfaces in one place can stand for several distances: the first one found, and the last.
struct SignedDistances {
  void Add(double distance) { (count++ ? last : first) = distance; }

  template <class Change>
  void Apply(Change change) {
    first = change(first);
    last = change(last);
  }

  bool AreSeveral() const { return count > 1; }

  double first = 0, last = 0;
  int count = 0;
};
}  // namespace

static bool IsNear(double a, double b) { return std::abs(a - b) <= LengthTolerance; }

// Those that the wishes allow.
static SignedDistances Candidates(const QORSolverConstraint& constraint, SolverReading& reading, int side,
                                  int orientation) {
  SignedDistances found;
  double values[4];
  int orientations[4], halfSpaces[4];
  int count = reading.several ? constraint.GivePossibleSetOfInformation(values, orientations, halfSpaces) : 0;
  int wanted = std::abs(side) == CstSide::Positive ? side / CstSide::Positive : 0;
  for (int i = 0; i < count; ++i) {
    bool fits = !orientation || orientations[i] == orientation;
    if (!fits || (wanted && halfSpaces[i] != wanted && std::abs(values[i]) >= 0.00001)) continue;
    found.Add(values[i]);
    if (halfSpaces[i] == -1) reading.halfSpace = -1;
  }
  if (!found.count) found.Add(reading.current);
  return found;
}

// Whether the solver would leave the elements as they are. Points and lines have no sides on which a distance could
// count, and a long one can also count through a round element to its far side.
static bool IsSolved(QORSolverConstraint& constraint, double distance) {
  constraint.SetValue(std::abs(distance));
  return SolverReading(constraint).invalid == QORSolverConstraint::Valid;
}

// How much of the distance between two elements lies along the direction that the third one gives.
static double ShareAlong(const QORListValQORBaseUnknown_var& elements, int kind1, int kind2) {
  if (elements.Size() < 3) return 1;
  QORMathVector way =
      QORMfCstDistDirProvider::GetVectorFromGeometry(QORFGetPositionedObject(elements[1]), QORFeatureType(kind1),
                                                     QORFGetPositionedObject(elements[2]), QORFeatureType(kind2));
  double angle = QORMfCstDistDirProvider::GetDirectedAngle(way, QORFGetPositionedObject(elements[3]));
  return std::abs(std::cos(angle * QORDegreeToRadian));
}

// --- Whether a condition holds ---
//
// The solver only tells whether it would leave the elements where they are. People want to know more: what the
// constraint measures, and whether it fails by its value (OtherValue) or lies on the other side (OtherSide). Judge
// sorts out what the solver has settled. What is left has a value, which JudgeAngle and JudgeDistance compare with the
// parameter of the constraint.

int QORCppLoadInSolver::Judge(const Condition& condition, double& distanceOrAngle) {
  SolverReading reading(*condition.constraint);
  bool isDistance = reading.type == QORSolverDistance, isAngle = reading.type == QORSolverAngle;
  int code = reading.invalid;
  if (code == Validity::OtherSide && (isAngle || (isDistance && IsMode(QORCstVal_Mode_Measured)))) {
    QORMfStatic::TraceCst(
        isAngle ? "AnglePlanar : Treat invalid 3 like invalid 4" : "Measured : Treat invalid 3 like invalid 4", 0);
    code = Validity::OtherValue;
  }
  bool isSettled = code != Validity::Valid && code != Validity::OtherValue;
  if (isSettled) return code;
  if (!isDistance && !isAngle) return Validity::Valid;

  QORICkeParm_var parameter;
  QORIParmAsStored_var stored = GetValue(parameter) == 0 ? parameter : nullptr;
  if (!stored) {
    // A line that has to lie on a cylinder is loaded as a distance of 0.
    bool off = cstType == CstType_On && isDistance && reading.current > LengthTolerance;
    return off ? Validity::Invalid : Validity::Valid;
  }
  double wanted = stored->Get();
  QORMfStatic::TraceCst(" CurrentVal : ", reading.current, 0);
  QORMfStatic::TraceCst(" cstSpecValue 1 : ", wanted, 0);
  Verdict verdict = isAngle ? JudgeAngle(reading.current, wanted) : JudgeDistance(*condition.constraint, wanted);
  distanceOrAngle = verdict.measured;
  return verdict.validity;
}

QORCppLoadInSolver::Verdict QORCppLoadInSolver::JudgeAngle(double current, double wanted) {
  auto withinTurn = [](double angle) { return angle - 360 * std::floor(angle / 360); };
  double measured = withinTurn(SolverToCstValue(current)), apart = withinTurn(measured - wanted);
  bool isOther = std::min(apart, 360 - apart) > AngleTolerance;
  return {isOther ? Validity::OtherValue : Validity::Valid, measured};
}

// Where a side is wished for, the distance has a sign.
QORCppLoadInSolver::Verdict QORCppLoadInSolver::JudgeDistance(QORSolverConstraint& constraint, double wanted) {
  int side = Ask(&QORCppLoadInSolver::GetSide);
  bool isSigned = side == CstSide::FromValue || side == CstSide::FromOppositeValue;
  SolverReading reading(constraint);
  SignedDistances found = Candidates(constraint, reading, side, Ask(&QORCppLoadInSolver::GetOrientation));
  auto negate = [](double value) { return -value; };
  if (reading.halfSpace == -1) found.Apply(negate);
  if (side == CstSide::FromOppositeValue) found.Apply(negate);
  if (!isSigned) {
    found.Apply([](double value) { return std::abs(value); });
    wanted = std::abs(wanted);
  }
  found.first *= ShareAlong(elements, parts[0].kind, parts[1].kind);

  auto isElsewhere = [&](double distance) { return IsNear(std::abs(distance), std::abs(wanted)); };
  bool isPlain = elements.Size() < 3 && IsMode(QORCstVal_Mode_Constrained);
  Verdict verdict{Validity::OtherValue, found.first};
  if (IsNear(found.first, wanted))
    verdict = {Validity::Valid, found.first};
  else if (found.AreSeveral() && IsNear(found.last, wanted))
    verdict = {Validity::Valid, found.last};
  else if (isPlain && IsSolved(constraint, wanted))
    verdict = {Validity::Valid, wanted};
  else if (isElsewhere(found.first))
    verdict = {Validity::OtherSide, found.first};
  else if (found.AreSeveral() && isElsewhere(found.last))
    verdict = {Validity::OtherSide, found.last};
  if (!isSigned) verdict.measured = std::abs(verdict.measured);
  return verdict;
}

static QORMathVector DirectionOf(const QORSolverNode& leaf) { return QORMathVector(leaf.GetMath() + 3); }

// Whether one of two axes was turned by half a turn since they were solved: the other one may have to go along.
bool QORCppLoadInSolver::IsTurnedRound() {
  if (!GetLastTurned() || conditions.empty() || !conditions[0].first || !conditions[0].second) return false;
  const QORMathVector first = DirectionOf(*conditions[0].first), second = DirectionOf(*conditions[0].second);
  return first * second * (GetLastSense() < 0 ? -1 : 1) < 1e-9 - 1;
}

int QORCppLoadInSolver::GetValidity(int* invalidCode, double* distanceOrAngle) {
  TracedCall call("GetValidity", GetImpl());
  *distanceOrAngle = -1;
  *invalidCode = 0;
  for (const Condition& condition : conditions)
    if (condition.constraint && !*invalidCode) *invalidCode = Judge(condition, *distanceOrAngle);
  if (!*invalidCode && IsTurnedRound()) *invalidCode = QORSolverConstraint::OtherSide;
  call.End(*invalidCode);
  return 0;
}

int QORCppLoadInSolver::GiveAnalyse(int* nbPossible, int* status, double* values, int* orientations, int* halfSpaces) {
  TracedCall call("GiveAnalyse", GetImpl());
  *status = 0;
  *nbPossible = 0;
  if (LoadValueAndInfo()) return E_FAIL;
  for (const Condition& condition : conditions) {
    if (!condition.constraint) continue;
    SolverReading reading(*condition.constraint);
    if (*status == 0 || *status == 5)
      *status = reading.invalid;
    else if (reading.invalid == QORSolverConstraint::Invalid)
      *status = reading.invalid;

    if (conditions.size() == 1 || reading.type == QORSolverDistance || reading.type == QORSolverAngle) {
      if (reading.several) {
        *nbPossible = condition.constraint->GivePossibleSetOfInformation(values, orientations, halfSpaces);
      } else {
        *nbPossible = 1;
        values[0] = reading.current;
        orientations[0] = reading.orientation;
        halfSpaces[0] = reading.halfSpace;
      }
      if (reading.type == QORSolverAngle) {
        double degrees = SolverToCstValue(values[0]);
        values[0] = degrees - 360 * std::floor(degrees / 360);
      }
    }
    if (reading.type == QORSolverTangency) orientations[0] = reading.orientation;
  }
  return 0;
}

// --- After a solve ---

static QORMathPoint PointOf(const QORSolverNode& leaf) { return QORMathPoint(leaf.GetMath()); }

// The features follow the solver only when they are built, so the way from one element to the other is read from their
// leaves. One of them is a point.
static QORMathVector WayBetween(const QORSolverNode& a, const QORSolverNode& b) {
  for (const QORSolverNode* leaf : {&a, &b})
    if (leaf->GetType() == QORSolverTypePlane) return DirectionOf(*leaf);
  QORMathVector way = PointOf(b) - PointOf(a), along, across;
  for (const QORSolverNode* leaf : {&a, &b}) {
    if (leaf->GetType() != QORSolverTypeLine && leaf->GetType() != QORSolverTypeCylinder) continue;
    way.OrthoComponents(DirectionOf(*leaf), along, across);
    way = across;
  }
  return way;
}

// The distance counts along a line, or within a plane.
static double ShareAlongLeaf(const QORMathVector& way, const QORSolverNode& direction) {
  QORMathVector along, across;
  way.OrthoComponents(DirectionOf(direction), along, across);
  double length = way.Norm(), share = direction.GetType() == QORSolverTypePlane ? across.Norm() : along.Norm();
  return length > 0 ? share / length : 1;
}

void QORCppLoadInSolver::RefuseDistance() {
  auto& [first, second, direction] = solved.leaves;
  double wanted = 0;
  GetRealValue(&wanted);
  double distance = SolverReading(*solved.distance).current;
  if (direction) distance *= ShareAlongLeaf(WayBetween(*first, *second), *direction);
  if (IsNear(distance, std::abs(wanted))) return;
  int count = 1;
  void** constraints = new void* [1] { SolverKey(GetImpl()) };
  QORFCallBackIgnoredDim(solved.bloc, count, constraints);
}

int QORCppLoadInSolver::Refresh() {
  TracedCall call("Refresh", GetImpl());
  if (solved.hinge) {
    QORMathVector direction = DirectionOf(*solved.hinge);
    SetHinge(direction.GetX(), direction.GetY(), direction.GetZ());
  }
  if (auto [first, second] = solved.axes; first) {
    SetLastSense(DirectionOf(*first) * DirectionOf(*second) < 0 ? -1 : 1);
    ForgetTurned();
  }
  if (solved.distance) RefuseDistance();
  solved = {};
  return 0;
}
