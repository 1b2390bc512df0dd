#include "PartKernel/solving/loading/solver_callbacks.h"

#include <algorithm>
#include <cstring>
#include <memory>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORISolverAccess.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "features/QORISpecObject.h"
#include "features/journal/Journal.h"
#include "products/QORIConnector.h"
#include "products/QORIMove.h"
#include "products/QORIProduct.h"
#include "solver/QORSolverSession.h"
#include "system/catalogs.h"

static QORBaseUnknown* ObjectOf(void* key) { return static_cast<QORBaseUnknown*>(key); }

void RegisterSolverCallbacks(SolverUse use) {
  bool asks = use != SolverUse::TryPossible, moves = asks && use != SolverUse::ReadStatus;
  SetQORSolverName(QORFCallBackName);
  SetQORSolverTransform(moves ? QORFCallBackTransfo : nullptr);
  SetQORSolverConstraintAlignment(asks ? QORFCallBackParallelism : nullptr);
  SetQORSolverConstraintOrientation(asks ? QORFCallBackOrientation : nullptr);
  SetQORSolverTangencyLevel(asks ? QORFCallBackTangency : nullptr);
  SetQORSolverHalfSpace(asks ? QORFCallBackHalfSpace : nullptr);
  SetQORSolverIgnoredDim(moves ? QORFCallBackIgnoredDim : nullptr);
  SetQORSolverConstraintStatus(asks ? QORFCallBackStatus : nullptr);
  SetQORSolverReserveConstraint(QORFReserveConstraint);
  SetQORSolverFreeConstraint(QORFReleaseConstraint);
  // An update also keys sets by objects that are no blocs.
  SetQORSolverFreeNode(use == SolverUse::Update ? QORFReleaseLeaf : QORFReleaseNode);
  SetQORSolverFreeLeaf(QORFReleaseLeaf);
}

// --- Names ---

static constexpr std::size_t longestName = 45;

// Of the parts into which an import is split: "_NCT" for the first, else its number and where it comes from.
static std::string PartitionSuffix(const QORBaseUnknown_var& key, int number) {
  if (number == 1) return "_NCT";
  if (number < 2) return "";
  std::string suffix = "_C" + std::to_string(number).substr(0, 5) + "->";
  QORIAncestry_var ancestry = key;
  QORListValQORBaseUnknown_var sources = ancestry ? ancestry->GetAncestry() : QORListValQORBaseUnknown_var();
  if (QORISpecObject_var source = sources.Size() == 1 ? sources[1] : nullptr) suffix += source->GetName().ToUtf8();
  return suffix;
}

// "Bolt.1:Face.2" for a face that is seen in a product.
static std::string ProductPrefix(const QORISpecObject_var& feature, std::size_t room) {
  QORIConnector_var connector = feature;
  QORIProduct_var product = connector ? connector->GiveAssociatedConnectable() : nullptr;
  QORISpecObject_var named = product;
  return named && room ? named->GetName().ToUtf8().substr(0, room - 1) + ":" : "";
}

void QORFCallBackName(void* key, char* buffer) {
  QORBaseUnknown_var object = ObjectOf(key);
  TracedCall call("QORFCallBackName", object);
  QORISpecObject_var feature = object;
  int number = 0;
  if (QORIPartition_var partition = feature || BlocSolve::dragRoot ? nullptr : object) {
    QORIBloc_var source;
    QORBaseUnknown_var element;
    partition->IsAPartition(source, element);
    feature = element;
    QORListValQORIBloc_var blocs;
    if (QORIPartition_var whole = element) whole->GetPartition(element, blocs);
    number = blocs.Locate(object);
  }
  if (!feature) return;
  std::string name = feature->GetName().ToUtf8().substr(0, longestName) + PartitionSuffix(object, number);
  name.resize(std::min(name.size(), longestName));
  name = ProductPrefix(feature, longestName - name.size()) + name;
  std::memcpy(buffer, name.c_str(), name.size() + 1);
}

// --- Motions ---

void QORFGetLeaves(QORBaseUnknown_var bloc, QORListValQORBaseUnknown_var& leaves) {
  TracedCall call("QORFGetLeaves", bloc);
  QORIBloc_var parent = bloc;
  QORListValQORBaseUnknown_var below = parent ? parent->ListBlocs() : QORListValQORBaseUnknown_var();
  if (!below.Size() || bloc->GetImpl()->IsAKindOf("SketchSupport")) leaves.Append(bloc);
  for (const QORBaseUnknown_var& child : below) QORFGetLeaves(child, leaves);
}

static void MoveObject(const QORBaseUnknown_var& object, const QORMathTransformation& motion) {
  if (QORIMove_var move = object) move->Move(motion);
}

void QORFCallBackTransfo(const double (*m)[4], void* key) {
  QORBaseUnknown_var object = ObjectOf(key);
  TracedCall call("QORFCallBackTransfo", object);
  QORMathTransformation motion(
      QORMath3x3Matrix(m[0][0], m[0][1], m[0][2], m[1][0], m[1][1], m[1][2], m[2][0], m[2][1], m[2][2]),
      QORMathVector(m[0][3], m[1][3], m[2][3]));
  features::Journal::OfUpdate transaction;
  if (BlocSolve::dragRoot) {
    if (!QORIBloc_var(object)) qor::Raise(new QORMfErrNullPointerAccess("Bloc"));
    QORListValQORBaseUnknown_var leaves;
    QORFGetLeaves(object, leaves);
    for (int i = leaves.Size(); i >= 1; --i) MoveObject(leaves[i], QORFSpecialMove(leaves[i], motion));
    return;
  }
  if (QORSolverSession::IsAlreadyCurrentlyTransformed(key)) return;
  if (!object) qor::Raise(new QORMfErrNullPointerAccess("Bloc"));
  MoveObject(object, motion);
  QORSolverSession::IsCurrentlyTransformed(key);
}

// --- What a constraint leaves open ---

static QORICst_var NeedConstraint(void* key) {
  QORICst_var constraint = ObjectOf(key);
  if (!constraint) qor::Raise(new QORMfErrNullPointerAccess("Cst"));
  return constraint;
}

struct ElementKinds {
  explicit ElementKinds(const QORICst_var& constraint) {
    if (QORISolverAccess_var access = constraint) access->GetElementTypes(&first, &second, &third);
  }

  bool Are(int a, int b) const { return QORFTestTypeElem(a, b, first, second); }

  int first = 0, second = 0, third = 0;
};

// Lines and axes at a distance need not be parallel. That they are is an attribute of its own.
static bool HasParallelism(int type, const ElementKinds& kinds) {
  constexpr int line = QORFeatureType_Line, cylinder = QORFeatureType_Cylinder, cone = QORFeatureType_Cone;
  if (type == CstType_Tangent) return kinds.Are(cylinder, cylinder) || kinds.Are(cylinder, cone);
  if (type != CstType_Distance) return false;
  auto hasAxis = [](int kind) { return kind == line || kind == cylinder || kind == cone; };
  return hasAxis(kinds.first) && hasAxis(kinds.second);
}

QOR_ALIGNED QORFCallBackParallelism(void* key) {
  TracedCall call("QORFCallBackParallelism", ObjectOf(key));
  QORICst_var constraint = NeedConstraint(key);
  if (!QORIExtCst_var(constraint)) qor::Raise(new QORMfErrNullPointerAccess("xCst"));
  int type = constraint->GetCstType();
  ElementKinds kinds(constraint);
  if (type == CstType_On && kinds.Are(QORFeatureType_Cone, QORFeatureType_Cone)) return QOR_ALIGNED_SAME;
  QORUnicodeString value =
      constraint->GetCstAttrValue(HasParallelism(type, kinds) ? QORCstAttr_Parallelism : QORCstAttr_Orientation);
  if (value == QORCstVal_Orient_Same || value == QORCstVal_Parallelism_Same) return QOR_ALIGNED_SAME;
  if (value == QORCstVal_Orient_Opposite || value == QORCstVal_Parallelism_Opposite) return QOR_ALIGNED_OPPOSITE;
  return QOR_ALIGNED_UNSPECIFIED;
}

QOR_orientation_cst QORFCallBackOrientation(void* key) {
  TracedCall call("QORFCallBackOrientation", ObjectOf(key));
  bool same = NeedConstraint(key)->GetCstAttrValue(QORCstAttr_Orientation) == QORCstVal_Orient_Same;
  return same ? QOR_ORIENTATION_SAME : QOR_ORIENTATION_OPPOSITE;
}

int QORFCallBackTangency(void* key) {
  TracedCall call("QORFCallBackTangency", ObjectOf(key));
  return call.Answer(3);
}

static int SignOfSide(const QORUnicodeString& side, double value) {
  int signOfValue = (value > 0) - (value < 0);
  if (side == QORCstVal_Side_Positive) return 1;
  if (side == QORCstVal_Side_Negative) return -1;
  if (side == QORCstVal_Side_Signed_FromValue) return signOfValue;
  if (side == QORCstVal_Side_Signed_FromOppositeValue) return -signOfValue;
  return 0;
}

QOR_HALF_SPACE QORFCallBackHalfSpace(void* key, void* elementKey) {
  TracedCall call("QORFCallBackHalfSpace", ObjectOf(key), ObjectOf(elementKey));
  QORICst_var constraint = NeedConstraint(key);
  int side = SignOfSide(constraint->GetCstAttrValue(QORCstAttr_Side), constraint->GetRealValue());

  QORBaseUnknown_var element1, element2, element3;
  if (QORIExtCst_var solving = constraint) solving->GetCachedElements(element1, element2, element3);
  ElementKinds kinds(constraint);
  auto isSurface = [](int kind) {
    return kind == QORFeatureType_Plane || kind == QORFeatureType_Sphere || kind == QORFeatureType_Cylinder;
  };
  QORBaseUnknown_var asked = ObjectOf(elementKey);
  if (!isSurface(kinds.first) || !isSurface(kinds.second) || asked == element1) return QOR_HALF_SPACE(side);
  if (!(asked == element2)) return QOR_HALF_SPACE_UNSPECIFIED;
  QORUnicodeString orientation = constraint->GetCstAttrValue(QORCstAttr_Orientation);
  int sense = (orientation == QORCstVal_Orient_Same) - (orientation == QORCstVal_Orient_Opposite);
  return QOR_HALF_SPACE(-sense * side);
}

// --- References ---

void QORFReserveConstraint(void* key) {
  if (QORICst_var(ObjectOf(key))) ObjectOf(key)->AddRef();
}

void QORFReleaseConstraint(void* key) {
  if (QORICst_var(ObjectOf(key))) ObjectOf(key)->Release();
}

void QORFReleaseNode(void* key) {
  if (!QORIBloc_var(ObjectOf(key))) return;
  if (QORIExtBloc_var bloc = ObjectOf(key)) {
    bloc->SetLoaded(0);
    bloc->SetFixAsAncestry(0);
  }
  ObjectOf(key)->Release();
}

void QORFReleaseLeaf(void* key) {
  if (!key) return;
  if (QORIExtBloc_var bloc = ObjectOf(key)) bloc->SetFixAsAncestry(0);
  ObjectOf(key)->Release();
}

// --- Constraints that fail ---

static QORUnicodeString SolveMessage(const char* key) { return QORMsgCatalog::BuildMessage("MechModError", key); }

// Tells each constraint and the bloc, and raises the bloc's error. Contradictions come with the part that each
// constraint has in them: only those that clash are told so, others are merely involved.
[[noreturn]] static void RaiseFailure(const QORBaseUnknown_var& bloc, const QORListValQORICst_var& constraints,
                                      const QORRawCollint& statuses, bool contradicts) {
  if (!QORIUpdateError_var(bloc)) qor::Raise(new QORMfErrCstConfig("<GEOMETRIE INCOHERENTE> OU <SUR-CONTRAINT>"));
  auto* summary = new QORMfErrUpdate;
  for (int i = 1; i <= constraints.Size(); ++i) {
    summary->AddSickFeature(constraints[i]);
    auto* own = new QORMfErrUpdate;
    if (!contradicts || statuses[i] >= 0) own->SetDiagnostic(1, SolveMessage(contradicts ? "StrError2" : "StrError3"));
    KeptErrors::Store(own, constraints[i]);
  }
  summary->SetDiagnostic(1, SolveMessage(contradicts ? "StrError1" : "StrError4"));
  KeptErrors::Raise(summary, bloc);
}

// The arrays come from the solver, which leaves them to its listener.
QOR_CONTINUE_SOLVE QORFCallBackStatus(void* blocKey, int& count, void**& keys, QOR_dim_status*& statuses) {
  QORBaseUnknown_var bloc = ObjectOf(blocKey);
  TracedCall call("QORFCallBackStatus", bloc);
  std::unique_ptr<void*[]> givenKeys(std::exchange(keys, nullptr));
  std::unique_ptr<QOR_dim_status[]> givenStatuses(std::exchange(statuses, nullptr));
  QORListValQORICst_var constraints;
  QORRawCollint codes;
  for (int i = 0; i < count; ++i) {
    QORICst_var constraint = ObjectOf(givenKeys[i]);
    if (!constraint) qor::Raise(new QORMfErrNullPointerAccess("lacontrainte"));
    if (constraints.Locate(constraint) || (!givenStatuses && !QORISpecObject_var(constraint))) continue;
    int status = givenStatuses ? int(givenStatuses[i]) : -1;
    constraints.Append(constraint);
    codes.Append(status == QOR_DIM_IMPOSSIBLE || status == QOR_DIM_CONTRADICTS ? status : -1);
  }
  if (!constraints.Size()) return QOR_CONTINUE;

  if (auto hook = QORMfDiagnosticSolve::GetDiagnosticSolve()) {
    if (!bloc) qor::Raise(new QORMfErrNullPointerAccess("node"));
    if (hook(bloc, constraints, codes)) return QOR_CONTINUE;
  }
  RaiseFailure(bloc, constraints, codes, givenStatuses != nullptr);
}

QOR_CONTINUE_SOLVE QORFCallBackIgnoredDim(void* bloc, int& count, void**& constraints) {
  TracedCall call("QORFCallBackIgnoredDim", ObjectOf(bloc));
  QOR_dim_status* none = nullptr;
  return QORFCallBackStatus(bloc, count, constraints, none);
}
