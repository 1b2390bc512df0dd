// Marks, temporary constraints, and moves of whole families. What carries a bloc is worked out in
// movable_ancestries.cpp, the order of constraints in constraint_order.cpp.
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/ordering/QORCppCstOn.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartVerbs/interfaces/QORISpecScan.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIMove.h"
#include "solver/QORSolverSession.h"

QOR_REGISTER(QORMfMFBlocExt, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature", "HSXGeom", "QORCppBloc")
QOR_ANSWERS(QORMfMFBlocExt, QORIExtBloc)
QOR_ANSWERS(QORMfMFBlocExt, QORIMoveFamily)

QORMfMFBlocExt::QORMfMFBlocExt() = default;

QORMfMFBlocExt::~QORMfMFBlocExt() = default;

template <class Record>
static Record& Needed(std::unique_ptr<Record>& record) {
  if (!record) record = std::make_unique<Record>();
  return *record;
}

QORMfMFBlocExt::SolveRecord& QORMfMFBlocExt::Solves() { return Needed(solve); }

QORMfMFBlocExt::MoveRecord& QORMfMFBlocExt::Moves() { return Needed(move); }

// --- Marks of a drag ---

void QORMfMFBlocExt::SetLoaded(int loaded) {
  TracedCall call("SetLoaded", loaded);
  if (loaded || solve) Solves().loaded = loaded;
}

int QORMfMFBlocExt::GetLoaded() {
  TracedCall call("GetLoaded");
  return call.Answer(solve ? solve->loaded : 0);
}

int QORMfMFBlocExt::GetSolved() {
  TracedCall call("GetSolved");
  return call.Answer(solve ? solve->solved : 0);
}

void QORMfMFBlocExt::SetSolved(int solved) {
  TracedCall call("SetSolved", solved);
  Solves().solved = solved;
}

// --- Temporary constraints ---

QORIExtBloc_var QORMfMFBlocExt::GetOrderedBloc() {
  TracedCall call("GetOrderedBloc");
  return call.Answer(BlocSolve::ordered);
}

QORICst_var QORMfMFBlocExt::GetSketchAxisCst(QORISpecObject_var sketch) {
  TracedCall call("GetSketchAxisCst", sketch);
  QORISketch_var drawing = sketch;
  QORI2DAxis_var axis = drawing ? drawing->GetAxis() : nullptr;
  for (const QORICst_var& constraint : solve&& axis ? solve->constraints : Constraints())
    if (constraint->GetElement2() == axis) return call.Answer(constraint);
  return nullptr;
}

void QORMfMFBlocExt::AddSolveCst(const QORICst_var& constraint) {
  TracedCall call("AddSolveCst", constraint);
  if (constraint) Solves().constraints.Append(constraint);
}

static void LetGoOfSketch(const QORICst_var& constraint) {
  auto* on = dynamic_cast<QORCppCstOn*>(constraint->GetImpl());
  if (on) Flush(qor::Guard([&] { on->ReleaseSlidingSketch(); }));
}

void QORMfMFBlocExt::ReleaseSolveCsts(QORICst_var constraint) {
  TracedCall call("ReleaseSolveCsts", constraint);
  if (!solve) return;
  if (constraint) {
    if (!solve->constraints.RemoveValue(constraint)) return;
    LetGoOfSketch(constraint);
    return;
  }
  for (const QORICst_var& each : solve->constraints) LetGoOfSketch(each);
  solve.reset();
}

QORMfMFBlocExt::Constraints QORMfMFBlocExt::ListSolveCsts(int position) {
  TracedCall call("ListSolveCsts", position);
  Constraints behind;
  for (int i = std::max(position, 0) + 1; solve && i <= solve->constraints.Size(); ++i)
    behind.Append(solve->constraints[i]);
  return behind;
}

// --- What a solve set free ---

void QORMfMFBlocExt::StoreIsolatedSketch(QORISketch_var sketch, QORISpecObject_var support) {
  TracedCall call("StoreIsolatedSketch", sketch, support);
  if (!sketch || IsIsolatedSketch(sketch)) return;
  Solves().isolatedSketches.Append(sketch);
  Solves().isolatedSketches.Append(support);
}

int QORMfMFBlocExt::IsIsolatedSketch(const QORISketch_var& sketch) { return IsInIsolatedSketches(sketch); }

int QORMfMFBlocExt::IsInIsolatedSketches(const QORISpecObject_var& object) {
  TracedCall call("IsInIsolatedSketches", object);
  return call.Answer(solve && object && solve->isolatedSketches.Locate(object) ? 1 : 0);
}

int QORMfMFBlocExt::IsIsolatedElement(const QORBaseUnknown_var& object) {
  TracedCall call("IsIsolatedElement", object);
  return call.Answer(solve && solve->isolatedElements.Locate(object) ? 1 : 0);
}

void QORMfMFBlocExt::StoreIsolatedElement(const QORBaseUnknown_var& object) {
  TracedCall call("StoreIsolatedElement", object);
  if (object && !IsIsolatedElement(object)) Solves().isolatedElements.Append(object);
}

// --- Ancestries that are stored ---

QORMfMFBlocExt::Objects QORMfMFBlocExt::ListMovableAncestries() {
  TracedCall call("ListMovableAncestries", GetImpl());
  return call.Answer(move ? move->movable : Objects());
}

QORMfMFBlocExt::Objects QORMfMFBlocExt::ListAncestriesToMove() {
  TracedCall call("ListAncestriesToMove", GetImpl());
  return call.Answer(move ? move->toMove : Objects());
}

void QORMfMFBlocExt::CleanMoveData() {
  TracedCall call("CleanMoveData", GetImpl());
  move.reset();
}

void QORMfMFBlocExt::SetFixAsAncestry(int fixed) {
  TracedCall call("SetFixAsAncestry", fixed);
  if (fixed || move) Moves().fixedAsAncestry = fixed;
}

int QORMfMFBlocExt::IsFixedAsAncestry() {
  TracedCall call("IsFixedAsAncestry", GetImpl());
  return call.Answer(move ? move->fixedAsAncestry : 0);
}

int QORMfMFBlocExt::ListPlaneAncestries(int plane, Objects& sketches) {
  TracedCall call("ListPlaneAncestries", plane);
  if (plane < 0 || plane > 3) return E_FAIL;
  sketches.RemoveAll();
  for (int i = 1; move && i <= 3; ++i)
    if (!plane || plane == i) sketches.Append(move->onPlanes[i - 1]);
  return 0;
}

int QORMfMFBlocExt::CleanPlaneAncestries(int plane) {
  TracedCall call("CleanPlaneAncestries", plane);
  if (plane < 0 || plane > 3) return E_FAIL;
  for (int i = 1; move && i <= 3; ++i)
    if (!plane || plane == i) move->onPlanes[i - 1].RemoveAll();
  return 0;
}

// --- Updates while constraints are solved ---

static QORISpecObject_var FeatureBehind(const QORBaseUnknown_var& object) {
  QORISpecObject_var feature = object;
  QORIPartition_var partition = feature ? nullptr : object;
  if (!partition) return feature;
  QORIBloc_var source;
  QORBaseUnknown_var element;
  partition->IsAPartition(source, element);
  return element;
}

// Updates from the farthest ancestry down. What fails fails again, and is told, when the part updates its features.
void QORMfMFBlocExt::UpdateAfterAscend() {
  TracedCall call("UpdateAfterAscend", GetImpl());
  Objects family{GetImpl()};
  family.Append(ListMovableAncestries());
  for (int i = family.Size(); i >= 1; --i) {
    if (QORIUpdateError_var errors = family[i]) errors->UnsetUpdateError();
    QORISpecObject_var feature = FeatureBehind(family[i]);
    if (!feature) continue;
    QORMfCstTraceFeatures("UpdateAfterAscend", feature, 0);
    if (QORSolverSession::trace_file)
      std::fprintf(QORSolverSession::trace_file, "-> influence UPDATE : %s\n", feature->GetName().ToUtf8().c_str());
    Flush(qor::Guard([&] { feature->Update(nullptr); }));
  }
}

// --- Moves of families ---

static void MoveAll(QORListValQORBaseUnknown_var objects, const QORMathTransformation& motion) {
  objects.RemoveDuplicates();
  for (const QORIMove_var object : objects) {
    if (!object) continue;
    QORMfStatic::TraceCst(" move de ", object, 0);
    object->Move(motion);
  }
}

int QORMfMFBlocExt::MoveFamily(const Objects& features, const QORMathTransformation& motion, Objects& fixed) {
  TracedCall call("MoveFamily", features);
  Objects common;
  for (const QORIExtBloc_var bloc : features) {
    if (!bloc) continue;
    bloc->StoreMovableAncestries(bloc, AncestryMode::ForSolve, 1, 0);
    if (bloc->IsFixedAsAncestry())
      fixed.Append(bloc);
    else
      common.Append(bloc->ListAncestriesToMove());
    bloc->CleanMoveData();
  }
  MoveAll(common, motion);
  return 0;
}

int QORMfMFBlocExt::MoveMinimalFamily(const Objects& features, const QORMathTransformation& motion, Objects& failed,
                                      Objects& moved) {
  TracedCall call("MoveMinimalFamily", features);
  family = this;
  QORError* error = qor::Guard([&] {
    Objects common;
    for (const QORBaseUnknown_var& feature : features) {
      QORIExtBloc_var bloc = feature;
      bool stored = bloc && !bloc->StoreMovableAncestries(feature, AncestryMode::FreeOfSketchPlanes, 0, 0);
      Objects carriers = stored ? bloc->ListAncestriesToMove() : Objects();
      common.Append(carriers);
      if (!carriers.Size()) failed.Append(feature);
      if (!bloc) continue;
      moved.Append(bloc->ListMovedFeatures());
      bloc->CleanMoveData();
    }
    MoveAll(common, motion);
  });
  CleanMoveData();
  family = nullptr;
  if (error) qor::Raise(error);
  return 0;
}

// --- Links from outside ---

QORBaseUnknown_var FindExternalLink(const QORListValQORBaseUnknown_var& ancestries,
                                    const QORListValQORBaseUnknown_var& family) {
  for (const QORBaseUnknown_var& ancestry : ancestries) {
    QORISpecScan_var scan = ancestry;
    std::unique_ptr<QORListValQORISpecObject_var> users(scan ? scan->ListExternalPointingFeatures() : nullptr);
    if (!users) continue;
    for (const QORIMove_var user : *users) {
      QORListValQORBaseUnknown_var movables = user ? user->GetMovable() : QORListValQORBaseUnknown_var();
      if (!movables.Size() || !QORIAncestry_var(movables[1]) || family.Locate(movables[1])) continue;
      if (!movables[1]->GetImpl()->IsAKindOf("MechanicalRoot")) return ancestry;
    }
  }
  return nullptr;
}

int QORMfMFBlocExt::HasNoExternalLinks(QORBaseUnknown_var& ancestry) {
  TracedCall call("HasNoExternalLinks", GetImpl());
  Objects ancestries = ListMovableAncestries(), family = ancestries;
  family.Append(GetImpl());
  QORBaseUnknown_var found = FindExternalLink(ancestries, family);
  if (!found) return 0;
  QORMfStatic::TraceCst("HasNoExternalLinks KO", 0);
  ancestry = found;
  return E_FAIL;
}
