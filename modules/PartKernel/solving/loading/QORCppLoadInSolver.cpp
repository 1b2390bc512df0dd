#include "PartKernel/solving/loading/QORCppLoadInSolver.h"
#include "PartKernel/solving/loading/keyed_set.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "NumKit/QORMathConstants.h"
#include "PartKernel/constraints/feature/raise_traced.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "features/QORISpecObject.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORSphere.h"
#include "naming/QORReportErrors.h"
#include "solver/QORSolverConstraint.h"
#include "solver/QORSolverNodes.h"
#include "solver/QORSolverSession.h"

QOR_REGISTER(QORCppLoadInSolver, Implementation, "RidadudovaZavuzaz", "QORNull")

int QORCppLoadInSolver::SetElements(const QORListValQORBaseUnknown_var& newElements) {
  elements = newElements;
  return 0;
}

int QORCppLoadInSolver::SetCstType(int type) {
  cstType = type;
  return 0;
}

int QORCppLoadInSolver::InitAll() {
  TracedCall call("InitAll", GetImpl());
  QORICst_var constraint = GetImpl();
  QORIExtCst_var solving = constraint;
  QORBaseUnknown_var found[3];
  if (solving)
    solving->GetCachedElements(found[0], found[1], found[2]);
  else
    constraint->GetElements(found[0], found[1], found[2]);
  elements.RemoveAll();
  for (auto& element : found)
    if (element) elements.Append(element);
  cstType = constraint->GetCstType();
  parts = {};
  conditions.clear();
  hinged = false;
  return 0;
}

int QORCppLoadInSolver::GetElementTypes(int* kind1, int* kind2, int* kind3) {
  *kind1 = parts[0].kind;
  *kind2 = parts[1].kind;
  *kind3 = parts[2].kind;
  return 0;
}

bool QORCppLoadInSolver::HasReferenceAxis() const {
  return cstType == CstType_ParallelAxis || cstType == CstType_PerpendAxis;
}

int IsARefPlane(const QORBaseUnknown_var& element) {
  QORISpecObject_var feature = element;
  QORUnicodeString name = feature ? feature->GetName() : QORUnicodeString();
  return name == "xy-plane" || name == "yz-plane" || name == "zx-plane";
}

// --- Updates before the geometry is read ---

static void TraceFeatureUpdate(const char* prefix, const QORBaseUnknown_var& object) {
  if (!QORSolverSession::trace_file) return;
  char name[64] = {};
  QORFCallBackName(SolverKey(object), name);
  std::fprintf(QORSolverSession::trace_file, "%s%s\n", prefix, name);
}

static void UpdateTraced(const char* prefix, const QORISpecObject_var& feature) {
  if (!feature) return;
  TraceFeatureUpdate(prefix, feature);
  feature->Update(nullptr);
}

QORListValQORBaseUnknown_var QORCppLoadInSolver::BlocsOf(int index) const {
  QORIExtCst_var solving = GetImpl();
  return solving ? solving->ListElementBlocs(index) : QORListValQORBaseUnknown_var();
}

// All elements are updated before any of them is loaded: displays that hear of it ask for the status, and would find
// the loader half filled.
void QORCppLoadInSolver::UpdateForSolve() {
  for (int i = 1; i <= elements.Size(); ++i) {
    QORListValQORBaseUnknown_var blocs = BlocsOf(i);
    for (const QORIExtBloc_var bloc : blocs)
      if (bloc) bloc->UpdateAfterAscend();
    // What fails here fails again, and is told, when the part updates its features.
    if (!blocs.Locate(elements[i])) Flush(qor::Guard([&] { UpdateTraced("-> feuille   UPDATE : ", elements[i]); }));
  }
  // A formula may compute the value from what other constraints measure.
  for (const QORISpecObject_var value : QORICst_var(GetImpl())->GetValues())
    if (value) Flush(qor::Guard([&] { value->Update(nullptr); }));
}

void QORCppLoadInSolver::UpdateForDrag() {
  for (int i = 1; i <= elements.Size(); ++i) {
    QORListValQORBaseUnknown_var blocs = BlocsOf(i);
    for (const QORBaseUnknown_var& bloc : blocs) {
      if (QORIUpdateError_var errors = bloc) errors->UnsetUpdateError();
      QORBaseUnknown_var behind = bloc;
      QORIBloc_var source;
      if (QORIPartition_var partition = QORISpecObject_var(bloc) ? nullptr : bloc)
        partition->IsAPartition(source, behind);
      UpdateTraced("-> influence UPDATE (msc) : ", behind);
    }
    if (!blocs.Locate(elements[i])) UpdateTraced("-> feuille   UPDATE (msc) : ", elements[i]);
  }
}

// --- Leaves ---

namespace {
template <auto Find>
QORSolverNode* FindLeaf(const void* key) {
  return Find(key);
}

template <class Leaf>
QORSolverNode* MakeLeaf(void* key, const double* numbers) {
  return new Leaf(key, numbers);
}

template <class I>
bool IsGeometry(const QORBaseUnknown_var& object) {
  return bool(qor::Var<I>(object));
}

struct LeafKind {
  QORFeatureType kind;
  bool (*matches)(const QORBaseUnknown_var&);
  QORSolverNode* (*find)(const void* key);
  QORSolverNode* (*make)(void* key, const double* numbers);
  // Elements that stand for a centre or an axis have a second node.
  QORSolverNode* (*findSecond)(const void* key) = nullptr;
  QORSolverNode* (*makeSecond)(void* key, const double* numbers) = nullptr;
};
}  // namespace

using LeafSession = QORSolverSession;

// The last that matches is the kind.
static const LeafKind leafKinds[] = {
    {QORFeatureType_Point, IsGeometry<QORPoint>, FindLeaf<LeafSession::AlreadyKnowsAsAPoint>, MakeLeaf<QORSolverPoint>},
    {QORFeatureType_Line, IsGeometry<QORLine>, FindLeaf<LeafSession::AlreadyKnowsAsALine>, MakeLeaf<QORSolverLine>},
    {QORFeatureType_Plane, IsGeometry<QORPlane>, FindLeaf<LeafSession::AlreadyKnowsAsAPlane>, MakeLeaf<QORSolverPlane>},
    {QORFeatureType_Sphere, IsGeometry<QORSphere>, FindLeaf<LeafSession::AlreadyKnowsAsASphere>,
     MakeLeaf<QORSolverSphere>, FindLeaf<LeafSession::AlreadyKnowsAsAPoint>, MakeLeaf<QORSolverPoint>},
    {QORFeatureType_Cylinder, IsGeometry<QORCylinder>, FindLeaf<LeafSession::AlreadyKnowsAsACylinder>,
     MakeLeaf<QORSolverCylinder>, FindLeaf<LeafSession::AlreadyKnowsAsALine>, MakeLeaf<QORSolverLine>},
    {QORFeatureType_Cone, IsGeometry<QORCone>, FindLeaf<LeafSession::AlreadyKnowsAsACone>, MakeLeaf<QORSolverCone>},
    {QORFeatureType_Circle, IsGeometry<QORCircle>, FindLeaf<LeafSession::AlreadyKnowsAsACircle>,
     MakeLeaf<QORSolverCircle>},
};

static const LeafKind* FindLeafKind(const QORBaseUnknown_var& positioned) {
  const LeafKind* found = nullptr;
  for (auto& kind : leafKinds)
    if (positioned && kind.matches(positioned)) found = &kind;
  return found;
}

struct LeafNumbers {
  LeafNumbers(const QORBaseUnknown_var& positioned, int kind) : kind(kind) {
    QORFGetBlocMath(positioned, kind, numbers);
    double size = 0;
    QORFGetBlocDim(positioned, kind, size);
    if (kind == QORFeatureType_Cone) size *= QORDegreeToRadian;
    numbers[kind == QORFeatureType_Sphere ? 3 : 6] = size;
  }

  int kind;
  double numbers[7] = {};
};

// The solver gives the reference back when it lets the key go.
static QORSolverNode* MakeKeyed(QORSolverNode* (*make)(void*, const double*), void* key, const double* numbers) {
  static_cast<QORBaseUnknown*>(key)->AddRef();
  return make(key, numbers);
}

int QORCppLoadInSolver::LoadReferenceAxis() {
  int axis = 0;
  GetRefAxis(&axis);
  if (axis < 1 || axis > 3) {
    QORMfStatic::TraceCst("LoadLeafs ERROR 2", 0);
    return E_FAIL;
  }
  double numbers[6] = {};
  numbers[2 + axis] = 1;
  Part& part = parts[1];
  part.leaf = new QORSolverLine(nullptr, numbers);
  part.set = new QORSolverSet(nullptr);
  part.set->AddNode(part.leaf);
  part.kind = QORFeatureType_Line;
  return 0;
}

// A selection that is lost is an error of the constraint; one that cannot carry errors has no geometry then.
QORBaseUnknown_var QORCppLoadInSolver::PositionedElement(const QORBaseUnknown_var& element) {
  QORBaseUnknown_var positioned;
  QORError* error = qor::Guard([&] { positioned = QORFGetPositionedObject(element); });
  if (!error) return positioned;
  if (!error->IsAKindOf(QORReportInternalError::ClassName())) {
    TraceCstError("LoadLeaf", 7);
    qor::Raise(error);
  }
  QORUnicodeString message = error->GetMessageText();
  Flush(error);
  QORIUpdateError_var errors = GetImpl();
  if (!errors) return nullptr;
  auto* lost = new QORMfErrUpdate;
  lost->SetDiagnostic(1, message);
  TraceCstError("LoadLeaf", 6);
  KeptErrors::Raise(lost, errors);
}

static bool StandsBelow(const QORSolverNode* node, const QORSolverNode* above) {
  while (node && node != above) node = node->GetFather();
  return node && above;
}

int QORCppLoadInSolver::LoadLeaf(QORSolverSet* set, int index) {
  TracedCall call("LoadLeaf", index);
  if (HasReferenceAxis() && LoadReferenceAxis()) return E_FAIL;
  Part& part = At(index);
  QORBaseUnknown_var element = elements[index], positioned = PositionedElement(element);
  const LeafKind* kind = FindLeafKind(positioned);
  part.kind = kind ? kind->kind : 0;
  if (!kind) {
    QORMfStatic::TraceCst("LoadLeafs broken", 0);
    return E_FAIL;
  }

  void* key = SolverKey(element);
  LeafNumbers read(positioned, kind->kind);
  part.leaf = kind->find(key);
  part.secondLeaf = kind->findSecond ? kind->findSecond(key) : nullptr;
  part.attached = part.leaf;
  bool secondKnown = part.secondLeaf;
  if (!part.leaf) part.leaf = MakeKeyed(kind->make, key, read.numbers);
  if (kind->makeSecond && !part.secondLeaf) part.secondLeaf = MakeKeyed(kind->makeSecond, key, read.numbers);
  for (QORSolverNode* leaf : {part.leaf, part.secondLeaf})
    if (leaf && part.set && !leaf->GetFather()) part.set->AddNode(leaf);

  if (!BlocSolve::dragRoot) {
    if (part.attached) part.leaf->SetMath(read.numbers);
    if (secondKnown) part.secondLeaf->SetMath(read.numbers);
    return 0;
  }
  // In a drag leaves keep the place that the solver gave them.
  if (!part.set || (!part.attached && !secondKnown)) return 0;
  for (QORSolverNode* leaf : {part.leaf, part.secondLeaf})
    if (leaf && !StandsBelow(leaf, part.set) && !StandsBelow(leaf, set)) part.set->AddNode(TopOfNode(leaf, nullptr));
  return 0;
}

// --- Three ways to load ---

int QORCppLoadInSolver::LoadAlone() {
  TracedCall call("LoadAlone", GetImpl());
  InitAll();
  for (int i = 1; i <= elements.Size(); ++i) {
    At(i).set = new QORSolverSet(nullptr);
    if (LoadLeaf(nullptr, i)) return E_FAIL;
  }
  return LoadConstraint();
}

int QORCppLoadInSolver::LoadLeafs(int index, QORSolverSet* elementSet, int* kind, QORSolverSet* set) {
  enum { Loaded = 0, NotLoaded = 2 };

  TracedCall call("LoadLeafs", index);
  *kind = 0;
  if (index == 1) {
    InitAll();
    UpdateForDrag();
  }
  if (index > elements.Size()) {
    // The reference axis came with the first element.
    if (!HasReferenceAxis() || index != 2 || !parts[1].leaf) return NotLoaded;
    if (elementSet) elementSet->AddNode(parts[1].leaf);
    *kind = parts[1].kind;
    return Loaded;
  }
  At(index).set = elementSet;
  int result = LoadLeaf(set, index) ? NotLoaded : Loaded;
  *kind = At(index).kind;
  return result;
}

void QORCppLoadInSolver::LoadInSolver(QORSolverSet* set) {
  TracedCall call("LoadInSolver", GetImpl());
  if (!QORICst_var(GetImpl())) RaiseTraced("LoadInSolver", 1, new QORMfErrNullPointerAccess("ThisFeature"));
  int count = 0;
  if (QORSolverSession::AlreadyKnowsAsAConstraint(SolverKey(GetImpl()), count))
    return QORMfStatic::TraceCst("LoadInSolver already known", 0);
  if (LoadConstraint() || LoadValueAndInfo()) return;
  for (Condition& condition : conditions)
    if (condition.constraint) set->Activate(condition.constraint, 1);
}

static bool IsHeld(const QORIBloc_var& bloc) { return bloc && bloc->IsFixed() == Fixed; }

// Everything that moves with an element goes into the element's set. What stands in the set of another element already
// brings that whole set along: both elements are one body then.
void QORCppLoadInSolver::JoinFamily(int index, QORSolverSet* set, int priority) {
  Part& part = At(index);
  QORSolverSet& own = *part.set;
  QORListValQORBaseUnknown_var blocs = BlocsOf(index), family;
  if (part.attached) family.Append(elements[index]);
  family.Append(blocs);
  bool moves = false;
  for (const QORBaseUnknown_var& bloc : blocs) {
    if (IsARefPlane(bloc) || cstType == CstType_Reference || IsHeld(bloc)) own.SetFix(1);
    QORIExtBloc_var extension = bloc;
    if (!extension) continue;
    for (const QORBaseUnknown_var& ancestor : extension->ListAncestriesToMove()) {
      family.AppendOnce(ancestor);
      if (!IsHeld(ancestor)) continue;
      QORMfStatic::TraceCst("Un ancetre est fixe : ", ancestor, 0);
      own.SetFix(1);
    }
    if (extension->ListMovableAncestries().Size()) moves = true;
  }

  for (int i = 1; i <= family.Size(); ++i) {
    void* key = SolverKey(family[i]);
    QORSolverNode* node = i == 1 && part.attached ? part.leaf : QORSolverSession::AlreadyKnowsAsASet(key);
    if (!node) {
      own.AddNode(MakeKeyedSet(family[i]));
    } else if (!StandsBelow(node, set)) {
      own.AddNode(TopOfNode(node, nullptr));
    } else if (QORSolverNode* other = TopOfNode(node, set); other != &own && other->GetType() == QORSolverTypeSet) {
      constexpr int ifPossible = 2;  // IsFixed adds the priority
      int a = other->IsFixed(), b = own.IsFixed(), firmer = a && b ? std::min(a, b) : a + b;
      own.Absorb(static_cast<QORSolverSet*>(other));
      if (firmer == 1)
        own.SetFix(1);
      else if (firmer)
        own.SetFixIfPossible(firmer - ifPossible);
    }
    QORIExtBloc_var extension = family[i];
    if (extension && extension->IsFixedAsAncestry() == 1) own.SetFix(1);
  }
  if (moves && !own.IsFixed()) own.SetFixIfPossible(priority);
}

int QORCppLoadInSolver::LoadForUpdate(QORSolverSet* set, int priority) {
  TracedCall call("LoadForUpdate", priority);
  solved = {};
  InitAll();
  UpdateForSolve();
  for (int i = 1; i <= elements.Size(); ++i) {
    At(i).set = new QORSolverSet(nullptr);
    if (cstType != CstType_Reference && LoadLeaf(set, i)) return E_FAIL;
    set->AddNode(At(i).set);
    JoinFamily(i, set, priority);
  }
  if (HasReferenceAxis()) {
    set->AddNode(parts[1].set);
    parts[1].set->SetFix(1);
  }
  if (cstType == CstType_Reference) return 0;

  if (LoadConstraint()) return E_FAIL;
  if (hinged && elements.Size() < 3) {
    set->AddNode(parts[2].set);
    parts[2].set->AddNode(parts[2].leaf);
    parts[2].set->SetFixIfPossible(priority);
    solved.hinge = parts[2].leaf;
  }
  if (LoadValueAndInfo()) return E_FAIL;
  for (Condition& condition : conditions) {
    if (!condition.constraint) continue;
    set->Activate(condition.constraint, 1);
    const bool together = condition.type == QORSolverCoincidence || condition.type == QORSolverParallel;
    if (together && condition.first->GetType() == QORSolverTypeLine && condition.second->GetType() == QORSolverTypeLine)
      solved.axes = {condition.first, condition.second};
  }

  solved.bloc = set->GetKey();
  if (cstType == CstType_DistanceDirected && conditions.size()) {
    solved.distance = conditions.front().constraint;
    solved.leaves = {parts[0].leaf, parts[1].leaf, parts[2].leaf};
  }
  return 0;
}
