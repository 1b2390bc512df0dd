// What carries a bloc: the features that it was made from, and what those were made from, up to those that nothing
// carries. Moving these moves the bloc.
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIOutsideContext.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORIShapeDependent.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIMove.h"

using Objects = QORListValQORBaseUnknown_var;

static Objects AncestryOf(const QORBaseUnknown_var& object) {
  QORIAncestry_var ancestry = object;
  return ancestry ? ancestry->GetAncestry() : Objects();
}

// An imported shape may be built from another element, which goes with it.
void QORMfMFBlocExt::FollowShapeDependents(const QORBaseUnknown_var& element) {
  for (QORIShapeDependent_var dependent = element; dependent;) {
    QORBaseUnknown_var from;
    dependent->IsConstructedFrom(from);
    if (!from || Moves().movable.Locate(from)) return;
    Moves().movable.Append(from);
    dependent = from;
  }
}

int QORMfMFBlocExt::StoreMovableAncestries(const QORBaseUnknown_var& element, int mode, int fixAsAncestry,
                                           int keepSupport) {
  TracedCall call("StoreMovableAncestries", mode, element, GetImpl());
  FollowShapeDependents(element);
  bool isOwn = element == GetImpl();
  if (isOwn && Moves().toMove.Size()) return 0;
  bool freesSketches = mode == AncestryMode::FreeOfSketchPlanes, isSolved = mode == AncestryMode::ForSolve;
  QORIBloc_var bloc = freesSketches ? element : nullptr;
  if (bloc && bloc->IsFixed() == Fixed) return E_FAIL;
  QORIOutsideContext_var context = isSolved ? element : nullptr;
  if (context && context->IsOutsideContext() == S_OK) SetFixAsAncestry(1);

  Objects ancestries;
  if (QORISketch_var sketch = element) {
    if (freesSketches) {
      Objects isolated;
      bool isIsolated = !IsolateSketch(sketch, isolated);
      QORMfStatic::TraceCst(isIsolated ? "StoreMovableAncestries sk isole OK" : "StoreMovableAncestries sk isole KO",
                            0);
      if (!isIsolated) return E_FAIL;
      for (Objects* list : {&Moves().toMove, &Moves().movable}) {
        list->Append(isolated);
        list->RemoveDuplicates();
      }
      return 0;
    }
    if (isSolved) ancestries = ListSketchAncestries(element, keepSupport);
    if (mode == AncestryMode::OnReferencePlanes) ancestries = AncestriesOnReferencePlanes(sketch);
  }
  if (QORIMfBRep_var(element)) {
    if (freesSketches) {
      QORMfStatic::TraceCst("StoreMovableAncestries Brep --> STOP", 0);
      return E_FAIL;
    }
    if (isSolved && !QORIMfFsur_var(element) && !QORIMfRsur_var(element)) ancestries = qor::MovablesOf(element);
    if (!ancestries.Size()) return 0;
  } else {
    if (!ancestries.Size()) ancestries = AncestryOf(element);
    if (!ancestries.Size()) {  // nothing carries it
      QORIExtBloc_var own = fixAsAncestry ? element : nullptr;
      if (own) own->SetFixAsAncestry(1);
      if (!Moves().movable.Locate(element)) Moves().movable.Append(element);
      return 0;
    }
  }
  if (StoreAncestriesOf(ancestries, isOwn, mode, fixAsAncestry, keepSupport) == E_FAIL) return E_FAIL;
  if (fixAsAncestry && isOwn)
    for (const QORIExtBloc_var carrier : Objects(Moves().toMove))
      if (carrier) carrier->SetFixAsAncestry(1);
  return 0;
}

// Objects that are split into parts for solving are replaced by those parts.
static Objects SplitIntoParts(Objects objects) {
  Objects parts;
  for (int i = objects.Size(); i >= 1; --i) {
    QORIPartition_var partition = objects[i];
    QORListValQORIBloc_var blocs;
    if (partition) partition->GetPartition(objects[i], blocs);
    if (!blocs.Size()) continue;
    objects.RemovePosition(i);
    for (const QORIBloc_var& bloc : blocs) parts.Append(bloc);
  }
  objects.Append(parts);
  return objects;
}

static void Shorten(Objects& objects, int size) {
  while (objects.Size() > size) objects.RemovePosition(objects.Size());
}

int QORMfMFBlocExt::StoreAncestriesOf(const Objects& ancestries, bool isOwn, int mode, int fixAsAncestry,
                                      int keepSupport) {
  bool freesSketches = mode == AncestryMode::FreeOfSketchPlanes;
  for (const QORBaseUnknown_var& ancestry : SplitIntoParts(ancestries)) {
    if (freesSketches && QORIMfBRep_var(ancestry)) return E_FAIL;
    int movables = Moves().movable.Size(), toMove = Moves().toMove.Size();
    for (const QORBaseUnknown_var& movable : qor::MovablesOf(ancestry)) {
      if (Moves().movable.Locate(movable)) continue;
      Moves().movable.Append(movable);
      if (Moves().toMove.Locate(movable)) continue;
      if (!QORIAncestry_var(movable) || movable->GetImpl()->IsAKindOf("SketchSupport")) {
        Moves().toMove.Append(movable);
        continue;
      }
      if (StoreMovableAncestries(movable, mode, fixAsAncestry, keepSupport) != E_FAIL || !freesSketches) continue;
      if (!isOwn) return E_FAIL;
      Shorten(Moves().movable, movables);  // this one stays, others may still move
      Shorten(Moves().toMove, toMove);
    }
  }
  return 0;
}

// --- Sketches ---

static bool StandsOnItself(const QORISketch_var& sketch) { return sketch->GetSupport() == sketch->GetAxis(); }

static void KeepOnSupport(const QORISketch_var& sketch, const QORBaseUnknown_var& support,
                          const QORIExtBloc_var& ordered) {
  QORICstFactory_var factory = sketch;
  QORICst_var on = factory->CreateStdConstraint(CstType_On, support, sketch->GetAxis(), 0, QORCstVal_Mode_Constrained);
  ordered->AddSolveCst(on);
  if (QORIExtCst_var data = on) data->SetSolverState(0);
}

// A sketch with projected geometry goes with its support and with what was projected; its axis stands on the support.
// Any other lets go of its support: while constraints are ordered, a temporary one keeps it there.
Objects QORMfMFBlocExt::ListSketchAncestries(QORBaseUnknown_var object, int keepSupport) {
  TracedCall call("ListSketchAncestries", object);
  constexpr int WithProjections = 3;
  QORISketch_var sketch = object;
  Objects ancestries = AncestryOf(object);
  if (StandsOnItself(sketch)) return call.Answer(ancestries);
  if (ancestries.Size() >= WithProjections) {
    ancestries.RemoveValue(sketch->GetAxis());
    return call.Answer(ancestries);
  }
  QORBaseUnknown_var support = sketch->GetSupport();
  if (!qor::MovablesOf(support).Size()) return call.Answer(ancestries);
  if (!keepSupport) ancestries.RemoveValue(support);
  QORIExtBloc_var ordered = BlocSolve::ordered;
  if (ordered && !ordered->GetSketchAxisCst(sketch) && (!keepSupport || ordered->IsIsolatedSketch(sketch)))
    KeepOnSupport(sketch, support, ordered);
  return call.Answer(ancestries);
}

Objects QORMfMFBlocExt::AncestriesOnReferencePlanes(const QORISketch_var& sketch) {
  Objects ancestries = AncestryOf(sketch);
  QORBaseUnknown_var support = sketch->GetSupport();
  if (StandsOnItself(sketch) || !qor::MovablesOf(support).Size()) return ancestries;
  static const QORUnicodeString planes[] = {"xy-plane", "yz-plane", "zx-plane"};
  QORISpecObject_var feature = support;
  for (int i = 0; feature && i < 3; ++i) {
    if (feature->GetName() != planes[i]) continue;
    Moves().onPlanes[i].Append(sketch);
    ancestries.RemoveValue(support);
  }
  return ancestries;
}

// Takes the sketch off its support. 0: done, and the list holds what moves it.
int QORMfMFBlocExt::IsolateSketch(const QORISketch_var& sketch, Objects& isolated) {
  TracedCall call("IsolateSketch", sketch);
  constexpr int SupportAndAxis = 2;
  if (family && family->Moves().isolatedSketches.Locate(sketch)) {
    isolated.Append(sketch->GetSupport());
    isolated.Append(sketch->GetAxis());
    return 0;
  }
  Objects ancestries = AncestryOf(sketch);
  if (StandsOnItself(sketch)) {
    isolated.Append(ancestries);
    return 0;
  }
  if (ancestries.Size() > SupportAndAxis) {
    QORListValQORISpecObject_var externals;
    QORIMechanicalFeature_var(sketch)->ResetAllExternalSpecifications(externals);
    ancestries = AncestryOf(sketch);
  }
  if (ancestries.Size() > SupportAndAxis) return E_FAIL;
  int refused = sketch->SetSupport(nullptr);
  if (refused) return refused;
  if (family) family->Moves().isolatedSketches.Append(sketch);
  isolated.Append(sketch->GetAxis());
  return 0;
}
