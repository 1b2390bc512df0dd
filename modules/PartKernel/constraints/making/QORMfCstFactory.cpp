#include "PartKernel/constraints/making/QORMfCstFactory.h"

#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/constraints/making/element_dimension.h"
#include "PartKernel/constraints/proposals/QORMfPossibleCst.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/features/QORMechanicalNotification.h"
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "features/startups.h"
#include "geometry/QORPlane.h"
#include "knowledge/QORICkeNaming.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORIEnumere.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"

QOR_REGISTER(QORMfCstFactory, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfCstFactory, QORICstFactory)

int QORMfCstFactory::Plan::Dimension() const { return GetCstDim(elements[0], elements[1]); }

bool QORMfCstFactory::Plan::IsMeasured() const { return mode == QORCstVal_Mode_Measured; }

bool QORMfCstFactory::Plan::IsDriving() const { return mode == QORCstVal_Mode_Constrained; }

// --- Ways to make a constraint ---

static int CountElements(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                         const QORBaseUnknown_var& element3) {
  if (!element1) return 0;
  if (!element2) return 1;
  return element3 ? 3 : 2;
}

QORICst_var QORMfCstFactory::CreateConstraint(int type, const QORBaseUnknown_var& element1,
                                              const QORBaseUnknown_var& element2, const QORICkeParm_var& value,
                                              QORUnicodeString mode) {
  TracedCall call("CreateConstraint", type, element1, element2);
  return call.Answer(Create({.type = type,
                             .count = CountElements(element1, element2, nullptr),
                             .elements = {element1, element2},
                             .parameter = value,
                             .mode = mode}));
}

QORICst_var QORMfCstFactory::CreateStdConstraint(int type, const QORBaseUnknown_var& element1,
                                                 const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3,
                                                 double value, QORUnicodeString mode) {
  TracedCall call("CreateStdConstraint", type, element1, element2);
  return call.Answer(Create({.type = type,
                             .count = CountElements(element1, element2, element3),
                             .elements = {element1, element2, element3},
                             .value = value,
                             .mode = mode}));
}

QORICst_var QORMfCstFactory::CreateStdConstraint(int type, const QORBaseUnknown_var& element1,
                                                 const QORBaseUnknown_var& element2, double value,
                                                 QORUnicodeString mode) {
  return CreateStdConstraint(type, element1, element2, nullptr, value, mode);
}

QORICst_var QORMfCstFactory::CreateStdConstraint(int type, const QORBaseUnknown_var& element1, double value,
                                                 QORUnicodeString mode) {
  TracedCall call("CreateStdConstraint", type, element1, nullptr);
  return call.Answer(Create({.type = type, .count = 1, .elements = {element1}, .value = value, .mode = mode}));
}

QORICst_var QORMfCstFactory::CreateUserConstraint(const QORBaseUnknown_var& userType,
                                                  const QORBaseUnknown_var& element1,
                                                  const QORBaseUnknown_var& element2,
                                                  const QORBaseUnknown_var& element3, double value,
                                                  QORUnicodeString mode) {
  TracedCall call("CreateUserConstraint", userType, element1, element2);
  return call.Answer(Create({.data = userType,
                             .count = CountElements(element1, element2, element3),
                             .elements = {element1, element2, element3},
                             .value = value,
                             .mode = mode}));
}

QORICst_var QORMfCstFactory::CreateUserConstraint(const QORBaseUnknown_var& userType,
                                                  const QORBaseUnknown_var& element1,
                                                  const QORBaseUnknown_var& element2,
                                                  const QORBaseUnknown_var& element3, const QORICkeParm_var& value,
                                                  QORUnicodeString mode) {
  TracedCall call("CreateUserConstraint", userType, element1, element2);
  return call.Answer(Create({.data = userType,
                             .count = CountElements(element1, element2, element3),
                             .elements = {element1, element2, element3},
                             .parameter = value,
                             .mode = mode}));
}

QORICst_var QORMfCstFactory::CreateUserConstraint(const QORBaseUnknown_var& userType,
                                                  const QORBaseUnknown_var& element1,
                                                  const QORBaseUnknown_var& element2, double value,
                                                  QORUnicodeString mode) {
  return CreateUserConstraint(userType, element1, element2, nullptr, value, mode);
}

QORICst_var QORMfCstFactory::CreateUserConstraint(const QORBaseUnknown_var& userType,
                                                  const QORBaseUnknown_var& element1,
                                                  const QORBaseUnknown_var& element2, const QORICkeParm_var& value,
                                                  QORUnicodeString mode) {
  return CreateUserConstraint(userType, element1, element2, nullptr, value, mode);
}

QORICst_var QORMfCstFactory::CreateUserConstraint(const QORBaseUnknown_var& userType,
                                                  const QORBaseUnknown_var& element1, double value,
                                                  QORUnicodeString mode) {
  TracedCall call("CreateUserConstraint", userType, element1);
  return call.Answer(Create({.data = userType, .count = 1, .elements = {element1}, .value = value, .mode = mode}));
}

QORICst_var QORMfCstFactory::CreateUserConstraint(const QORBaseUnknown_var& userType,
                                                  const QORBaseUnknown_var& element1, const QORICkeParm_var& value,
                                                  QORUnicodeString mode) {
  TracedCall call("CreateUserConstraint", userType, element1);
  return call.Answer(Create({.data = userType, .count = 1, .elements = {element1}, .parameter = value, .mode = mode}));
}

QORICst_var QORMfCstFactory::CreatePossibleConstraint(const QORMfPossibleCst* possible, QORUnicodeString mode) {
  TracedCall call("CreatePossibleConstraint");
  Plan plan{.data = possible->GetCstData(),
            .count = possible->GetElement(3)   ? 3
                     : possible->GetElement(2) ? 2
                                               : 1,
            .elements = {possible->GetElement(1), possible->GetElement(2), possible->GetElement(3)},
            .value = possible->GetDistanceOrAngle(),
            .mode = mode};
  QORICst_var constraint = BuildCst(plan);
  if (constraint) {
    QORListValQORUnicodeString names, values;
    possible->GetAttributes(names, values);
    for (int i = 1; i <= names.Size(); ++i) constraint->SetCstAttrValue(names[i], values[i], 0);
  }
  InstanciateCstEvt(constraint);
  return call.Answer(constraint);
}

QORICst_var QORMfCstFactory::Create(Plan plan) {
  QORICst_var constraint = BuildCst(plan);
  InstanciateCstEvt(constraint);
  return constraint;
}

// --- Building ---

QORIContainer_var QORMfCstFactory::GetCstContainer() const {
  TracedCall call("GetCstContainer");
  return GetImpl();
}

static QORISpecObject_var FindCstStartUp(const QORUnicodeString& name, const QORIContainer_var& container) {
  return FindStartUp(QORISpecObject::ClassName(), name, name, container);
}

QORICstData_var QORMfCstFactory::ObjectCstType(int type) const {
  TracedCall call("ObjectCstType", type);
  return call.Answer(QORICstData_var(FindCstStartUp(QORFStrCstType(type), GetCstContainer())));
}

// A type that people choose by name counts as the one that its constraints get.
static int IntCstType(const QORICstData_var& data) {
  QORISpecObject_var startUp = data->GetStartUp();
  return QORFIntCstType(startUp ? startUp->GetType() : QORUnicodeString());
}

QORICst_var QORMfCstFactory::BuildCst(Plan& plan) {
  TracedCall call("BuildCst");
  if (int reason = Refusal(plan)) {
    call.End("NULL_var (" + QORUnicodeString(std::to_string(reason)) + ")");
    return nullptr;
  }
  plan.values = CreateCkeParm(plan);
  QORICst_var constraint = InstanciateCst(plan);
  if (plan.IsMeasured()) {
    PlaceMeasured(constraint);
    QORISpecAttrAccess_var attributes = constraint;
    if (plan.values.Size()) attributes->SetQuality(QORKeySetMechMod::GetKeyConstraint_FtrList(attributes), sp_NEUTRAL);
  }
  // A parameter of the caller stays where it is.
  for (int i = plan.parameter ? 2 : 1; i <= plan.values.Size(); ++i)
    QORIDescendants_var(constraint)->AppendChild(plan.values[i]);
  return call.Answer(constraint);
}

int QORMfCstFactory::Refusal(Plan& plan) {
  if (!plan.data) {
    plan.data = ObjectCstType(plan.type);
  } else {
    plan.type = IntCstType(plan.data);
  }
  if (!plan.data || plan.count != plan.data->GetNbElements()) return 1;
  QORListValQORBaseUnknown_var elements;
  for (int i = 0; i < plan.count; ++i) {
    elements.Append(plan.elements[i]);
    QORIMechanicalFeature_var selection = QORIMfBRep_var(plan.elements[i]);
    if (selection && QORICst_var(selection->GetMechanicalFather())) return 2 + i;
  }
  int dimension = plan.Dimension();
  if (dimension == CstDimension_Mixed) return 5;
  QORCstElemValidity allowed = plan.data->ValidElements(elements, dimension);
  if (!(allowed & (plan.IsDriving() ? ConstrainedOnly : MeasuredOnly))) return plan.IsDriving() ? 6 : 7;
  if (!plan.IsDriving()) return 0;
  plan.root = BuildBlocs(plan.type, plan.elements[0], plan.elements[1], plan.elements[2], plan.blocs[0], plan.blocs[1],
                         plan.blocs[2]);
  return plan.root ? 0 : 8;
}

// What is measured belongs to the sketch or part that holds the first element.
void QORMfCstFactory::PlaceMeasured(const QORICst_var& constraint) {
  QORIMechanicalFeature_var holder = QORFFindMovable(constraint->GetElement1(), 3);
  while (holder && !QORISketch_var(holder) && !QORIPrtPart_var(holder)) holder = holder->GetMechanicalFather();
  if (QORIBloc_var bloc = holder) bloc->AddCst(constraint);
}

QORListValQORBaseUnknown_var QORMfCstFactory::CreateCkeParm(const Plan& plan) const {
  TracedCall call("CreateCkeParm");
  QORICkeParmFactory_var parameters = GetCstContainer();
  QORListValQORUnicodeString magnitudes = plan.data->ListValueMagnitudes(), names = plan.data->ListValueNames();
  QORListValQORBaseUnknown_var values;
  for (int i = 1; i <= magnitudes.Size(); ++i) {
    if (i == 1 && plan.parameter) {
      values.Append(plan.parameter);
      continue;
    }
    QORICkeParm_var value =
        magnitudes[i] == "Angle" ? parameters->MakeAngle(names[i], 0) : parameters->MakeLength(names[i], 0);
    if (i == 1) QORIParmAsStored_var(value)->Set(plan.value);
    values.Append(value);
  }
  return call.Answer(values);
}

// --- The feature ---

QORICst_var QORMfCstFactory::InstanciateCst(const Plan& plan) {
  TracedCall call("InstanciateCst");
  QORICst_var constraint = InstanciateCstSpec(plan);
  if (!constraint) qor::Raise(new QORMfErrInternalError("no start-up of constraints"));
  InstanciateCstAttr(constraint, plan);
  InstanciateCstElems(constraint, plan);
  LinkCst(constraint, plan);
  LinkElems(constraint, plan);
  return call.Answer(constraint);
}

QORICst_var QORMfCstFactory::InstanciateCstSpec(const Plan& plan) const {
  TracedCall call("InstanciateCstSpec");
  const QORUnicodeString& name = plan.Dimension() == CstDimension_Sketch ? MfConstraintDYS : MfConstraintPRT;
  QORISpecObject_var startUp = FindCstStartUp(name, GetCstContainer());
  return call.Answer(QORICst_var(startUp ? qor::Take(startUp->Instanciate("", GetCstContainer(), 0)) : nullptr));
}

// An enumerated parameter below the constraint, empty when the catalog lacks its type.
static QORICkeParm_var AddEnum(const QORICst_var& constraint, const QORUnicodeString& type,
                               const QORUnicodeString& name) {
  QORIContainer_var container = QORISpecObject_var(constraint)->GetFeatContainer();
  QORIEnumere_var values = FindCstStartUp(type, container);
  if (!values) return nullptr;
  QORICkeParm_var parameter = QORICkeParmFactory_var(container)->MakeEnum(values, name);
  QORIDescendants_var(constraint)->AppendChild(parameter);
  return parameter;
}

static void AppendToList(const QORISpecObject_var& constraint, const QORUnicodeString& list,
                         const QORBaseUnknown_var& value) {
  QORISpecAttrAccess_var attributes = constraint;
  constraint->AddAttribute(list, tk_list, tk_specobject, sp_NEUTRAL);  // most constraints have it already
  attributes->Append(attributes->GetKey(list), value);
}

void QORMfCstFactory::InstanciateCstAttr(const QORICst_var& constraint, const Plan& plan) const {
  TracedCall call("InstanciateCstAttr");
  QORISpecObject_var feature = constraint;
  QORISpecAttrAccess_var attributes = constraint;
  attributes->SetSpecObject(QORKeySetMechMod::GetKeyConstraintftype(attributes), plan.data);
  if (QORICkeParm_var mode = AddEnum(constraint, QORCstAttr_Mode, "mode")) {
    mode->PutText(plan.mode);
    attributes->SetSpecObject(QORKeySetMechMod::GetKeyConstraintmode(attributes), mode);
  }
  QORICkeParm_var activity = QORICkeParmFactory_var(feature->GetFeatContainer())->MakeBoolean(MaActivity, QORCke::True);
  attributes->SetSpecObject(QORKeySetMechMod::GetKeyConstraintActivity(attributes), activity);
  QORIDescendants_var(constraint)->AppendChild(activity);

  QORICstData_var type = constraint->GetCstObjectType();
  for (auto& name : type->ListAttributes(KindOfElement(plan.elements[0]), KindOfElement(plan.elements[1])))
    if (QORICkeParm_var parameter = AddEnum(constraint, name, name))
      QORFSilentSetSpecObject(feature->AddAttribute(name, tk_specobject, sp_NEUTRAL), parameter);

  for (const QORICkeParm_var value : plan.values) {
    AppendToList(feature, "values", value);
    QORICkeNaming_var naming = plan.IsMeasured() ? constraint : nullptr;
    if (naming) value->SetNaming(naming, QORCke::True);
  }
  // A value of the caller is no child of the constraint, which must be solved again when it changes.
  if (plan.IsDriving() && plan.values.Size())
    attributes->SetQuality(QORKeySetMechMod::GetKeyConstraintvalues(attributes), sp_IN);
}

// A constraint holds only together what lies in its own part.
static bool LiesWith(const QORISpecObject_var& constraint, const QORISpecObject_var& movable) {
  return movable && movable->GetFeatContainer() == constraint->GetFeatContainer();
}

void QORMfCstFactory::InstanciateCstElems(const QORICst_var& constraint, const Plan& plan) const {
  TracedCall call("InstanciateCstElems");
  QORISpecObject_var feature = constraint;
  QORISpecAttrAccess_var attributes = constraint;
  QORISpecAttrKey* elements = QORKeySetMechMod::GetKeyConstraintPRTelts(attributes);
  if (plan.IsMeasured()) attributes->SetQuality(elements, sp_IN);  // what is measured is computed from its elements
  bool inContainer = true;
  for (int i = 0; i < plan.count; ++i) {
    attributes->Append(elements, plan.elements[i]);
    inContainer = inContainer && LiesWith(constraint, QORFFindMovable(plan.elements[i], plan.Dimension()));
  }
  for (auto& bloc : plan.blocs)
    if (bloc) AppendToList(feature, "blocs", bloc);
  if (inContainer && plan.root) plan.root->AddCst(constraint);
}

// The constraint comes under the deepest feature that holds all that it moves.
void QORMfCstFactory::LinkCst(const QORICst_var& constraint, const Plan& plan) {
  TracedCall call("LinkCst", constraint);
  if (!QORIMechanicalFeature_var(plan.elements[0])) return;
  QORIMechanicalFeature_var father;
  for (int i = 0; i < 3 && QORIMechanicalFeature_var(plan.elements[i]); ++i) {
    QORIMechanicalFeature_var movable = QORFFindMovable(plan.elements[i], plan.Dimension());
    if (!movable && !QORIMechanicalFeature_var(plan.elements[1]))
      qor::Raise(new QORMfErrInternalError("Movable feature not found"));
    if (!LiesWith(constraint, movable)) return;
    father = i ? QORFFindRootFather(father, movable) : movable;
  }
  if (!QORIMechanicalFeature_var(plan.elements[1])) father = father->GetMechanicalFather();
  if (father) QORIMechanicalFeature_var(constraint)->ChangeMechanicalFather(father);
}

// A selected face or edge belongs to its constraint and goes with it.
void QORMfCstFactory::LinkElems(const QORICst_var& constraint, const Plan& plan) {
  TracedCall call("LinkElems", constraint);
  for (auto& element : plan.elements)
    if (QORIMfBRep_var(element)) QORIMechanicalFeature_var(element)->ChangeMechanicalFather(constraint);
}

// --- Telling others ---

static bool IsSketchPlane(const QORBaseUnknown_var& element) {
  return QORPlane_var(element) && QORI2DWFGeometry_var(element);
}

static bool IsAnnounced(const QORICst_var& constraint) {
  int type = constraint->GetCstType();
  if (type == CstType_DistanceDirected || type == CstType_AngleInternal) return false;
  if (type != CstType_On) return true;
  QORBaseUnknown_var element1, element2, element3;
  constraint->GetElements(element1, element2, element3);
  return !IsSketchPlane(element1) && !IsSketchPlane(element2);
}

void QORMfCstFactory::InstanciateCstEvt(const QORICst_var& constraint) const {
  TracedCall call("InstanciateCstEvt", constraint);
  if (!constraint) return;
  constraint->Subscribe();
  if (!IsAnnounced(constraint)) return;
  QORIMechanicalEvents_var events = QORISpecObject_var(constraint)->GetFeatContainer();
  if (!events) return;
  QORMechanicalNotification created(constraint);
  QORCallbackManager* manager = events->GetCallbackManager();
  manager->DispatchCallbacks(events->GetCreateCstEventName(), &created, manager);
}
