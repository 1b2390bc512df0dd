#include "PartKernel/constraints/feature/QORMfCst.h"

#include <cmath>
#include <utility>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/ZALVOConstraints.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORCstSpecDefs.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/constraints/feature/constraint_events.h"
#include "PartKernel/constraints/feature/raise_traced.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORIMechanicalMethods.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/shapes/Activity.h"
#include "PartKernel/solving/loading/QORMfCstStatusProvider.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecEvents.h"
#include "features/journal/Journal.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/records/Session.h"
#include "features/startups.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeNaming.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORIEnumere.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/QORIParmEvents.h"
#include "knowledge/outside/IDMLine2D.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORISketchElement.h"
#include "products/QORIConnector.h"
#include "products/QORIMovable.h"
#include "products/QORIMove.h"
#include "scripting/ExecutionLog.h"
#include "scripting/dispatch.h"

QOR_REGISTER(QORMfCst, DataExtension, "RidadudovaZavuzaz")

QORMfCst* CstOf(const QORBaseUnknown_var& constraint) {
  return dynamic_cast<QORMfCst*>(static_cast<QORICst*>(QORICst_var(constraint)));
}

QORISpecAttrAccess_var QORMfCst::Attributes() const { return GetImpl(); }

QORUnicodeString QORMfCst::TextWithName(const char* after) const { return "Constraint " + GetName() + after; }

bool QORMfCst::IsInSketch() const { return IsSubTypeOf(QORUnicodeString(MfConstraintDYS).ConvertToChar()); }

// --- Type ---

QORICstData_var QORMfCst::TypeData() const { return GetCstObjectType(); }

int QORMfCst::GetCstType() const {
  TracedCall call("GetCstType", GetImpl());
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecObject_var type = attributes->GetSpecObject(QORKeySetMechMod::GetKeyConstraintftype(attributes));
  if (!type) RaiseTraced("GetCstType", 1, new QORMfErrInternalError(TextWithName(" without type")));
  QORICstData_var data = type;
  QORISpecObject_var startUp = data ? data->GetStartUp() : nullptr;
  return call.Answer(QORFIntCstType((startUp ? startUp : type)->GetType()));
}

QORBaseUnknown_var QORMfCst::GetCstObjectType() const {
  TracedCall call("GetCstObjectType", GetImpl());
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecObject_var type = attributes->GetSpecObject(QORKeySetMechMod::GetKeyConstraintftype(attributes));
  if (!type) RaiseTraced("GetCstObjectType", 1, new QORMfErrInternalError(TextWithName(" without object type")));
  return call.Answer(QORBaseUnknown_var(type));
}

// --- Mode ---

static QORICkeParm_var ModeParameter(const QORISpecAttrAccess_var& attributes) {
  return attributes->GetSpecObject(QORKeySetMechMod::GetKeyConstraintmode(attributes));
}

QORUnicodeString QORMfCst::GetCstMode() const {
  TracedCall call("GetCstMode", GetImpl());
  QORICkeParm_var mode = ModeParameter(Attributes());
  QORUnicodeString text = mode ? mode->Value()->AsText() : QORUnicodeString();
  if (text.IsEmpty()) RaiseTraced("GetCstMode", 1, new QORMfErrInternalError(TextWithName(" without mode")));
  return call.Answer(text);
}

// A driving value belongs to the user and his formulas; one that is measured bears the name of its constraint.
void QORMfCst::AttachValues(bool driving) {
  for (const QORICkeParm_var value : GetValues()) {
    if (driving) {
      value->SetNaming(nullptr, QORCke::True);
      QORListValQORBaseUnknown_var formulas = value->Relations(QORICkeParm::Writers);
      if (QORICkeRelation_var formula = formulas.First()) formula->Activate();
    } else {
      if (QORICkeRelation_var formula = value->Driver()) formula->Deactivate();
      value->SetNaming(GetImpl(), QORCke::True);
    }
  }
}

void QORMfCst::SetCstMode(QORUnicodeString mode) {
  TracedCall call("SetCstMode", mode);
  QORUnicodeString before = GetCstMode();
  bool driving = mode == QORCstVal_Mode_Constrained;
  QORCstElemValidity validity = TypeData()->ValidElements(GetElements(), IsInSketch() ? 2 : 3);
  if (!Allows(validity, driving))
    RaiseTraced("SetCstMode", 1, new QORMfErrInternalError("Cannot change the mode of this constraint"));
  if (mode == before) return;

  if (QORICkeParm_var parameter = ModeParameter(Attributes())) parameter->PutText(mode);
  AttachValues(driving);
  // Only a driving constraint has to be solved again when its value changes. That need not be a child of it.
  QORISpecAttrAccess_var attributes = Attributes();
  if (GetValue())
    for (auto* key :
         {QORKeySetMechMod::GetKeyConstraint_FtrList(attributes), QORKeySetMechMod::GetKeyConstraintvalues(attributes)})
      attributes->SetQuality(key, driving ? sp_IN : sp_NEUTRAL);
  DispatchModify(1);
}

// --- Named attributes ---

static bool IsNamedAttribute(const QORUnicodeString& name) { return name.ToUtf8().starts_with("CstAttr_"); }

QORListValQORBaseUnknown_var QORMfCst::ListCstAttr() const {
  TracedCall call("ListCstAttr", GetImpl());
  QORListValQORBaseUnknown_var parameters;
  QORISpecAttrAccess_var attributes = Attributes();
  for (const QORISpecAttrKey_var& key : attributes->ListKeys())
    if (IsNamedAttribute(key->GetName()))
      if (QORICkeParm_var parameter = attributes->GetSpecObject(key)) parameters.Append(parameter);
  return call.Answer(parameters);
}

QORICkeParm_var QORMfCst::GetCstAttr(const QORUnicodeString& name) const {
  TracedCall call("GetCstAttr", name);
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey_var key = attributes->GetKey(name);
  return key ? QORICkeParm_var(attributes->GetSpecObject(key)) : nullptr;
}

QORUnicodeString QORMfCst::GetCstAttrValue(const QORUnicodeString& name) const {
  TracedCall call("GetCstAttrValue", name);
  QORICkeParm_var parameter = GetCstAttr(name);
  return call.Answer(parameter ? parameter->Value()->AsText() : QORUnicodeString());
}

double QORMfCst::GetCstAttrRealValue(const QORUnicodeString& name) const {
  TracedCall call("GetCstAttrRealValue", name);
  QORICkeParm_var parameter = GetCstAttr(name);
  if (!parameter) RaiseTraced("GetCstAttrRealValue", 1, new QORMfErrInvalidName(name));
  return call.Answer(parameter->Value()->AsReal());
}

QORISpecAttrKey_var QORMfCst::NeedFeatureAttribute(const QORUnicodeString& name) {
  AddAttribute(name, tk_specobject, sp_NEUTRAL);
  return Attributes()->GetKey(name);
}

static void HoldNew(const QORISpecAttrAccess_var& constraint, const QORISpecAttrKey* key,
                    const QORICkeParm_var& parameter) {
  constraint->SetSpecObject(key, parameter);
  QORIDescendants_var(constraint)->AppendChild(parameter);
}

// Where the object stands that carries the first element.
void QORMfCst::StorePosition(bool absolute) {
  AddAttribute("position", tk_list, tk_double, sp_NEUTRAL);
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintposition(attributes);
  if (!absolute) return attributes->Unset(key);
  QORIMovable_var carrier = QORFFindMovable(GetElement1(), 3);
  if (!carrier) return;
  double place[12];
  carrier->WorldPlace().GetCoef(place, 12);
  for (int i = 0; i < 12; ++i) attributes->SetDouble(key, place[i], i + 1);
}

void QORMfCst::SetCstAttrValue(const QORUnicodeString& name, const QORUnicodeString& value, int notify) {
  TracedCall call("SetCstAttrValue", name + " " + value);
  QORISpecAttrKey_var key = NeedFeatureAttribute(name);
  QORISpecAttrAccess_var attributes = Attributes();
  if (!attributes->TestAttributeValue(key)) {
    QORIContainer_var container = GetFeatContainer();
    QORICkeParmFactory_var parameters = container;
    QORIEnumere_var values = FindStartUp(QORISpecObject::ClassName(), name, name, container);
    if (values && parameters) HoldNew(attributes, key, parameters->MakeEnum(values, name));
  }
  QORICkeParm_var parameter = attributes->GetSpecObject(key);
  if (!parameter) return;
  if (!value.IsEmpty()) parameter->PutText(value);
  bool absolute = value == QORCstVal_Reference_Absolute;
  if (name == QORCstAttr_Reference && (absolute || value == QORCstVal_Reference_Relative)) StorePosition(absolute);
  DispatchModify(notify);
}

void QORMfCst::SetCstAttrRealValue(const QORUnicodeString& name, double value, int notify) {
  TracedCall call("SetCstAttrRealValue", value);
  QORISpecAttrKey_var key = NeedFeatureAttribute(name);
  QORISpecAttrAccess_var attributes = Attributes();
  QORICkeParmFactory_var parameters = GetFeatContainer();
  if (!attributes->TestAttributeValue(key) && parameters) HoldNew(attributes, key, parameters->MakeReal(name, 0));
  if (QORICkeParm_var parameter = attributes->GetSpecObject(key)) parameter->PutReal(value);
  DispatchModify(notify);
}

// --- Values ---

QORICkeParm_var QORMfCst::GetValue(int index) const {
  TracedCall call("GetValue", index);
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintvalues(attributes);
  return index >= 1 && index <= attributes->Size(key) ? QORICkeParm_var(attributes->GetSpecObject(key, index))
                                                      : nullptr;
}

QORListValQORBaseUnknown_var QORMfCst::GetValues() const {
  TracedCall call("GetValues", GetImpl());
  QORListValQORBaseUnknown_var values;
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey* key = QORKeySetMechMod::GetKeyConstraintvalues(attributes);
  for (int i = 1; i <= attributes->Size(key); ++i)
    if (QORISpecObject_var value = attributes->GetSpecObject(key, i)) values.Append(value);
  return call.Answer(values);
}

double QORMfCst::GetRealValue(int index) const {
  TracedCall call("GetRealValue", index);
  QORIParmAsStored_var value = GetValue(index);
  return call.Answer(value ? value->Get() : 0.0);
}

QORRawColldouble QORMfCst::GetRealValues() const {
  TracedCall call("GetRealValues", GetImpl());
  QORRawColldouble numbers;
  for (const QORIParmAsStored_var value : GetValues())
    if (value) numbers.Append(value->Get());
  return numbers;
}

void QORMfCst::SetValue(int index, const QORICkeParm_var& value) {
  TracedCall call("SetValue", index, value, nullptr);
  QORICkeParm_var old = GetValue(index);
  if (!old || !value) return;
  if (QORISpecEvents_var events = GetImpl()) events->TakeEventsOf(old);
  QORISpecAttrAccess_var attributes = Attributes();
  attributes->SetSpecObject(QORKeySetMechMod::GetKeyConstraintvalues(attributes), value, index);
  if (GetCstMode() == QORCstVal_Mode_Measured) {
    old->SetNaming(nullptr, QORCke::True);
    value->SetNaming(GetImpl(), QORCke::True);
  }
  if (QORIMechanicalMethods_var reactions = GetImpl()) reactions->RemoveSubscriptionsOn(QORIParmEvents_var(old));
  SubscribeToValue(value);
  DispatchModify(1);
}

void QORMfCst::SetRealValue(int index, double value) {
  TracedCall call("SetRealValue", index, GetImpl(), nullptr);
  QORICkeParm_var parameter = GetValue(index);
  QORIParmAsStored_var stored = parameter;
  if (stored && !parameter->IsReadOnly()) stored->Set(value);
}

double QORMfCst::GetSolverValue() const {
  TracedCall call("GetSolverValue", GetImpl());
  return call.Answer(QORFCstToSolverValue(GetImpl(), GetRealValue()));
}

void QORMfCst::SetSolverValue(double value) {
  TracedCall call("SetSolverValue", value);
  SetRealValue(QORFSolverToCstValue(GetImpl(), value));
}

// --- Status and measured value ---

// A constraint type that is measured as a length or an angle.
static bool MeasuresLength(int type) {
  return type == CstType_Distance || type == CstType_Length || type == CstType_Radius ||
         type == CstType_DistanceDirected;
}

static bool MeasuresAngle(int type) {
  return type == CstType_Angle || type == CstType_AnglePlanar || type == CstType_AngleInternal;
}

void QORMfCst::Measure(QORCstStatus& status, double& distanceOrAngle) const {
  using Provider = QORMfCstStatusProvider;
  QORICst_var self = GetImpl();
  status = Provider::IsFalseBrokenOrFalseUsr(self);
  if (status == CstStatus_False_Usr || status == CstStatus_False_Broken) return;
  int type = GetCstType();
  if (type == CstType_Reference) {
    status = Provider::ReferenceStatus(self);
    return;
  }
  if (type == CstType_Chamfer) {
    status = Provider::ChamferStatus(self);
    return;
  }
  bool fromGeometry = type == CstType_Length || type == CstType_Radius || type == CstType_AngleInternal;
  if (fromGeometry || type == CstType_Distance) status = Provider::CasesNotSupportedByTheSolver(self, distanceOrAngle);
  if (!fromGeometry && distanceOrAngle == -1.0) status = Provider::UsingTheSolver(self, distanceOrAngle);
}

void QORMfCst::ReadStatusAndDistanceOrAngle(QORCstStatus& status, double& distanceOrAngle) const {
  TracedCall call("ReadStatusAndDistanceOrAngle", GetImpl());
  const std::uint64_t& changes = features::Session::Get().changes;
  if (!_quickMode || changesThen != changes) {
    QORCstStatus read = CstStatus_ERROR;
    double measured = -1.0;
    if (QORError* error = qor::Guard([&] { Measure(read, measured); })) {
      TraceCstError("ReadStatusAndDistanceOrAngle", 1);
      Flush(error);
    }
    _quickMode = 1;
    _quickStatus = read;
    _quickDistanceOrAngle = measured;
    changesThen = changes;
  }
  status = _quickStatus;
  distanceOrAngle = _quickDistanceOrAngle;
  call.End(QORFStringCstStatus(status));
}

QORCstStatus QORMfCst::ReadStatus() const {
  TracedCall call("ReadStatus", GetImpl());
  QORCstStatus status;
  double measured;
  ReadStatusAndDistanceOrAngle(status, measured);
  return status;
}

double QORMfCst::ReadDistance() const {
  TracedCall call("ReadDistance", GetImpl());
  QORCstStatus status;
  double distance = -1.0;
  if (MeasuresLength(GetCstType())) ReadStatusAndDistanceOrAngle(status, distance);
  return call.Answer(distance);
}

double QORMfCst::ReadAngle() const {
  TracedCall call("ReadAngle", GetImpl());
  QORCstStatus status;
  double angle = -1.0;
  if (MeasuresAngle(GetCstType())) ReadStatusAndDistanceOrAngle(status, angle);
  return call.Answer(angle);
}

static bool IsChamfer(int type) { return type == CstType_Chamfer || type == CstType_ChamferPerpend; }

// Chamfers have two distances and two angles.
double QORMfCst::ReadChamfer(int index, bool distance) const {
  QORBaseUnknown_var chamfer, first, second;
  GetElements(chamfer, first, second);
  auto isLine = [](const QORBaseUnknown_var& element) { return bool(IDMLine2D_var(element)); };
  bool flat = QORI2DConstraint_var(GetImpl()) || (isLine(chamfer) && isLine(first) && (!second || isLine(second)));
  double angle1, distance1, angle2, distance2;
  auto read = flat ? &QORFReadChamfer2DCstValues : &QORFReadChamfer3DCstValues;
  read(chamfer, first, second, angle1, distance1, angle2, distance2);
  return distance ? (index == 2 ? distance2 : distance1) : (index == 2 ? angle2 : angle1);
}

double QORMfCst::ReadDistance(int index) const {
  TracedCall call("ReadDistance", index);
  return call.Answer(IsChamfer(GetCstType()) ? ReadChamfer(index, true) : ReadDistance());
}

double QORMfCst::ReadAngle(int index) const {
  TracedCall call("ReadAngle", index);
  return call.Answer(IsChamfer(GetCstType()) ? ReadChamfer(index, false) : ReadAngle());
}

static constexpr double NothingMeasured = -1.0;

static bool IsMeasurable(QORCstStatus status) {
  return status != CstStatus_ERROR && status != CstStatus_False_Usr && status != CstStatus_False_Broken;
}

int QORMfCst::Build() {
  TracedCall call("Build", GetImpl());
  // A constraint that has lost an element keeps its last value, since formulas may use it, and so does a distance of
  // faces that are parallel no longer.
  if (GetCstMode() == QORCstVal_Mode_Measured && IsMeasurable(ReadStatus())) {
    int lengths = 0, angles = 0, index = 0;
    double measured = 0;
    for (const QORUnicodeString& magnitude : TypeData()->ListValueMagnitudes()) {
      if (magnitude == "Length") measured = ReadDistance(++lengths);
      if (magnitude == "Angle") measured = ReadAngle(++angles);
      QORIParmAsStored_var value = GetValue(++index);
      bool isMeasured = measured != NothingMeasured, isShown = std::exchange(wasMeasured, isMeasured) == isMeasured;
      bool changes = value && isMeasured && value->Get() != measured;  // what does not marks nothing as out of date
      if (changes) {
        features::Journal::OfUpdate transaction;
        value->Set(measured);
      }
      if (changes || !isShown) TellConstraintModified(GetImpl());
    }
  }
  SetQuickMode(0);
  return 0;
}

// --- Sectors of angles ---

namespace {
struct Sector {
  const QORUnicodeString &side, &orientation;
};
}  // namespace

// The same two lines or planes include four angles.
static const Sector angleSectors[] = {
    {QORCstVal_Side_Positive, QORCstVal_Orient_Same},
    {QORCstVal_Side_Positive, QORCstVal_Orient_Opposite},
    {QORCstVal_Side_Negative, QORCstVal_Orient_Opposite},
    {QORCstVal_Side_Negative, QORCstVal_Orient_Same},
};

static bool HasSectors(int type) { return type == CstType_Angle || type == CstType_AnglePlanar; }

int QORMfCst::ReadSector() const {
  TracedCall call("ReadSector", GetImpl());
  if (!HasSectors(GetCstType())) return call.Answer(0);
  QORUnicodeString side = GetCstAttrValue(QORCstAttr_Side), orientation = GetCstAttrValue(QORCstAttr_Orientation);
  for (int i = 0; i < 4; ++i)
    if (side == angleSectors[i].side && orientation == angleSectors[i].orientation) return call.Answer(i + 1);
  return call.Answer(0);
}

// How an angle from 0 to 360 reads in another sector: turned by half, seen from the other half, or from behind.
static double InSector(double angle, int from, int to) {
  enum Change { Keep, Half, Supplement, Full };

  static constexpr Change changes[4][4] = {{Keep, Half, Supplement, Full},
                                           {Half, Keep, Full, Supplement},
                                           {Supplement, Full, Keep, Half},
                                           {Full, Supplement, Half, Keep}};
  if (from < 1 || to < 1 || to > 4) return angle;
  switch (changes[to - 1][from - 1]) {
    case Half:
      return angle > 180 ? angle - 180 : angle + 180;
    case Supplement:
      return angle > 180 ? 540 - angle : 180 - angle;
    case Full:
      return 360 - angle;
    default:
      return angle;
  }
}

void QORMfCst::ChangeSector(int sector) {
  TracedCall call("ChangeSector", sector);
  QORISpecAttrAccess_var attributes = Attributes();
  if (!attributes->GetSpecObject(QORKeySetMechMod::GetKeyConstraintftype(attributes)) || !HasSectors(GetCstType()))
    return;
  double value = GetRealValue(), turns = 360 * std::floor(value / 360);
  double changed = turns + InSector(value - turns, ReadSector(), sector);
  bool known = sector >= 1 && sector <= 4;
  QORUnicodeString none;
  SetCstAttrValue(QORCstAttr_Orientation, known ? angleSectors[sector - 1].orientation : none, 1);
  SetCstAttrValue(QORCstAttr_Side, known ? angleSectors[sector - 1].side : none, 1);
  SetRealValue(changed);
}

// --- Blocs of the elements ---

// An edge or vertex between several features moves with none of them.
static bool MovesAlone(const QORBaseUnknown_var& element, const QORListValQORBaseUnknown_var& movables) {
  return QORIMfBRep_var(element) && !QORIMfFsur_var(element) && !QORIMfRsur_var(element) && movables.Size() > 1;
}

// What moves is the sketch, not its axis.
void QORMfCst::GetBlocs(QORListValQORBaseUnknown_var& blocs1, QORListValQORBaseUnknown_var& blocs2,
                        QORListValQORBaseUnknown_var& blocs3) const {
  TracedCall call("GetBlocs", GetImpl());
  QORBaseUnknown_var element1, element2, element3;
  GetElements(element1, element2, element3);
  QORListValQORBaseUnknown_var movables1 = qor::MovablesOf(element1), movables2 = qor::MovablesOf(element2);
  if (element1 && !element2) blocs1.Append(movables1);
  if (element1 && element2) {
    QORIBloc_var bloc1 = movables1.First(), bloc2 = movables2.First();
    QORIBloc_var below1, below2;
    if (bloc1 && bloc2) FindRootBloc(bloc1, bloc2, below1, below2);
    auto add = [](QORListValQORBaseUnknown_var& blocs, const QORBaseUnknown_var& element,
                  const QORListValQORBaseUnknown_var& movables, const QORIBloc_var& below, const QORIBloc_var& own) {
      QORBaseUnknown_var bloc = below ? below : own;
      if (MovesAlone(element, movables)) bloc = element;
      if (bloc) blocs.Append(bloc);
    };
    add(blocs1, element1, movables1, below1, bloc1);
    add(blocs2, element2, movables2, below2, bloc2);
  }
  if (element3) blocs3.Append(qor::MovablesOf(element3));
  for (auto* blocs : {&blocs1, &blocs2, &blocs3}) ReplaceAxesBySketches(*blocs);
}

QORListValQORBaseUnknown_var QORMfCst::GetBloc(const int& index) const {
  TracedCall call("GetBloc", index);
  QORListValQORBaseUnknown_var blocs[3];
  GetBlocs(blocs[0], blocs[1], blocs[2]);
  return call.Answer(index >= 1 && index <= 3 ? blocs[index - 1] : QORListValQORBaseUnknown_var());
}

// --- Who hears of changes ---

void QORMfCst::SetQuickMode(int quick) {
  TracedCall call("SetQuickMode", quick);
  _quickMode = quick;
}

void QORMfCst::DispatchModify(int notify) {
  TracedCall call("DispatchModify", notify);
  SetQuickMode(0);
  if (notify == 1) TellConstraintModified(GetImpl());
}

void QORMfCst::DispatchDelete() {
  TracedCall call("DispatchDelete", GetImpl());
  TellConstraintDeleted(GetImpl());
}

void QORMfCst::UpdateDYSConstraint() { TracedCall call("UpdateDYSConstraint", GetImpl()); }

using Reaction = qor::Method<QORIMechanicalMethods>;

void QORMfCst::SubscribeToValue(const QORICkeParm_var& value) {
  QORIMechanicalMethods_var reactions = GetImpl();
  QORIParmEvents_var events = value;
  if (!reactions || !events) return;
  AddCallback(reactions, events, events->GetValueEventName(), &QORIMechanicalMethods::WhenLiteralModified, GetImpl());
  AddCallback(reactions, events, events->GetDisplayEventName(), &QORIMechanicalMethods::WhenVisuLiteralModified,
              GetImpl());
}

// The feature that tells when the geometry of an element changes. What a connector leads to is seen in its component.
static QORBaseUnknown_var SourceOf(const QORBaseUnknown_var& element) {
  if (QORIConnector_var(element)) return QORFFindMovable(element, 3);
  if (QORIMfBRep_var selection = element) return selection->GetSupport();
  QORISketchElement_var inSketch = element;
  for (const char* type : {"2DAxis_HDirection", "2DAxis_VDirection", "2DAxis_Origin"})
    if (inSketch && element->GetImpl()->IsAKindOf(type)) return inSketch->GetSketch(IID_QORISpecObject);
  return element;
}

void QORMfCst::SubscribeToGeometry() {
  QORIMechanicalMethods_var reactions = GetImpl();
  for (int i = 1; reactions && i <= 3; ++i)
    if (QORIModelEvents_var source = SourceOf(GetElement(i)))
      AddCallback(reactions, source->GetDispatcher(), QORNotificationDispatcher::GetConnexion(),
                  &QORIMechanicalMethods::WhenGeometryModified, GetImpl());
}

void QORMfCst::Subscribe() {
  TracedCall call("Subscribe", GetImpl());
  UnSubscribe();
  SubscribeToValue(FindActivity(GetImpl()));
  SubscribeToValue(GetValue());
  if (!IsInSketch()) SubscribeToGeometry();
  SetQuickMode(0);
}

void QORMfCst::UnSubscribe() {
  TracedCall call("UnSubscribe", GetImpl());
  if (QORIMechanicalMethods_var reactions = GetImpl()) reactions->RemoveInterfaceSubscriptions();
}

void QORMfCst::Restore() {
  TracedCall call("Restore", GetImpl());
  if (!GetReference()) return;  // a start-up
  UnSubscribe();
  SubscribeToValue(FindActivity(GetImpl()));
  SubscribeToValue(GetValue());
  SubscribeToGeometry();
}

// The part or sketch whose scripts know the constraint.
static ZALVOConstraints_var CollectionOf(QORISpecObject_var constraint) {
  ZALVOConstraints_var constraints;
  for (auto owner = constraint->GetFather(); owner && !constraints; owner = owner->GetFather()) constraints = owner;
  return constraints;
}

void QORMfCst::remove(int closing) {
  TracedCall call("remove", closing);
  ZALVOConstraints_var script = !closing && qor::ExecutionLog::Hears(GetImpl()) ? CollectionOf(GetImpl()) : nullptr;
  if (script && qor::Call(script, "Remove", {GetImpl()}) >= 0) return;
  if (!closing) {
    UnsetRootBloc();
    UnSubscribe();
    DispatchDelete();
  }
  QORMfMechanicalFeature::remove(closing);
}

// --- Dump ---

static QORUnicodeString BlocText(const QORIBloc_var& bloc) {
  QORUnicodeString name(QORMfStatic::GetTraceName(bloc));
  return bloc ? name + QORFStringBlocFix(bloc) : name;
}

void QORMfCst::DumpObjects(const char* kind, const QORListValQORBaseUnknown_var& objects) const {
  int number = 0;
  for (const QORBaseUnknown_var& object : objects) {
    QORIBloc_var bloc = object;
    QORMfTrace::trace << "   " << kind << " " << ++number << " : "
                      << (bloc ? BlocText(bloc) : QORUnicodeString(QORMfStatic::GetTraceName(object))) << endl;
  }
}

void QORMfCst::DumpElementsAndBlocs() const {
  DumpObjects("Element", {GetElement1(), GetElement2(), GetElement3()});
  DumpObjects("Bloc 1,", GetBloc1());
  DumpObjects("Bloc 2,", GetBloc2());
}

void QORMfCst::Dump(int full) {
  QORMfTrace& out = QORMfTrace::trace;
  QORUnicodeString name(QORMfStatic::GetTraceName(GetImpl()));
  QORMfStatic::SetTraceCstOff();
  QORError* error = qor::Guard([&] {
    if (!full) {
      out << name << endl;
      return;
    }
    out << " DUMP CONSTRAINT <<" << name << ">> BEGIN" << endl;
    if (GetStartUp() == GetImpl()) out << "   StartUp" << endl;
    out << "   Type : " << QORFStringCstType(GetCstType()) << endl;
    out << "   Mode : " << GetCstMode() << endl;
    out << "   Root bloc : " << BlocText(GetRootBloc()) << endl;
    DumpElementsAndBlocs();
    int number = 0;
    for (const QORICkeParm_var value : GetValues()) {
      ++number;
      out << "   Value " << number << " : " << value->Name() << " = " << GetRealValue(number) << endl;
    }
    QORListValQORBaseUnknown_var named = ListCstAttr();
    out << "   Attributes : " << named.Size() << endl;
    for (const QORICkeParm_var parameter : named)
      out << "      " << parameter->Name() << " = " << parameter->AsShown() << endl;
    QORISpecObject_var father = GetFather();
    out << "   Father : " << (father ? father->GetName() : QORUnicodeString("NULL")) << endl;
    QORListValQORISpecObject_var children = qor::ChildrenOf(GetImpl());
    out << "   Children : " << children.Size() << endl;
    for (const QORISpecObject_var& child : children) out << "      " << child->GetName() << endl;
    out << " DUMP CONSTRAINT <<" << name << ">> END" << endl;
  });
  QORMfStatic::SetTraceCstOn();
  if (!error) return;
  TraceCstError("Dump", 1);
  Flush(error);
}
