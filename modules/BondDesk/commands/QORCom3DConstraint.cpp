#include "BondDesk/commands/QORCom3DConstraint.h"

#include <algorithm>

#include "BondDesk/services/constraint_services.h"
#include "BondDesk/services/possible_constraints.h"
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/selection/element_comparison.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "commands/workshops/factory.h"
#include "features/startups.h"
#include "neighbours/sketch/feature/QORSktEditorToolbox.h"
#include "panels/QORDialog.h"

QOR_COMMAND(QORCom3DConstraint)

QORCom3DConstraint::QORCom3DConstraint() : QORComGenericConstraint("3DConstraint", QORCommandExclusive) {}

QORCom3DConstraint::~QORCom3DConstraint() { DeleteProposals(_PossibleCsts); }

// Elements for which nothing was possible leave nothing behind.
int QORCom3DConstraint::Cancel(QORCommand* from, QORNotification* notification) {
  if (!_UndoAtEnd)
    for (QORFeatureAgent* agent : {_Element1, _Element2})
      if (agent && agent->FeaturizedElement(agent->GetValue())) DeleteUnusedSelection(agent->GetElementValue());
  int status = QORComGenericConstraint::Cancel(from, notification);
  DeleteProposals(_PossibleCsts);
  return status;
}

const char* QORCom3DConstraint::GetResourceClass(int level) {
  return level == 0 ? "QORCom3DConstraint" : QORStateCommand::GetResourceClass(level - 1);
}

// ---- what can be picked

void QORCom3DConstraint::Initialize() {
  Trace("Initialize");
  QORBaseUnknown_var active;
  QORSktEditorToolbox::GetUIActiveObject(QORIPrtPart::ClassId(), active);
  _Part = active;
  if (QORISpecObject_var part = active) {
    QORIContainer_var container = part->GetFeatContainer();
    _Factory = container;
    _Analyse = container;
    _CstTypeCount = CstUI_ListOfCstObjectType(container, _CstTypes);
  }
  auto agent = [&](const char* suffix) {
    return new QORFeatureImportAgent(GetName() + suffix, nullptr, 0, MfFunctionalFeaturization | MfTemporaryBody,
                                     nullptr, 0);
  };
  _Element1 = agent("_Element1");
  _Element2 = agent("_Element2");
  _SymElem = agent("_SymElem");
  _MidPt = agent("_MidPt");
}

void QORCom3DConstraint::ConfigureBehavior() {
  Trace("ConfigureBehavior");
  SetBehavior(0x40);
  const std::vector<const char*> elements = {"QORIMfPoint", "QORPoint",    "QORIMfLine", "QORLine",
                                             "QORIREdge",   "QORIMfPlane", "QORPlane",   "QORIRSur"};
  _Element1->SetOrderedTypeList(elements);
  _Element2->SetOrderedTypeList(elements);
  for (const char* type : {"QORIMfLine", "QORLine", "QORIREdge", "QORIMfPlane", "QORPlane", "QORIRSur"})
    _SymElem->AddElementType(type);
  _MidPt->SetOrderedTypeList({"QORPoint", "QORIMfPoint"});
  ConfigureAgents();
  _ElemCtx->AddElementType("QORIGeometricalElement");
}

// What was picked before is a feature already, the candidate is still the selected face, edge or vertex. And nothing
// ties two elements that both belong to other parts.
unsigned char QORCom3DConstraint::IsNotSameElement(QORDialogAgent* given, void*) {
  auto* agent = dynamic_cast<QORFeatureImportAgent*>(given);
  if (!agent) return 1;
  bool imported = agent->ElementToBeImported();
  for (QORFeatureAgent* former : {_Element1, _Element2}) {
    if (former == agent || !former->GetValue()) continue;
    if (imported && former->ElementInContext(former->GetValue())) {
      Trace("IsNotSameElement", "No constraint between element to be imported");
      return 0;
    }
    if (!imported && AreElementsEqual(agent->GetElementValue(), former->GetElementValue())) return 0;
  }
  return 1;
}

// ---- what is possible

bool QORCom3DConstraint::Analyse(const Elements& elements, QORListPtrQORMfPossibleCst& found) {
  return !_Analyse || ProposeConstraints(_Analyse, elements.first, elements.second, elements.third, _CstTypes, found);
}

bool QORCom3DConstraint::IsConstrainedAlready(int type, const Elements& elements) const {
  QORIBloc_var bloc = elements.first;
  if (!bloc) bloc = elements.second;
  if (!bloc) return false;
  QORListValQORBaseUnknown_var outside, constraints;
  if (elements.third)
    constraints = bloc->GetCstsOnElement(QORCstVal_Mode_Constrained, 3, outside, elements.second);
  else if (elements.second)
    constraints = bloc->GetCstsOnElement(QORCstVal_Mode_Constrained, 2, outside, elements.second);
  else
    constraints = bloc->GetCstsOnElement(1, outside, nullptr);
  return std::any_of(constraints.begin(), constraints.end(),
                     [&](const QORICst_var constraint) { return constraint && constraint->GetCstType() == type; });
}

// The new constraint shares no selections with the one that it will replace. The order of the analysis decides between
// several that hold; one with a value comes before those without.
int QORCom3DConstraint::FindPossibleCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                        const QORBaseUnknown_var& element3) {
  Trace("FindPossibleCst");
  DeleteProposals(_PossibleCsts);
  Elements elements{element1, element2, element3};
  if (_Cst) {
    elements.first = CstUI_BRepDuplicator(element1);
    if (element3) elements.second = CstUI_BRepDuplicator(element2);
  }
  const bool isAnalysed = Analyse(elements, _PossibleCsts);
  for (int i = 1; i <= _PossibleCsts.Size(); ++i) {
    const QORMfPossibleCst& possible = *_PossibleCsts[i];
    if (possible.GetStatus() != CstStatus_True || !(element3 || HaveValue(possible.GetCstData()))) continue;
    if (!IsConstrainedAlready(TypeOfConstraints(possible.GetCstData()), elements)) return i;
    if (element2) RefuseRepetition();
    break;
  }
  // Else a second element is still to come, or the first one keeps a constraint of its own.
  if (!isAnalysed || (element2 && !_Cst && !_ImportFailed)) WhenImportFailed(0);
  if (elements.first != element1) DeleteUnusedSelection(elements.first);
  if (elements.second != element2) DeleteUnusedSelection(elements.second);
  return 0;
}

bool QORCom3DConstraint::CanDrive(int type, const Elements& elements) const {
  return CanDriveElements(_Analyse, type, elements.first, elements.second, elements.third);
}

QORUnicodeString QORCom3DConstraint::ChooseMode(int type, const Elements& elements) const {
  return CanDrive(type, elements) ? QORCstVal_Mode_Constrained : QORCstVal_Mode_Measured;
}

unsigned char QORCom3DConstraint::CreateCst(int index) {
  Trace("CreateCst");
  if (index == 0 || !_Factory) return 0;
  const QORMfPossibleCst& possible = *_PossibleCsts[index];
  Elements elements{possible.GetElement(1), possible.GetElement(2), possible.GetElement(3)};
  _Cst = _Factory->CreatePossibleConstraint(&possible, ChooseMode(TypeOfConstraints(possible.GetCstData()), elements));
  return bool(_Cst);
}

unsigned char QORCom3DConstraint::CreateMonoParCst() {
  Trace("CreateMonoParCst");
  if (_Element1->ElementInContext(_Element1->GetValue())) return 0;
  return CreateCst(FindPossibleCst(_Element1->GetElementValue(), nullptr, nullptr));
}

unsigned char QORCom3DConstraint::CreateBiParCst() {
  Trace("CreateBiParCst");
  return CreateCst(FindPossibleCst(_Element1->GetElementValue(), _Element2->GetElementValue(), nullptr));
}

void QORCom3DConstraint::Update(const QORISpecObject_var& feature) {
  Trace("Update");
  new QORPrtUpdateCom(feature, 1, 1, 0, QORPrtUpdateCom::RunsAtOnce);
}

// The mouse moves in the plane of the dimension.
unsigned char QORCom3DConstraint::StartCstPos(void* data) {
  QORComGenericConstraint::StartCstPos(data);
  QORIDimCst_var dimension = _Cst;
  if (!dimension) return 1;
  QORDimMath geometry;
  QORCstDimType::GetCstDimType(dimension)->GetRawPosition(dimension, geometry);
  SetPositionPlane(QORMathPlane(geometry.centre, geometry.axis));
  return 1;
}

// ---- contextual menus

unsigned char QORCom3DConstraint::SetElemOption(void*) {
  Trace("SetElemOption");
  _MenuAgent = _ElemCtx;
  QORBaseUnknown_var element = _ElemCtx->GetElementValue();
  auto* menu = dynamic_cast<QORDialog*>(_ElemCtx->GetContextualMenu());
  if (!element || !menu) return 0;
  SetTexts(menu);
  QORIBloc_var bloc = element;
  QORISpecObject_var feature = element;
  if (QORIGeometricalElement_var(element) && feature && feature->GetFather() != _Part) {
    Trace("SetElemOption", "Invalid geometrical element");
    bloc = nullptr;
  }
  if (!bloc) return 1;

  QORListValQORBaseUnknown_var outside;
  for (const QORICst_var constraint : bloc->GetCstsOnElement(1, outside, nullptr))
    if (constraint && constraint->GetCstType() == CstType_Reference) {
      auto* unfix = new QORChangeCstData(constraint, QORCstVal_Type_Reference);
      unfix->SetElement1(element);
      AddItem(menu, QORFStringBlocFix(Unfixed), &QORComGenericConstraint::ApplyFixUnfix, unfix);
      return 1;
    }
  if (_Analyse->CanCreateDrivingCst(CstType_Reference, element, nullptr, nullptr) == 1) {
    auto* fix = new QORChangeCstData(nullptr, QORCstVal_Type_Reference);
    fix->SetElement1(element);
    AddItem(menu, QORFStringBlocFix(Fixed), &QORComGenericConstraint::ApplyFixUnfix, fix);
  }
  return 1;
}

unsigned char QORCom3DConstraint::SetCstOption(void*) {
  Trace("SetCstOption");
  QORDialog* menu = nullptr;
  QORICst_var constraint = FindMenuConstraint(menu);
  if (!constraint || !menu) return 0;
  SetTexts(menu);
  Elements elements{constraint->GetElement1(), constraint->GetElement2(), constraint->GetElement3()};
  if (constraint->GetValue()) AddModeItem(menu, constraint, elements);
  if (constraint->GetCstType() == CstType_Radius) AddRadiusItem(menu, constraint);
  if (elements.second) AddTypeItems(menu, constraint, elements);
  AddPositionItem(menu);
  if (_MenuAgent == _CstCtx) AddDeleteItem(menu, new QORChangeCstData(constraint, QORCstVal_Type_Reference));
  return 1;
}

void QORCom3DConstraint::AddModeItem(QORDialog* menu, const QORICst_var& constraint, const Elements& elements) {
  bool drives = constraint->GetCstMode() == QORCstVal_Mode_Constrained;
  if (!drives && !CanDrive(constraint->GetCstType(), elements)) return;
  QORUnicodeString mode = drives ? QORCstVal_Mode_Measured : QORCstVal_Mode_Constrained;
  auto* data = new QORChangeCstData(constraint);
  data->SetCstMode(mode);
  AddSeparator(menu, "Mode Separator Item");
  AddItem(menu, QORFStringCstMode(mode), &QORComGenericConstraint::ApplyChangeCst, data);
}

void QORCom3DConstraint::AddTypeItems(QORDialog* menu, const QORICst_var& constraint, const Elements& elements) {
  QORListPtrQORMfPossibleCst all;
  Analyse(elements, all);
  if (all.Size()) AddSeparator(menu, "Type Separator Item");
  std::vector<int> offered = {constraint->GetCstType()};
  for (int i = all.Size(); i >= 1; --i) {
    const QORMfPossibleCst& possible = *all[i];
    int type = TypeOfConstraints(possible.GetCstData());
    if (std::ranges::find(offered, type) != offered.end()) continue;
    if (!IsTrueOrFalse(possible)) continue;
    if (HaveValue(possible.GetCstData()) ? possible.GetDistanceOrAngle() <= 0 : !CanDrive(type, elements)) continue;
    offered.push_back(type);
    auto* data = new QORChangeCstData(constraint, new QORMfPossibleCst(possible));
    data->SetCstType(QORFStrCstType(type));
    AddItem(menu, QORFStringCstType(type), &QORComGenericConstraint::ApplyChangeCst, data);
  }
  DeleteProposals(all);
}

// ---- what the items do

void QORCom3DConstraint::FixElement(QORCommand*, QORNotification*, void* given) {
  Trace("FixElement");
  auto* data = static_cast<QORChangeCstData*>(given);
  if (!data || !(data->GetCstType() == QORCstVal_Type_Reference)) return;
  if (QORICst_var constraint = data->GetCst()) {
    DeleteCst(constraint);
    data->SetCst(nullptr);
    Update(data->GetElement1());
    NoUndoAtEnd();
    return;
  }
  QORICst_var fixed = _Factory->CreateUserConstraint(CstUI_ObjectCstType(_Factory, CstType_Reference),
                                                     data->GetElement1(), 0.0, QORCstVal_Mode_Constrained);
  if (!fixed) return;
  data->SetCst(fixed);
  Update(fixed);
  NoUndoAtEnd();
}

void QORCom3DConstraint::ChangeCst(QORCommand*, QORNotification*, void* given) {
  ChangeFromMenu(given, [this](const QORICst_var& constraint, QORChangeCstData& data) -> QORICst_var {
    if (QORUnicodeString mode = data.GetCstMode(); !mode.IsEmpty()) {
      constraint->SetCstMode(mode);
      LogChange(constraint, QORCstAttr_Mode, mode);
      Update(constraint);
      return constraint;
    }
    if (data.GetPossibleCst()) return ChangeType(constraint, data);
    QORUnicodeString attribute, value;
    data.GetAttrData(attribute, value);
    constraint->SetCstAttrValue(attribute, value, 1);
    LogChange(constraint, attribute, value);
    Update(constraint);
    return constraint;
  });
}

QORICst_var QORCom3DConstraint::ChangeType(const QORICst_var& constraint, QORChangeCstData& data) {
  QORUnicodeString former = constraint->GetCstMode();
  if (former == QORCstVal_Mode_Constrained) constraint->SetCstMode(QORCstVal_Mode_Measured);
  Elements elements;
  data.GetElements(elements.first, elements.second, elements.third);
  for (QORBaseUnknown_var* element : {&elements.first, &elements.second, &elements.third})
    if (*element) *element = CstUI_BRepDuplicator(*element);
  data.SetElements(elements.first, elements.second, elements.third);
  QORICst_var changed = _Factory->CreatePossibleConstraint(data.GetPossibleCst(),
                                                           ChooseMode(QORFIntCstType(data.GetCstType()), elements));
  if (!changed) {
    for (const QORBaseUnknown_var& element : {elements.first, elements.second, elements.third})
      DeleteUnusedSelection(element);
    constraint->SetCstMode(former);
    return nullptr;
  }
  DeleteCst(constraint);
  Update(changed);
  return changed;
}
