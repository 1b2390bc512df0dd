#include "PartKernel/solving/blocs/QORMfMFBlocPRT.h"

#include <unordered_set>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/QORISpecAttrAccess.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/records/Container.h"
#include "features/stored_values.h"

QOR_REGISTER(QORMfMFBlocPRT, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfMFBlocPRT, QORIBloc)
QOR_ANSWERS(QORMfMFBlocPRT, QORIDump)

QOR_REGISTER(QORMfShapeBloc, DataExtension, "RidadudovaZavuzaz", "MechanicalShapeFeature")
QOR_ANSWERS(QORMfShapeBloc, QORIBloc)

static constexpr const char *Owner = "father", *Elements = "elts", *SubBlocs = "bloc_children", *FixedState = "fixed",
                            *RigidState = "rigid";

// The features that hold this one in an attribute of that name, as the interface. A constraint that was copied is not
// solved in the clipboard.
template <class I>
static QORListValQORBaseUnknown_var Holders(features::Feature& bloc, const char* attribute) {
  const features::Name name = features::NameOf(attribute);
  QORListValQORBaseUnknown_var holders;
  std::unordered_set<const features::Feature*> known;
  for (features::Link* link : std::vector(bloc.pointing)) {
    features::Feature* owner = link->slot == name && link->attribute == features::Itself ? link->owner : nullptr;
    if (!owner || owner == &bloc || owner->IsNull() || !known.insert(owner).second) continue;
    if (owner->container != bloc.container && qor::IsInClipboard(owner) != qor::IsInClipboard(&bloc)) continue;
    if (qor::Var<I> holder = QORBaseUnknown_var(owner)) holders.Append(holder);
  }
  return holders;
}

// --- Constraints ---

void QORMfMFBlocPRT::AddCst(QORICst_var constraint) {
  TracedCall call("AddCst", GetImpl(), constraint);
  QORISpecObject_var(constraint)->AddAttribute(Owner, tk_specobject, sp_NEUTRAL)->SetSpecObject(GetImpl());
}

QORMfMFBloc::Objects QORMfMFBlocPRT::ListCsts() {
  TracedCall call("ListCsts", GetImpl());
  return call.Answer(Holders<QORICst>(Record(), Owner));
}

QORMfMFBloc::Objects QORMfMFBlocPRT::LinkedCsts() {
  TracedCall call("LinkedCsts", GetImpl());
  return call.Answer(Holders<QORICst>(Record(), Elements));
}

static bool IsWithoutOutside(int type) {
  return type == CstType_Reference || type == CstType_ParallelAxis || type == CstType_PerpendAxis;
}

// An element without blocs or selections of its own is outside of nothing but the constraints that name it.
QORMfMFBloc::Objects QORMfMFBlocPRT::ListExternalCsts(Objects& outsideElements, QORBaseUnknown_var filter) {
  TracedCall call("ListExternalCsts", GetImpl(), filter);
  outsideElements.RemoveAll();
  QORBaseUnknown_var self = GetImpl();
  QORIGeometricalElement_var geometry = self;
  if (ListBlocs().Size() || QORIMfBRep_var(self) ||
      (geometry && geometry->GetBRepFeatures(QORIMfBRep::ClassName()).Size()))
    return QORMfMFBloc::ListExternalCsts(outsideElements, filter);

  Objects found;
  for (const QORICst_var constraint : LinkedCsts()) {
    QORBaseUnknown_var elements[3];
    constraint->GetElements(elements[0], elements[1], elements[2]);
    auto& [first, second, third] = elements;
    if (!second) {
      if (!first || filter || !IsWithoutOutside(constraint->GetCstType())) continue;
      found.Append(constraint);
      outsideElements.Append(nullptr);
      continue;
    }
    if (!first || !Passes(filter, {first, second, third})) continue;
    if (!(self == first) && !(self == second) && !(self == third))
      qor::Raise(new QORMfErrInternalError("Constraint not linked to element"));
    for (const QORBaseUnknown_var& element : elements) {
      if (!element || element == self) continue;
      found.Append(constraint);
      outsideElements.Append(element);
    }
  }
  return call.Answer(found);
}

// --- States ---

// 0 when nothing was stored.
static int StoredState(const QORMfMFBloc& bloc, const char* name) {
  QORISpecAttribute_var attribute = bloc.GetAttribute(name);
  return attribute ? attribute->GetInteger() : 0;
}

static bool HasState(const QORMfMFBloc& bloc, const char* name) {
  QORISpecAttribute_var attribute = bloc.GetAttribute(name);
  return attribute && (attribute->TestValue() || attribute->GetInteger());
}

QORBlocFix QORMfMFBlocPRT::FixState(QORBlocFix unset) {
  TracedCall call("IsFixed", GetImpl());
  if (FollowsAnotherPart(GetImpl())) return QORBlocFix(call.Answer(int(Fixed)));
  int state = HasState(*this, FixedState) ? StoredState(*this, FixedState) : int(unset);
  return QORBlocFix(call.Answer(state >= Fixed && state <= ForNextUpdate ? state : 0));
}

QORBlocFix QORMfMFBlocPRT::IsFixed() { return FixState(Unfixed); }

QORBlocFix QORMfShapeBloc::IsFixed() { return FixState(Fixed); }

void QORMfMFBlocPRT::SetFixed(QORBlocFix state) {
  TracedCall call("SetFixed", GetImpl());
  AddAttribute(FixedState, tk_integer, sp_NEUTRAL)->SetInteger(state);
}

QORBlocRigid QORMfMFBlocPRT::IsRigid() {
  TracedCall call("IsRigid", GetImpl());
  int state = HasState(*this, RigidState) ? StoredState(*this, RigidState) : int(QORBlocRigid_Rigid);
  return QORBlocRigid(call.Answer(state == QORBlocRigid_Rigid || state == QORBlocRigid_NotRigid ? state : 0));
}

void QORMfMFBlocPRT::SetRigid(QORBlocRigid state) {
  TracedCall call("SetRigid", GetImpl());
  AddAttribute(RigidState, tk_integer, sp_NEUTRAL)->SetInteger(state);
}

// --- Blocs below and above ---

int QORMfMFBlocPRT::IsAncestor(const QORISpecObject_var& feature, const QORISpecObject_var& other) {
  TracedCall call("IsAncestor", feature, other);
  QORIPrtContainer_var container = feature->GetFeatContainer();
  return call.Answer(container && container->GetPart() == other ? 0 : 1);
}

void QORMfMFBlocPRT::SetNewFatherBlocAndUnsetExternalCsts(QORIBloc_var& child, QORIBloc_var& father) {
  TracedCall call("SetNewFatherBlocAndUnsetExternalCsts", child, father);
  QORISpecObject_var(father)->AddAttribute(SubBlocs, tk_list, tk_specobject, sp_NEUTRAL)->SetSpecObject(child);
}

void QORMfMFBlocPRT::AddBloc(QORIBloc_var bloc) {
  TracedCall call("AddBloc", GetImpl(), bloc);
  if (!bloc || bloc == GetImpl()) return;
  QORIBloc_var self = GetImpl(), father = bloc->GetFatherBloc(), moved = bloc;
  Objects above = ListFatherBlocs();  // they cannot hang below this one
  if (above.Locate(bloc)) return;
  if (father) {
    if (LocateInListInternalBlocs(bloc)) return;
    if (IsAncestor(bloc, father) && !above.Locate(father)) moved = father;
    moved->UnsetFatherBloc();
  }
  SetNewFatherBlocAndUnsetExternalCsts(moved, self);
}

QORMfMFBloc::Objects QORMfMFBlocPRT::ListBlocs() {
  TracedCall call("ListBlocs", GetImpl());
  Objects blocs;
  for (const QORISpecObject_var& bloc : qor::FeaturesIn(GetAttribute(SubBlocs))) blocs.Append(bloc);
  return call.Answer(blocs);
}

QORIBloc_var QORMfMFBlocPRT::GetFatherBloc() {
  TracedCall call("GetFatherBloc", GetImpl());
  Objects fathers = Holders<QORIBloc>(Record(), SubBlocs);
  return call.Answer(QORIBloc_var(fathers.First()));
}

void QORMfMFBlocPRT::UnsetFatherBloc() {
  TracedCall call("UnsetFatherBloc", GetImpl());
  QORISpecAttrAccess_var father = GetFatherBloc();
  if (father) father->RemoveValue(father->GetKey(SubBlocs), GetImpl());
}
