#include "PartKernel/constraints/feature/QORMfCstPRT.h"

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/constraints/feature/raise_traced.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "knowledge/outside/QORI2DConstraint.h"

QOR_REGISTER(QORMfCstPRT, DataExtension, "RidadudovaZavuzaz", "ConstraintPRT")
QOR_ANSWERS(QORMfCstPRT, QORISpecObject)
QOR_ANSWERS(QORMfCstPRT, LifeCycleObject)
QOR_ANSWERS(QORMfCstPRT, QORICst)
QOR_ANSWERS(QORMfCstPRT, QORIDump)
QOR_ANSWERS(QORMfCstPRT, QORIParmRestore)

// --- Root bloc ---

QORIBloc_var QORMfCstPRT::GetRootBloc() const {
  TracedCall call("GetRootBloc", GetImpl());
  QORISpecAttrAccess_var attributes = Attributes();
  return attributes->GetSpecObject(QORKeySetMechMod::GetKeyConstraintfather(attributes));
}

void QORMfCstPRT::UnsetRootBloc() {
  TracedCall call("UnsetRootBloc", GetImpl());
  QORISpecAttrAccess_var attributes = Attributes();
  attributes->Unset(QORKeySetMechMod::GetKeyConstraintfather(attributes));
}

// --- Elements ---

QORBaseUnknown_var QORMfCstPRT::ReadElement(const char* caller, int index) const {
  TracedCall call(caller, index);
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintPRTelts(attributes);
  if (index < 1 || index > attributes->Size(key)) return nullptr;
  return call.Answer(QORBaseUnknown_var(attributes->GetSpecObject(key, index)));
}

QORListValQORBaseUnknown_var QORMfCstPRT::GetElements() const {
  TracedCall call("GetElements", GetImpl());
  QORListValQORBaseUnknown_var elements;
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintPRTelts(attributes);
  for (int i = 1; i <= attributes->Size(key); ++i) elements.Append(attributes->GetSpecObject(key, i));
  return call.Answer(elements);
}

void QORMfCstPRT::GetElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                              QORBaseUnknown_var& element3) const {
  TracedCall call("GetElements", GetImpl());
  element1 = GetElement1();
  element2 = GetElement2();
  element3 = GetElement3();
}

// A distance may have a direction as third element, and a length may be that between two points.
static int LastElementOf(int type, int number) {
  return type == CstType_Distance ? 3 : type == CstType_Length ? 2 : number;
}

void QORMfCstPRT::SetElement(int index, const QORBaseUnknown_var& element) {
  TracedCall call("SetElement", index, element, nullptr);
  QORICstData_var data = TypeData();
  int type = GetCstType(), number = data->GetNbElements();
  if (index < 1 || index > LastElementOf(type, number))
    RaiseTraced("SetElement", 1, new QORMfErrOutOfRange("num", index, 1, number));

  QORBaseUnknown_var old = GetElement(index);
  if (old && old == element) return;
  QORListValQORBaseUnknown_var elements = GetElements();
  while (elements.Size() < 3) elements.Append(nullptr);
  elements.Replace(index, element);
  bool driving = GetCstMode() == QORCstVal_Mode_Constrained;
  if (!Allows(data->ValidElements(elements, IsInSketch() ? 2 : 3), driving))
    RaiseTraced("SetElement", 2,
                new QORMfErrInternalError(driving ? "Cannot analyse this constraint"
                                                  : "Cannot change the mode of this constraint"));

  StoreElement(index, element);
  if (driving) StoreBlocs(elements);
  if (old && element) AddMissingAttributes(old, element);
  if (QORIDescendants_var family = QORIMfBRep_var(old) ? GetImpl() : nullptr) family->RemoveChild(old);
  if (QORIMechanicalFeature_var selection = QORIMfBRep_var(element) ? element : nullptr)
    selection->ChangeMechanicalFather(GetImpl());
  Subscribe();
  DispatchModify(1);
  SetUpToDate(0);
}

void QORMfCstPRT::StoreElement(int index, const QORBaseUnknown_var& element) {
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintPRTelts(attributes);
  int count = attributes->Size(key);
  if (index == count && !element)
    attributes->RemovePosition(key, index);
  else
    attributes->SetSpecObject(key, element, std::min(index, count + 1));
}

// Between other kinds of elements a type can have other attributes.
void QORMfCstPRT::AddMissingAttributes(const QORBaseUnknown_var& oldElement, const QORBaseUnknown_var& newElement) {
  if (KnownKind(oldElement) == KindOfElement(newElement)) return;
  for (const QORUnicodeString& name :
       TypeData()->ListAttributes(KindOfElement(GetElement1()), KindOfElement(GetElement2())))
    if (!GetCstAttr(name)) SetCstAttrValue(name, "", 1);
}

// --- Blocs ---

QORListValQORBaseUnknown_var QORMfCstPRT::BlocOf(const char* caller, int index) const {
  TracedCall call(caller, GetImpl());
  if (BlocSolve::dragRoot) {
    QORISpecAttrAccess_var attributes = Attributes();
    QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintPRTblocs(attributes);
    if (attributes->Size(key) < index) return {};
    return {attributes->GetSpecObject(key, index)};
  }
  QORBaseUnknown_var element = GetElement(index);
  if (QORIMfFedge_var(element) || QORIMfRedge_var(element) || QORIMfFvertex_var(element)) return {element};
  return GetBloc(index);
}

void QORMfCstPRT::StoreBloc(const char* caller, int index, const QORIBloc_var& bloc) {
  TracedCall call(caller, bloc);
  AddAttribute("blocs", tk_list, tk_specobject, sp_NEUTRAL);
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintPRTblocs(attributes);
  attributes->SetSpecObject(key, bloc, std::min(index, attributes->Size(key) + 1));
}

// A driving constraint belongs to the bloc that has the blocs of its elements below it.
void QORMfCstPRT::StoreBlocs(const QORListValQORBaseUnknown_var& elements) {
  QORICstFactory_var factory = GetFeatContainer();
  if (!factory) return;
  QORIBloc_var bloc1, bloc2, bloc3;
  QORIBloc_var root = factory->BuildBlocs(GetCstType(), elements[1], elements[2], elements[3], bloc1, bloc2, bloc3);
  if (root) root->AddCst(GetImpl());
  if (bloc1) SetBloc1(bloc1);
  if (bloc2) SetBloc2(bloc2);
  if (bloc3) StoreBloc("SetBloc3", 3, bloc3);
}

// --- Mode and build ---

void QORMfCstPRT::SetCstMode(QORUnicodeString mode) {
  TracedCall call("SetCstMode", mode);
  bool isOther = mode != GetCstMode();
  QORMfCst::SetCstMode(mode);
  QORISpecAttrAccess_var attributes = Attributes();
  attributes->SetQuality(QORKeySetMechMod::GetKeyConstraintPRTelts(attributes),
                         mode == QORCstVal_Mode_Measured ? sp_IN : sp_NEUTRAL);
  if (mode == QORCstVal_Mode_Constrained) StoreBlocs({GetElement1(), GetElement2(), GetElement3()});
  if (isOther) SetUpToDate(0);
}

int QORMfCstPRT::Update(QORIDomain_var domain) {
  TracedCall call("Update", GetImpl());
  return call.Answer(QORMfCst::Update(domain));
}

int QORMfCstPRT::Build() {
  TracedCall call("Build", GetImpl());
  if (GetCstMode() == QORCstVal_Mode_Measured) {
    if (QORIUpdateError_var errors = GetImpl()) errors->UnsetUpdateError();
    if (TypeData()->ListValueMagnitudes().Size() && !QORI2DConstraint_var(GetImpl()))
      for (const QORISpecObject_var element : GetElements())
        if (QORIMfBRep_var(element)) element->Update(nullptr);
  }
  return QORMfCst::Build();
}

void QORMfCstPRT::DumpElementsAndBlocs() const {
  DumpObjects("Element", GetElements());
  QORListValQORBaseUnknown_var blocs;
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintPRTblocs(attributes);
  for (int i = 1; i <= attributes->Size(key); ++i) blocs.Append(attributes->GetSpecObject(key, i));
  DumpObjects("Bloc", blocs);
}
