// The picks and fallbacks of a selection of several cells, as lists and as names.
#include "PartKernel/propagation/QORMfSuperBRepFeature.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/feature_scope.h"
#include "PartKernel/brep/lent_selector.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepPriv.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecAttrAccess.h"

QOR_REGISTER(QORMfSuperBRepFeature, DataExtension, "RidadudovaZavuzaz", "FeatureSuperBRep")
QOR_ANSWERS(QORMfSuperBRepFeature, QORIMfSuperBRepFeature)
QOR_ANSWERS(QORMfSuperBRepFeature, LifeCycleObject)
QOR_ANSWERS(QORMfSuperBRepFeature, QORIDump)

using Resolve = QORMfBRepResolve;

const QORMfSuperBRepFeature::List QORMfSuperBRepFeature::inits = QORKeySetMechMod::GetKeyMfSuperBRepFeatureInits,
                                  QORMfSuperBRepFeature::secours = QORKeySetMechMod::GetKeyMfSuperBRepFeatureSecours;

void QORMfSuperBRepFeature::Init(const QORIMfPropagation_var& propagation, unsigned long superBRepKind) {
  SetPropagation(propagation);
  if (superBRepKind & MfSBWithAutomaticSecoursInits) SetAutomaticSecours();
}

void QORMfSuperBRepFeature::Init(const QORIMfPropagation_var& propagation) {
  Init(propagation, MfSBWithMonoBody | MfSBWithoutSecoursInit);
}

void QORMfSuperBRepFeature::remove(int closing) {
  if (!closing) {
    DeleteScope();
    if (QORMfBRepDump::Debug(MFDebug_Delete)) {
      QORMfTrace::trace << "*** Delete *** ";
      QORMfBRepDump::DumpOBJ(GetImpl(), 0);
      QORMfTrace::trace << endl;
    }
  }
  QORMfMechanicalFeature::remove(closing);
}

// --- Propagation ---

QORIMfPropagation_var QORMfSuperBRepFeature::GetPropagation() {
  QORISpecAttrAccess_var attributes = GetImpl();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyMfSuperBRepFeaturePropagation(attributes);
  if (!attributes->TestAttributeValue(key)) MfRefuse("attribute Propagation is unset");
  QORISpecObject_var propagation = attributes->GetSpecObject(key);
  if (!propagation) MfRefuse("attribute Propagation not valuated");
  return propagation;
}

void QORMfSuperBRepFeature::SetPropagation(const QORBaseUnknown_var& given) {
  QORISpecObject_var propagation = given;
  if (!propagation) MfRefuse("feature Propagation is NULL");
  if (propagation->GetFather()) MfRefuse("propagation deja agregee");
  QORISpecAttrAccess_var attributes = GetImpl();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyMfSuperBRepFeaturePropagation(attributes);
  if (LifeCycleObject_var former = attributes->GetSpecObject(key)) {
    attributes->Unset(key);
    former->remove(0);
  }
  attributes->SetSpecObject(key, propagation);
  QORIDescendants_var children = GetImpl();
  MfAssert(children, "!!superBRepFeature");
  children->AppendChild(propagation);
  RemoveAllSecours();
}

// --- The first pick ---

QORIMfBRep_var QORMfSuperBRepFeature::GetInitialBRep() { return GetFather(); }

QORIMfBRep_var QORMfSuperBRepFeature::NeedInitialBRep(const char* condition) {
  QORIMfBRep_var initial = GetInitialBRep();
  MfAssert(initial, condition);
  return initial;
}

QORMfBRepType QORMfSuperBRepFeature::GetInitialType() {
  QORIMfBRep_var initial = GetInitialBRep();
  return initial ? initial->GetBRepType() : BRepType::NoType;
}

QORBrpScope* QORMfSuperBRepFeature::GetSupportScope(const QORIGeometricalElement_var& element) {
  QORIMfBRepPriv_var initial = GetInitialBRep();
  return initial ? initial->GetSupportScope(element) : nullptr;
}

QORISpecObject_var QORMfSuperBRepFeature::Featurize(const QORIBRepAccess_var& selection) {
  QORIFeaturize_var maker = selection;
  if (!maker) return nullptr;
  switch (GetInitialType()) {
    case BRepType::Functional:
      return maker->FeaturizeF();
    case BRepType::Relimited:
      return maker->FeaturizeR();
    case BRepType::Border:
      return maker->FeaturizeBorder();
    case BRepType::Wire:
      return maker->FeaturizeWire();
  }
  return nullptr;
}

// --- Names ---

QORISpecObject_var QORMfSuperBRepFeature::LabelOf(const QORISpecObject_var& entry) {
  MfAssert(entry, "!!init");
  QORIMfBRep_var brep = entry;
  return brep ? brep->GetLabel() : entry;
}

QORMfSuperBRepFeature::Selector QORMfSuperBRepFeature::SelectorOf(const QORISpecObject_var& entry) {
  return Selector(Resolve::GetSelector(LabelOf(entry)));
}

bool QORMfSuperBRepFeature::Has(List list, const QORReportSelect* selector) const {
  for (const QORISpecObject_var& entry : EntriesOf(list))
    if (AreEqual(SelectorOf(entry).get(), selector)) return true;
  return false;
}

// Selections that are not valid any more look empty, so the pointer tells whether there is one at all.
static void NeedGiven(const QORIBRepAccess_var& selection) { MfAssert(selection.Get(), "!!brep"); }

// --- Lists ---

QORListValQORISpecObject_var QORMfSuperBRepFeature::EntriesOf(List list) const {
  QORISpecAttrAccess_var attributes = GetImpl();
  QORISpecAttrKey* key = list(attributes);
  Features entries;
  for (int i = 1, size = attributes->Size(key); i <= size; ++i) entries.Append(attributes->GetSpecObject(key, i));
  return entries;
}

QORISpecObject_var QORMfSuperBRepFeature::EntryOf(List list, int index) const {
  QORISpecAttrAccess_var attributes = GetImpl();
  QORISpecAttrKey* key = list(attributes);
  int size = attributes->Size(key);
  if (index < 1 || index > size)
    qor::Raise(new QORMfErrOutOfRange(list == inits ? "numero Init" : "numero Secours", index, 1, size));
  return attributes->GetSpecObject(key, index);
}

// A label that belongs to somebody else stays there: the list gets a copy.
void QORMfSuperBRepFeature::Add(List list, const QORISpecObject_var& entry) {
  MfAssert(entry, "!!init");
  bool isLent = !QORIMfBRep_var(entry) && entry->GetFather();
  QORISpecAttrAccess_var attributes = GetImpl();
  attributes->Append(list(attributes), isLent ? Resolve::GetSpecLabel(entry) : entry);
}

void QORMfSuperBRepFeature::Remove(List list, const QORReportSelect* same, const QORISpecObject_var& held) {
  QORISpecAttrAccess_var attributes = GetImpl();
  QORISpecAttrKey* key = list(attributes);
  MfAssert(attributes->TestAttributeValue(key), list == inits
                                                    ? "acc->TestAttributeValue(MMKey_SuperBRep_Inits(acc))"
                                                    : "acc->TestAttributeValue(MMKey_SuperBRep_Secours(acc))");
  for (const QORISpecObject_var& entry : EntriesOf(list)) {
    if (!AreEqual(SelectorOf(entry).get(), same)) continue;
    if (!(entry == held)) return Delete(entry);
    known.Forget(entry);
    attributes->RemoveValue(key, entry);
    return;
  }
}

void QORMfSuperBRepFeature::Delete(const QORISpecObject_var& entry) {
  known.Forget(entry);
  LifeCycleObject_var(entry)->remove(0);
}

// What is picked by hand is no fallback any more.
void QORMfSuperBRepFeature::AddPick(const QORISpecObject_var& entry, const QORISpecObject_var& same) {
  if (GetNbSecours()) RemoveSecours(same);
  Add(inits, entry);
}

void QORMfSuperBRepFeature::AddInit(const QORIBRepAccess_var& selection) {
  NeedGiven(selection);
  QORIMfBRep_var initial = NeedInitialBRep("!!initialBRep");
  MfAssert(selection->GetSelectingFeature() == initial->GetSupport(), "brepSelectingFeature == initialBrepSupport");
  QORISpecObject_var brep = Featurize(selection);
  MfAssert(brep, "!!brep");
  AddPick(brep, brep);
}

void QORMfSuperBRepFeature::AddInit(const QORIMfBRep_var& brep) { AddInit(brep, 0); }

void QORMfSuperBRepFeature::AddInit(const QORIMfBRep_var& brep, int useFeature) {
  MfAssert(brep, "!!brep");
  QORIMfBRep_var initial = NeedInitialBRep("!!initialBRep");
  MfAssert(brep->GetSupport() == initial->GetSupport(), "brepSupport == initialBrepSupport");
  AddPick(useFeature == 1 ? QORISpecObject_var(brep) : brep->GetLabel(), brep);
}

void QORMfSuperBRepFeature::AddInit(const QORISpecObject_var& init) { Add(inits, init); }

void QORMfSuperBRepFeature::RemoveInit(const QORIBRepAccess_var& selection) {
  NeedGiven(selection);
  Remove(inits, Lent(selection, selection->GetSelector(GetInitialType())).get());
}

void QORMfSuperBRepFeature::RemoveInit(const QORIMfBRep_var& brep) {
  MfAssert(brep, "!!brep");
  RemoveInit(QORISpecObject_var(brep));
}

void QORMfSuperBRepFeature::RemoveInit(const QORISpecObject_var& init) { Remove(inits, SelectorOf(init).get(), init); }

int QORMfSuperBRepFeature::GetNbInits() { return EntriesOf(inits).Size(); }

QORISpecObject_var QORMfSuperBRepFeature::GetInit(int index) { return EntryOf(inits, index); }

QORBaseUnknown_var QORMfSuperBRepFeature::GetInitBRep(int index) { return AsSelection(GetInit(index)); }

bool QORMfSuperBRepFeature::IsInit(const QORIBRepAccess_var& selection) {
  NeedGiven(selection);
  return Has(inits, Lent(selection, selection->GetSelector(GetInitialType())).get());
}

bool QORMfSuperBRepFeature::IsInit(const QORIMfBRep_var& brep) {
  MfAssert(brep, "!!brep");
  return Has(inits, SelectorOf(brep).get());
}

void QORMfSuperBRepFeature::AddSecours(const QORISpecObject_var& fallback) { Add(secours, fallback); }

void QORMfSuperBRepFeature::RemoveSecours(const QORISpecObject_var& fallback) {
  Remove(secours, SelectorOf(fallback).get(), fallback);
}

void QORMfSuperBRepFeature::RemoveAllSecours() {
  for (const QORISpecObject_var& fallback : EntriesOf(secours)) Delete(fallback);
}

int QORMfSuperBRepFeature::GetNbSecours() { return EntriesOf(secours).Size(); }

QORISpecObject_var QORMfSuperBRepFeature::GetSecours(int index) { return EntryOf(secours, index); }

QORBaseUnknown_var QORMfSuperBRepFeature::GetSecoursBRep(int index) { return AsSelection(GetSecours(index)); }

bool QORMfSuperBRepFeature::IsSecours(const QORIBRepAccess_var& selection) {
  NeedGiven(selection);
  return Has(secours, Lent(selection, selection->GetSelector(GetInitialType())).get());
}

bool QORMfSuperBRepFeature::IsSecours(const QORIMfBRep_var& brep) {
  MfAssert(brep, "!!brep");
  return Has(secours, SelectorOf(brep).get());
}

static void ChangeKind(const QORIMfBRepPriv_var& initial, unsigned long set, unsigned long clear) {
  if (initial) initial->SetSuperBRepType((initial->GetSuperBRepType() & ~clear) | set);
}

void QORMfSuperBRepFeature::SetAutomaticSecours() {
  ChangeKind(GetInitialBRep(), MfSBWithAutomaticSecoursInits, MfSBWithoutSecoursInit);
}

void QORMfSuperBRepFeature::SetWithoutSecours() {
  ChangeKind(GetInitialBRep(), MfSBWithoutSecoursInit, MfSBWithAutomaticSecoursInits);
  RemoveAllSecours();
}

bool QORMfSuperBRepFeature::IsAutomaticSecours() {
  QORIMfBRep_var initial = GetInitialBRep();
  return initial && initial->IsSuperBRepType(MfSBWithAutomaticSecoursInits);
}

// --- Comparison ---

bool QORMfSuperBRepFeature::HasSameInitialBRep(const QORIMfSuperBRepFeature_var& other) {
  QORIMfBRep_var initial = GetInitialBRep(), otherInitial = other->GetInitialBRep();
  return initial && otherInitial && AreEqual(SelectorOf(initial).get(), SelectorOf(otherInitial).get());
}

int QORMfSuperBRepFeature::IsSame(const QORIMfSuperBRepFeature_var& other) {
  if (!other || other == GetImpl() || !HasSameInitialBRep(other)) return 0;
  if (!GetPropagation()->IsSame(other->GetPropagation())) return 0;

  int inits = GetNbInits(), fallbacks = GetNbSecours();
  if (inits != other->GetNbInits() || fallbacks != other->GetNbSecours()) return 0;
  auto areSame = [](const QORISpecObject_var& a, const QORISpecObject_var& b) {
    return AreEqual(SelectorOf(a).get(), SelectorOf(b).get());
  };
  for (int i = 1; i <= inits; ++i)
    if (!areSame(GetInit(i), other->GetInit(i))) return 0;
  for (int i = 1; i <= fallbacks; ++i)
    if (!areSame(GetSecours(i), other->GetSecours(i))) return 0;
  return fallbacks || IsAutomaticSecours() == other->IsAutomaticSecours();
}

// --- Naming references ---

QORNamingReference* QORMfSuperBRepFeature::ReferenceOf(List list) const {
  QORListPtrQORNamingReference references;
  for (const QORISpecObject_var& entry : EntriesOf(list))
    if (Selector selector = SelectorOf(entry))
      references.Append(Resolve::GetNamingReference(selector.get(), GetFeatContainer()));
  if (!references.Size()) references.Append(Resolve::GetNoneNamingReference());
  return list == inits ? Resolve::GetSuperBRepInitsNamingReference(references)
                       : Resolve::GetSuperBRepSecoursNamingReference(references);
}

QORNamingReference* QORMfSuperBRepFeature::GetNamingReference(QORNamingReference* initialBRepReference) {
  MfAssert(initialBRepReference, "initialBrepNamingReference");
  QORIMfPropagation_var propagation = GetPropagation();
  if (!propagation) MfRefuse("propagation not found");
  unsigned long mode = IsAutomaticSecours() ? MfSBWithAutomaticSecoursInits : MfSBWithoutSecoursInit;
  QORNamingReference* fallbacks =
      GetNbSecours() ? ReferenceOf(secours) : Resolve::GetSuperBRepSecoursNamingReference(mode);
  return Resolve::GetSuperBRepFeatureNamingReference(initialBRepReference, propagation->GetNamingReference(),
                                                     ReferenceOf(inits), fallbacks);
}

void QORMfSuperBRepFeature::SetInits(QORNamingReference* initsReference) {
  Features labels;
  Resolve::DecodeSuperBRepInitsNamingReference(initsReference, GetFeatContainer(), labels);
  for (const QORISpecObject_var& label : labels) AddInit(label);
}

void QORMfSuperBRepFeature::SetSecours(QORNamingReference* secoursReference) {
  Features labels;
  unsigned long mode = MfSBWithoutSecoursInit;
  Resolve::DecodeSuperBRepSecoursNamingReference(secoursReference, GetFeatContainer(), labels, mode);
  if (labels.Size() || mode == MfSBWithAutomaticSecoursInits) SetAutomaticSecours();
  for (const QORISpecObject_var& label : labels) AddSecours(label);
}

// --- The scope of all cells ---

QORBrpGraph* QORMfSuperBRepFeature::GetGraph() {
  QORIMfBRepPriv_var initial = GetInitialBRep();
  return initial ? initial->GetBrpGraph() : nullptr;
}

QORBrpScope* QORMfSuperBRepFeature::GetScope() { return FeatureScope::Find(GetImpl(), GetGraph()); }

QORBrpScope* QORMfSuperBRepFeature::CreateScope() { return FeatureScope::Create(GetImpl(), GetGraph()); }

void QORMfSuperBRepFeature::DeleteScope() { FeatureScope::Delete(GetImpl(), GetGraph()); }
