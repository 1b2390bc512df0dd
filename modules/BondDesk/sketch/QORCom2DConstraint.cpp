#include "BondDesk/sketch/QORCom2DConstraint.h"

#include <algorithm>
#include <cmath>

#include "BondDesk/services/sketch_constraints.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "commands/workshops/factory.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeNaming.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "knowledge/outside/sketch_plane.h"
#include "neighbours/sketch/feature/QORSktEditorToolbox.h"
#include "panels/QORDialog.h"
#include "system/errors.h"

QOR_COMMAND(QORCom2DConstraint)

QORCom2DConstraint::QORCom2DConstraint(const QORString& name) : QORComGenericConstraint(name, QORCommandExclusive) {}

int QORCom2DConstraint::Activate(QORCommand* from, QORNotification* notification) {
  return QORComGenericConstraint::Activate(from, notification);
}

int QORCom2DConstraint::Cancel(QORCommand* from, QORNotification* notification) {
  int status = QORComGenericConstraint::Cancel(from, notification);
  if (_Sketch) _Sketch->RecordEdition();
  return status;
}

void QORCom2DConstraint::SaveEdition() {
  Trace("SaveEdition");
  if (_Sketch) _Sketch->RecordEdition();
}

const char* QORCom2DConstraint::GetResourceClass(int level) {
  return level == 0 ? "QORCom2DConstraint" : QORStateCommand::GetResourceClass(level - 1);
}

// ---- what can be picked

void QORCom2DConstraint::Initialize() {
  Trace("Initialize");
  QORBaseUnknown_var active;
  if (QORSktEditorToolbox::GetActiveSketchForm(QORISketch::ClassId(), active) == S_OK) {
    _Sketch = active;
    _Drawing = active;
    _Factory = active;
    _Analysis = active;
    _SketchPlane = qor::PlaneOf(_Sketch);
  } else {
    Trace("Initialize", "      FATAL ERROR: QORSktEditorToolbox::GetActiveSketchForm failed");
    RequestDelayedDestruction();
  }
  auto agent = [&](const char* suffix) {
    return new QOR2DImportAgent(_Sketch, GetName() + suffix, nullptr, 0, MfNoFeaturization, nullptr);
  };
  _Element1 = agent("_Element1");
  _Element2 = agent("_Element2");
  auto* axis = agent("_SymElem");
  axis->TakeWhat([this](auto& element) { return IsPairFor(QOR2DCstType_Symmetry, element); });
  _SymElem = axis;
  _MidPt = agent("_MidPt");
}

void QORCom2DConstraint::ConfigureBehavior() {
  Trace("ConfigureBehavior");
  SetBehavior(0x40);
  const std::vector<const char*> elements = {"QORI2DLine",  "QORI2DPoint", "QORI2DCurve", "QORIMfPoint",
                                             "QORPoint",    "QORIMfLine",  "QORLine",     "QORIREdge",
                                             "QORIMfPlane", "QORPlane",    "QORIRSur",    "QORGeometry"};
  _Element1->SetOrderedTypeList(elements);
  _Element2->SetOrderedTypeList(elements);
  _SymElem->SetOrderedTypeList({"QORI2DLine", "QORIMfLine", "QORLine", "QORIMfPlane", "QORPlane"});
  _MidPt->SetOrderedTypeList({"QORI2DPoint", "QORIMfPoint", "QORPoint"});
  ConfigureAgents();
  for (const char* type : {"QORI2DPoint", "QORI2DLine", "QORI2DCircle"}) _ElemCtx->AddElementType(type);
  SetPositionPlane(_SketchPlane);
}

bool QORCom2DConstraint::IsNewElement(QORDialogAgent* given) const {
  auto* agent = dynamic_cast<QORFeatureImportAgent*>(given);
  if (!agent) return true;
  for (QORFeatureAgent* former : {_Element1, _Element2}) {
    if (former == agent || !former->GetValue()) continue;
    if (agent->ElementToBeImported() && former->ElementInContext(former->GetValue())) {
      Trace("IsNotSameElement", "   No constraint between elements to be imported");
      return false;
    }
    if (QORBaseUnknown_var(agent->GetElementValue()) == former->GetElementValue()) {
      Trace("IsNotSameElement", "   No constraint between identical elements");
      return false;
    }
  }
  return true;
}

unsigned char QORCom2DConstraint::IsNotSameElement(QORDialogAgent* agent, void*) { return IsNewElement(agent); }

// ---- sets that a third element can join

static QORBaseUnknown_var ElementOf(QORFeatureAgent* agent) {
  return agent && agent->GetValue() ? agent->GetElementValue() : nullptr;
}

// Directions of the axis count as lines, and its origin as a point.
static std::string ClassOf(const QORBaseUnknown_var& element) {
  if (QORI2DImportedGeometry_var(element)) return "Imported3DGeometry";
  std::string name = element ? element->GetImpl()->IsA() : "";
  if (name == "2DAxis_HDirection" || name == "2DAxis_VDirection") return "2DLine";
  return name == "2DAxis_Origin" ? "2DPoint" : name;
}

bool QORCom2DConstraint::HaveUsableElements() {
  int error = _Element1->AgentError();
  if (!error) error = _Element2->AgentError();
  if (error) WhenImportFailed(error);
  return !error;
}

bool QORCom2DConstraint::IsPairFor(int type, const QORBaseUnknown_var& third) const {
  int allowed = 0;
  QORI2DConstraint_var existing;
  return _Analysis &&
         _Analysis->CheckDefinition(ElementOf(_Element1), ElementOf(_Element2), third, type, allowed, existing) ==
             S_OK &&
         (allowed || existing);
}

unsigned char QORCom2DConstraint::IsASymmetricableSet(void*) {
  if (!HaveUsableElements()) return 0;
  QORBaseUnknown_var first = ElementOf(_Element1), second = ElementOf(_Element2);
  std::string class1 = ClassOf(first), class2 = ClassOf(second);
  if (!first || !second || !_Sketch) return 0;
  if (class1 == class2) return 1;
  if (class1 != "Imported3DGeometry" && class2 != "Imported3DGeometry") return 0;
  QORBaseUnknown_var h = _Sketch->GetAxis()->GetHDirection(), v = _Sketch->GetAxis()->GetVDirection();
  auto isNeither = [&](const QORBaseUnknown_var& direction) { return !(first == direction) && !(second == direction); };
  if (isNeither(v)) {
    Trace("IsASymmetricableSet", "used (vDir).");
    return IsPairFor(QOR2DCstType_Symmetry, v);
  }
  if (!isNeither(h)) return 0;
  Trace("IsASymmetricableSet", "used (hDir).");
  return IsPairFor(QOR2DCstType_Symmetry, h);
}

unsigned char QORCom2DConstraint::IsAMiddlePointSet(void*) {
  if (!HaveUsableElements()) return 0;
  QORBaseUnknown_var first = ElementOf(_Element1), second = ElementOf(_Element2);
  std::string class1 = ClassOf(first), class2 = ClassOf(second);
  if (!first || !second || !_Sketch) return 0;
  if (class1 == class2 && (class1 == "2DPoint" || class1 == "2DLine")) return 1;
  if (class1 != "Imported3DGeometry" && class2 != "Imported3DGeometry") return 0;
  QORBaseUnknown_var origin = _Sketch->GetAxis()->GetOrigin();
  return !(first == origin) && !(second == origin) && IsPairFor(QOR2DCstType_EquidistantPoint, origin);
}

// ---- making constraints

QORRawCollint QORCom2DConstraint::ListTypes(const Elements& elements) const {
  QORRawCollint types;
  if (_Analysis) _Analysis->ListPossibleTypes(elements.first, elements.second, elements.third, types);
  return types;
}

unsigned char QORCom2DConstraint::CreateMonoParCst() {
  Trace("CreateMonoParCst");
  QORRawCollint types = ListTypes({ElementOf(_Element1), nullptr, nullptr});
  int best = types.First();
  bool isSize = best == QOR2DCstType_Length || best == QOR2DCstType_Radius || best == QOR2DCstType_MajorRadius ||
                best == QOR2DCstType_MinorRadius;
  return isSize ? CreateCst(best, _Element1) : 0;
}

unsigned char QORCom2DConstraint::CreateBiParCst() {
  Trace("CreateBiParCst");
  QORRawCollint types = ListTypes({ElementOf(_Element1), ElementOf(_Element2), nullptr});
  return types.Size() ? CreateCst(types[1], _Element1, _Element2) : 0;
}

unsigned char QORCom2DConstraint::CreateSymmetryCst() {
  Trace("CreateSymmetryCst");
  return CreateCst(QOR2DCstType_Symmetry, _Element1, _Element2, _SymElem);
}

unsigned char QORCom2DConstraint::CreateMiddlePointCst() {
  Trace("CreateMiddlePointCst");
  return CreateCst(QOR2DCstType_EquidistantPoint, _Element1, _Element2, _MidPt);
}

int QORCom2DConstraint::ComputeReferenceMode(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                                             const QORI2DWFGeometry_var& element3) {
  return CstUI_ComputeReferenceMode(element1, element2, element3);
}

// The direction in which a length or distance is measured counts as one element more.
static QORListValQORBaseUnknown_var ListDriving(const QORIBloc_var& bloc, const QORBaseUnknown_var& second, int count) {
  QORListValQORBaseUnknown_var outside, driving;
  if (!bloc) return driving;
  driving = bloc->GetCstsOnElement(QORCstVal_Mode_Constrained, count, outside, second);
  if (count == 3) return driving;
  int directed = count == 1 ? QOR2DCstType_Length : QOR2DCstType_Distance;
  for (const QORI2DConstraint_var constraint :
       bloc->GetCstsOnElement(QORCstVal_Mode_Constrained, count + 1, outside, second))
    if (constraint && constraint->GetType2D() == directed) driving.AppendOnce(constraint);
  return driving;
}

// What drives the elements already may leave room for a second length or distance, along another direction. In all
// other cases a further dimension only measures.
int QORCom2DConstraint::ChooseMode(int type, const Elements& elements) {
  int reference = ComputeReferenceMode(elements.first, elements.second, elements.third);
  int count = elements.third ? 3 : elements.second ? 2 : 1, sameType = 0, dimensions = 0;
  for (const QORICst_var constraint : ListDriving(elements.first, elements.second, count)) {
    if (!constraint || !constraint->GetValue()) continue;
    if (elements.third && !(constraint->GetElement3() == elements.third)) continue;
    QORI2DConstraint_var drawn = constraint;
    ++dimensions;
    sameType += drawn && drawn->GetType2D() == type;
  }
  int allowed = 0;
  QORI2DConstraint_var existing;
  if (!dimensions || !_Analysis ||
      _Analysis->CheckDefinition(elements.first, elements.second, elements.third, type, allowed, existing) != S_OK)
    return reference;
  Trace("CreateCst", allowed ? "can be created" : "cannot be created");
  if (!existing || sameType < dimensions) {
    Trace("CreateCst", "      Conflicting constraint type: Reference mode");
    return 1;
  }
  if (type != QOR2DCstType_Length && type != QOR2DCstType_Distance) {
    Trace("CreateCst", "      No possible mesure direction: Reference mode");
    return 1;
  }
  return sameType >= 2 ? 1 : reference;
}

// Whether another length or distance of the same elements drives them in the same direction.
bool QORCom2DConstraint::RunsAlongAnother() const {
  QORI2DConstraint_var drawn = _Cst;
  const int type = drawn && _Cst->GetCstMode() == QORCstVal_Mode_Constrained ? drawn->GetType2D() : QOR2DCstType_None;
  const bool isLength = type == QOR2DCstType_Length;
  if (!isLength && type != QOR2DCstType_Distance) return false;
  auto directionOf = [&](const QORICst_var& cst) { return isLength ? cst->GetElement2() : cst->GetElement3(); };
  const QORBaseUnknown_var second = isLength ? NULL_var : _Cst->GetElement2(), direction = directionOf(_Cst);
  for (const QORICst_var other : ListDriving(_Cst->GetElement1(), second, isLength ? 1 : 2)) {
    if (!other || other == _Cst || QORI2DConstraint_var(other)->GetType2D() != type) continue;
    const QORBaseUnknown_var its = directionOf(other);
    // The shortest way is as long as that along an axis only where it runs along that.
    const bool isAsLong = std::abs(other->GetRealValue() - _Cst->GetRealValue()) < 1e-6;
    if (its == direction || ((!its || !direction) && isAsLong)) return true;
  }
  return false;
}

// People choose the direction until the dimension is placed. Where another one runs the same way, it only measures.
unsigned char QORCom2DConstraint::EndCstPos(void* data) {
  QORComGenericConstraint::EndCstPos(data);
  if (RunsAlongAnother()) _Cst->SetCstMode(QORCstVal_Mode_Measured);
  return 1;
}

unsigned char QORCom2DConstraint::CreateCst(int type, QORFeatureAgent* agent1, QORFeatureAgent* agent2,
                                            QORFeatureAgent* agent3) {
  Trace("CreateCst", Str2DCstType(type).ConvertToChar());
  if (!_Factory) return 0;
  QORBaseUnknown_var elements[3];
  double places[3][2] = {};
  const double* points[3] = {};
  int count = 0;
  for (QORFeatureAgent* agent : {agent1, agent2, agent3}) {
    if (!agent || !agent->GetValue()) continue;
    elements[count] = ElementOf(agent);
    auto* pick = dynamic_cast<QOR2DImportAgent*>(agent);
    if (pick && pick->SelectionPointOnSketch(places[count])) points[count] = places[count];
    ++count;
  }
  int allowed = 0;
  QORI2DConstraint_var existing;
  if (_Analysis) _Analysis->CheckDefinition(elements[0], elements[1], elements[2], type, allowed, existing);
  if (existing && !allowed) return RefuseRepetition();
  int reference = ChooseMode(type, {elements[0], elements[1], elements[2]});
  QORI2DConstraint_var made = _Factory->CreateConstraint(elements[0], points[0], elements[1], points[1], elements[2],
                                                         points[2], nullptr, type, reference, 1);
  if (!made) return 0;
  _Cst = made;
  ShowDiameterOfCircle(_Cst, type, elements[0]);
  return 1;
}

void QORCom2DConstraint::DeleteCst(const QORICst_var& constraint) {
  QORComGenericConstraint::DeleteCst(constraint);
  if (_Sketch) _Sketch->Reevaluate();
}

// ---- contextual menus

unsigned char QORCom2DConstraint::SetElemOption(void*) {
  Trace("SetElemOption");
  _MenuAgent = _ElemCtx;
  QORI2DWFGeometry_var element = QORBaseUnknown_var(_ElemCtx->GetElementValue());
  auto* menu = dynamic_cast<QORDialog*>(_ElemCtx->GetContextualMenu());
  if (!element || !menu) return 0;
  SetTexts(menu);
  QORI2DProperties_var properties = element;
  if (properties && properties->GetElementType() & (EltType_NOMODIFY | EltType_PHANTOM)) return 1;

  QORICst_var fixing;
  QORIBloc_var bloc = element;
  QORListValQORBaseUnknown_var outside, constraints;
  if (bloc) constraints = bloc->GetCstsOnElement(1, outside, nullptr);
  for (const QORICst_var constraint : constraints)
    if (!fixing && constraint && constraint->GetCstType() == CstType_Reference) fixing = constraint;
  auto* data = new QORChangeCstData(fixing, QOR2DCstType_Reference);
  data->SetElement1(element);
  AddItem(menu, QORFStringBlocFix(fixing ? Unfixed : Fixed), &QORComGenericConstraint::ApplyFixUnfix, data);
  return 1;
}

unsigned char QORCom2DConstraint::SetCstOption(void*) {
  Trace("SetCstOption");
  QORDialog* menu = nullptr;
  QORICst_var constraint = FindMenuConstraint(menu);
  QORI2DConstraint_var drawn = constraint;
  if (!drawn || !menu) return 0;
  SetTexts(menu);
  Elements elements;
  constraint->GetElements(elements.first, elements.second, elements.third);
  int type = drawn->GetType2D();
  if (constraint->GetValue()) AddModeItem(menu, constraint, elements);
  AddDirectionItems(menu, constraint, elements);
  if (type == QOR2DCstType_Radius) AddRadiusItem(menu, constraint);
  if (type == QOR2DCstType_Distance) {
    AddSeparator(menu, "Swap Position Separator Item");
    AddItem(menu, "SwapLocation", &QORComGenericConstraint::ApplyChangeCst,
            new QORChangeCstData(constraint, QORCstAttr_Side, QORCstVal_Parallelism_Opposite));
  }
  AddTypeItems(menu, constraint, type, elements);
  AddPositionItem(menu);
  if (_MenuAgent == _CstCtx) AddDeleteItem(menu, new QORChangeCstData(constraint, QOR2DCstType_Reference));
  return 1;
}

void QORCom2DConstraint::AddModeItem(QORDialog* menu, const QORICst_var& constraint, const Elements& elements) {
  bool drives = constraint->GetCstMode() == QORCstVal_Mode_Constrained;
  if (!drives && ComputeReferenceMode(elements.first, elements.second, elements.third)) return;
  auto* data = new QORChangeCstData(constraint);
  data->SetCstMode(drives ? QORCstVal_Mode_Measured : QORCstVal_Mode_Constrained);
  AddSeparator(menu, "Mode Separator Item");
  AddItem(menu, drives ? "Measured" : "Constrained", &QORComGenericConstraint::ApplyChangeCst, data);
}

static const struct {
  const char* item;
  const QORUnicodeString& value;
} measuringDirections[] = {{"NoMeasureDir", QORCstVal_Direction_None},
                           {"HorMeasureDir", QORCstVal_Direction_1},
                           {"VerMeasureDir", QORCstVal_Direction_2}};

QORBaseUnknown_var QORCom2DConstraint::DirectionOf(const QORUnicodeString& value) const {
  if (value == QORCstVal_Direction_1) return _Sketch->GetAxis()->GetHDirection();
  if (value == QORCstVal_Direction_2) return _Sketch->GetAxis()->GetVDirection();
  return nullptr;
}

// The length of a line and the distance between places can be measured along an axis.
void QORCom2DConstraint::AddDirectionItems(QORDialog* menu, const QORICst_var& constraint, const Elements& elements) {
  int type = QORI2DConstraint_var(constraint)->GetType2D();
  auto isLine = [](const QORBaseUnknown_var& element) { return bool(QORI2DLine_var(element)); };
  bool isLength = type == QOR2DCstType_Length && isLine(elements.first),
       isDistance = type == QOR2DCstType_Distance && !isLine(elements.first) && !isLine(elements.second);
  if (!isLength && !isDistance) return;
  QORBaseUnknown_var direction = isLength ? elements.second : elements.third;
  AddSeparator(menu, "Direction Separator Item");
  for (auto& [item, value] : measuringDirections) {
    QORBaseUnknown_var offered = DirectionOf(value);
    if (offered ? offered == direction : !direction) continue;
    auto* data = new QORChangeCstData(constraint, QORCstAttr_Direction, value);
    data->SetElements(elements.first, elements.second, elements.third);
    AddItem(menu, item, &QORComGenericConstraint::ApplyChangeCst, data);
  }
}

void QORCom2DConstraint::AddTypeItems(QORDialog* menu, const QORICst_var& constraint, int type,
                                      const Elements& elements) {
  Elements asked = elements;
  if (type == QOR2DCstType_Horizontal || type == QOR2DCstType_Vertical) asked.second = nullptr;
  QORRawCollint types = ListTypes(asked);
  if (types.Size()) AddSeparator(menu, "Type Separator Item");
  for (int other : types) {
    if (other == type) continue;
    auto* data = new QORChangeCstData(constraint, QOR2DCstType(other));
    data->SetElements(asked.first, asked.second, asked.third);
    AddItem(menu, Str2DCstType(other), &QORComGenericConstraint::ApplyChangeCst, data);
  }
}

// ---- what the items do

void QORCom2DConstraint::FixElement(QORCommand*, QORNotification*, void* given) {
  Trace("FixElement");
  auto* data = static_cast<QORChangeCstData*>(given);
  if (!data || data->Get2DCstType() != QOR2DCstType_Reference) return;
  if (QORICst_var constraint = data->GetCst()) {
    DeleteCst(constraint);
    data->SetCst(nullptr);
    NoUndoAtEnd();
    return;
  }
  QORI2DConstraint_var fixed =
      _Drawing->CreateConstraint(data->GetElement1(), nullptr, nullptr, QOR2DCstType_Reference, 0, 1);
  if (!fixed) return;
  data->SetCst(fixed);
  NoUndoAtEnd();
}

void QORCom2DConstraint::ChangeCst(QORCommand*, QORNotification*, void* given) {
  ChangeFromMenu(given, [this](const QORICst_var& constraint, QORChangeCstData& data) -> QORICst_var {
    if (data.GetCstMode().IsEmpty() && data.Get2DCstType() != QOR2DCstType_None) {
      QORICst_var changed = RecreateCst(constraint, data.Get2DCstType(), data.GetElement1(), nullptr,
                                        data.GetElement2(), nullptr, data.GetElement3(), nullptr, nullptr);
      if (changed) DeleteCst(constraint);
      return changed;
    }
    if (data.GetCstMode().IsEmpty()) {
      ChangeAttribute(constraint, data);
      return constraint;
    }
    constraint->SetCstMode(data.GetCstMode());
    LogChange(constraint, QORCstAttr_Mode, data.GetCstMode());
    return constraint;
  });
}

void QORCom2DConstraint::ChangeAttribute(const QORICst_var& constraint, const QORChangeCstData& data) {
  QORUnicodeString attribute, value;
  data.GetAttrData(attribute, value);
  if (attribute == QORCstAttr_Direction) {
    ChangeDirection(constraint, DirectionOf(value));
  } else if (attribute == QORCstAttr_Side && value == QORCstVal_Parallelism_Opposite) {
    QORI2DConstraint_var(constraint)->Swap();
    _Sketch->Reevaluate();
  } else {
    constraint->SetCstAttrValue(attribute, value, 1);
  }
}

// The elements stay where they are: the constraint takes the value that it has along the new direction.
void QORCom2DConstraint::ChangeDirection(const QORICst_var& constraint, const QORBaseUnknown_var& direction) {
  QORICkeParm_var value = constraint->GetValue();
  bool isNamed = false;
  Flush(qor::Guard([&] { isNamed = value && value->Naming(); }));
  bool measures = constraint->GetCstMode() == QORCstVal_Mode_Constrained && !isNamed;
  if (measures) constraint->SetCstMode(QORCstVal_Mode_Measured);
  constraint->SetElement(QORI2DConstraint_var(constraint)->GetType2D() == QOR2DCstType_Length ? 2 : 3, direction);
  QORISpecObject_var(constraint)->Update(nullptr);
  if (measures) constraint->SetCstMode(QORCstVal_Mode_Constrained);
}

QORI2DConstraint_var QORCom2DConstraint::RecreateCst(const QORICst_var& old, int type,
                                                     const QORBaseUnknown_var& element1, const double* point1,
                                                     const QORBaseUnknown_var& element2, const double* point2,
                                                     const QORBaseUnknown_var& element3, const double* point3,
                                                     const QORBaseUnknown_var& direction) {
  Trace("RecreateCst", Str2DCstType(type).ConvertToChar());
  double places[2][2];
  auto find = [&](const QORUnicodeString& attribute, const QORI2DCurve_var& curve, int place, const double*& point) {
    if (point || !curve || !old->GetCstAttr(attribute)) return;
    QORMathPoint2D at;
    if (curve->Evaluate(old->GetCstAttrRealValue(attribute), at) != S_OK) return;
    at.GetCoord(places[place]);
    point = places[place];
  };
  find(QORCstAttr_Crv1Param, element1, 0, point1);
  find(QORCstAttr_Crv2Param, element2, 1, point2);

  QORBaseUnknown_var second = element2, third = element3, along = direction;
  if (!along && type == QOR2DCstType_Length) std::swap(second, along);
  if (!along && type == QOR2DCstType_Distance) std::swap(third, along);

  bool drives = old->GetCstMode() == QORCstVal_Mode_Constrained;
  if (drives) old->SetCstMode(QORCstVal_Mode_Measured);
  QORI2DConstraint_var made =
      _Factory->CreateConstraint(element1, point1, second, point2, third, point3, along, type, !drives, 1);
  if (made)
    ShowDiameterOfCircle(made, type, element1);
  else if (drives)
    old->SetCstMode(QORCstVal_Mode_Constrained);
  return made;
}
