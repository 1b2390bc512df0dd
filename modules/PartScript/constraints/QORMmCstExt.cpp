#include "PartScript/constraints/QORMmCstExt.h"

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIDimCst.h"
#include "PartFacets/interfaces/ZALVOConstraints.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/script_references.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartScript/answers.h"
#include "PartScript/constraints/guarded.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/ZALVOAngle.h"
#include "knowledge/ZALVOLength.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/ZALVOSketch.h"

QOR_REGISTER(QORMmCstExt, CodeExtension, "RidadudovaZavuzaz", "Constraint")
QOR_ANSWERS(QORMmCstExt, ZALVOConstraint)
QOR_ANSWERS(QORMmCstExt, QORIGenTrac)

QORMmCstExt::QORMmCstExt(const QORMmCstExt&) : QORMmCstExt() { MfRefuse("QORMmCstExt::QORMmCstExt"); }

QORMmCstExt& QORMmCstExt::operator=(const QORMmCstExt&) { MfRefuse("QORMmCstExt::operator="); }

HRESULT QORMmCstExt::With(const char* operation, const std::function<HRESULT(const QORICst_var&)>& work) const {
  return scripts::Guarded(operation, [&] {
    QORICst_var constraint = GetImpl();
    return constraint ? work(constraint) : E_INVALIDARG;
  });
}

// --- Where it belongs ---

HRESULT QORMmCstExt::get_Parent(QORBaseDispatch*& parent) {
  return scripts::Guarded("QORMmCstExt::get_Parent", [&] {
    ZALVOConstraints* given = nullptr;
    HRESULT status = E_FAIL;
    if (QORI2DConstraint_var drawn = GetImpl()) {
      if (ZALVOSketch_var sketch = drawn->GetSketch()) status = sketch->get_Constraints(given);
    } else if (QORIMechanicalFeature_var feature = GetImpl()) {
      if (ZALVOPart_var part = feature->GetPart()) status = part->get_Constraints(given);
    }
    if (status < 0) QORMfStatic::TraceCst("QORMmCstExt::get_Parent: part or sketch ko", 0);
    if (given) parent = given;
    return given ? S_OK : E_FAIL;
  });
}

HRESULT QORMmCstExt::get_Name(BSTR& name) {
  TracedCall call("QORMmCstExt::get_Name");
  return QORBaseObject::get_Name(name) < 0 ? E_INVALIDARG : S_OK;
}

// --- What it is ---

HRESULT QORMmCstExt::get_Type(QorConstraintType& type) {
  return With("QORMmCstExt::get_Type", [&](auto& constraint) {
    type = GetExternalCstType(constraint->GetCstType());
    return S_OK;
  });
}

HRESULT QORMmCstExt::get_Status(QorConstraintStatus& status) {
  return With("QORMmCstExt::get_Status", [&](auto& constraint) {
    status = GetExternalCstStatus(constraint->ReadStatus());
    return S_OK;
  });
}

HRESULT QORMmCstExt::get_Dimension(ZALVODimension*& dimension) {
  TracedCall call("QORMmCstExt::get_Dimension");
  dimension = nullptr;
  QORICst_var constraint = GetImpl();
  if (!constraint) return E_INVALIDARG;
  return scripts::HandOut<ZALVOLength, ZALVOAngle>(constraint->GetValue(), dimension);
}

HRESULT QORMmCstExt::get_Mode(QorConstraintMode& mode) {
  return With("QORMmCstExt::get_Mode", [&](auto& constraint) {
    mode = GetExternalCstMode(constraint->GetCstMode());
    return S_OK;
  });
}

HRESULT QORMmCstExt::put_Mode(QorConstraintMode mode) {
  return With("QORMmCstExt::put_Mode", [&](auto& constraint) {
    constraint->SetCstMode(GetInternalCstMode(mode));
    return S_OK;
  });
}

// --- Its attributes ---

// Whoever listens to the constraint is told of the change.
static constexpr int Notify = 1;

template <class Value>
HRESULT QORMmCstExt::Read(const char* operation, const QORUnicodeString& attribute,
                          Value (*map)(const QORUnicodeString&), Value& value) const {
  return With(operation, [&](auto& constraint) {
    value = map(constraint->GetCstAttrValue(attribute));
    return S_OK;
  });
}

template <class Value>
HRESULT QORMmCstExt::Write(const char* operation, const QORUnicodeString& attribute, QORUnicodeString (*map)(Value),
                           Value value) const {
  return With(operation, [&](auto& constraint) {
    constraint->SetCstAttrValue(attribute, map(value), Notify);
    return S_OK;
  });
}

HRESULT QORMmCstExt::get_Side(QorConstraintSide& side) {
  return Read("QORMmCstExt::get_Side", QORCstAttr_Side, GetExternalCstSide, side);
}

HRESULT QORMmCstExt::put_Side(QorConstraintSide side) {
  return Write("QORMmCstExt::put_Side", QORCstAttr_Side, GetInternalCstSide, side);
}

HRESULT QORMmCstExt::get_Orientation(QorConstraintOrientation& orientation) {
  return Read("QORMmCstExt::get_Orientation", QORCstAttr_Orientation, GetExternalCstOrient, orientation);
}

HRESULT QORMmCstExt::put_Orientation(QorConstraintOrientation orientation) {
  return Write("QORMmCstExt::put_Orientation", QORCstAttr_Orientation, GetInternalCstOrient, orientation);
}

HRESULT QORMmCstExt::get_DistanceConfig(QorConstraintDistConfig& configuration) {
  return Read("QORMmCstExt::get_DistanceConfig", QORCstAttr_Parallelism, GetExternalCstDistConfig, configuration);
}

HRESULT QORMmCstExt::put_DistanceConfig(QorConstraintDistConfig configuration) {
  return Write("QORMmCstExt::put_DistanceConfig", QORCstAttr_Parallelism, GetInternalCstDistConfig, configuration);
}

HRESULT QORMmCstExt::get_ReferenceAxis(QorConstraintRefAxis& axis) {
  return Read("QORMmCstExt::get_ReferenceAxis", QORCstAttr_RefAxis, GetExternalCstRefAxis, axis);
}

HRESULT QORMmCstExt::put_ReferenceAxis(QorConstraintRefAxis axis) {
  return Write("QORMmCstExt::put_ReferenceAxis", QORCstAttr_RefAxis, GetInternalCstRefAxis, axis);
}

HRESULT QORMmCstExt::get_ReferenceType(QorConstraintRefType& type) {
  type = QorConstraintRefType_Relative;
  return With("QORMmCstExt::get_ReferenceType", [&](auto& constraint) {
    if (constraint->GetCstAttrValue(QORCstAttr_Reference) == QORCstVal_Reference_Absolute)
      type = QorConstraintRefType_Absolute;
    return S_OK;
  });
}

HRESULT QORMmCstExt::put_ReferenceType(QorConstraintRefType type) {
  return With("QORMmCstExt::put_ReferenceType", [&](auto& constraint) {
    if (type == QorConstraintRefType_Relative)
      constraint->SetCstAttrValue(QORCstAttr_Reference, QORCstVal_Reference_Relative, Notify);
    if (type == QorConstraintRefType_Absolute)
      constraint->SetCstAttrValue(QORCstAttr_Reference, QORCstVal_Reference_Absolute, Notify);
    return S_OK;
  });
}

static HRESULT Refused(const char* traced, const char* why) {
  QORMfStatic::TraceCst(traced, 0);
  return qor::FailCall(why, E_INVALIDARG);
}

static const char OnlyDistances[] = "only distances have a direction", ThreeElements[] = "elements are 1 to 3";

static const QORUnicodeString* const directions[] = {&QORCstVal_Direction_None, &QORCstVal_Direction_1,
                                                     &QORCstVal_Direction_2, &QORCstVal_Direction_3};

HRESULT QORMmCstExt::get_DistanceDirection(QorConstraintDistDirection& direction) {
  return With("QORMmCstExt::get_DistanceDirection", [&](auto& constraint) {
    if (constraint->GetCstType() != CstType_Distance) return qor::FailCall(OnlyDistances, E_INVALIDARG);
    QORUnicodeString stored = constraint->GetCstAttrValue(QORCstAttr_Direction);
    auto* found = std::ranges::find_if(directions, [&](auto* known) { return *known == stored; });
    bool isKnown = found != std::end(directions);
    direction = isKnown ? QorConstraintDistDirection(found - directions) : QorConstraintDistDirection_None;
    return S_OK;
  });
}

HRESULT QORMmCstExt::put_DistanceDirection(QorConstraintDistDirection direction) {
  return With("QORMmCstExt::put_DistanceDirection", [&](auto& constraint) {
    if (constraint->GetCstType() != CstType_Distance)
      return Refused("QORMmCstExt::put_DistanceDirection Not a Distance ERROR", OnlyDistances);
    if (direction < QorConstraintDistDirection_None || direction > QorConstraintDistDirection_3)
      return Refused("QORMmCstExt::put_DistanceDirection Invalid iNewDirection ERROR", "directions are 0 to 3");
    constraint->SetCstAttrValue(QORCstAttr_Direction, *directions[direction], Notify);
    return S_OK;
  });
}

// The modeler counts sectors from 1.
HRESULT QORMmCstExt::get_AngleSector(QorConstraintAngleSector& sector) {
  return With("QORMmCstExt::get_AngleSector", [&](auto& constraint) {
    int found = constraint->ReadSector();
    if (found < 1 || found > 4) return qor::FailCall("only angles have a sector");
    sector = QorConstraintAngleSector(found - 1);
    return S_OK;
  });
}

HRESULT QORMmCstExt::put_AngleSector(QorConstraintAngleSector sector) {
  return With("QORMmCstExt::put_AngleSector", [&](auto& constraint) {
    if (sector < QorConstraintAngleSector_1 || sector > QorConstraintAngleSector_4)
      return Refused("QORMmCstExt::put_AngleSector ERROR 2", "sectors are 0 to 3");
    constraint->ChangeSector(sector + 1);
    return S_OK;
  });
}

// --- Where it is shown ---

static HRESULT WriteTriple(double x, double y, double z, SAFEARRAY& array) {
  const qor::Variant values[] = {x, y, z};
  VARIANT plain[] = {values[0], values[1], values[2]};
  return BuildFromVariantArray(plain, 3, array);
}

// The point at which the value stands, and the axis of the dimension.
HRESULT QORMmCstExt::GetConstraintVisuLocation(SAFEARRAY& first, SAFEARRAY& second) {
  return scripts::Guarded("QORMmCstExt::GetConstraintVisuLocation", [&] {
    QORIDimCst_var shown = GetImpl();
    if (!shown) return E_INVALIDARG;
    QORMathPoint callout;
    QORMathDirection axis;
    shown->GetPosition(callout, axis);
    if (HRESULT status = WriteTriple(callout.GetX(), callout.GetY(), callout.GetZ(), first)) return status;
    return WriteTriple(axis.GetX(), axis.GetY(), axis.GetZ(), second);
  });
}

HRESULT QORMmCstExt::SetConstraintVisuLocation(double x, double y, double z) {
  return scripts::Guarded("QORMmCstExt::SetConstraintVisuLocation", [&] {
    QORIDimCst_var shown = GetImpl();
    if (!shown) return E_INVALIDARG;
    QORMathPoint place(x, y, z);
    shown->MoveTo(&place, 0);
    return S_OK;
  });
}

// --- Its elements ---

HRESULT QORMmCstExt::GetConstraintElement(long number, ZALVOReference*& element) {
  return With("QORMmCstExt::GetConstraintElement", [&](auto& constraint) {
    if (number < 1 || number > 3)
      return Refused("QORMmCstExt::GetConstraintElement iElementNumber<1 or >3 ERROR", ThreeElements);
    return GetReferenceFromSpec(constraint->GetElement(int(number)), element);
  });
}

HRESULT QORMmCstExt::SetConstraintElement(long number, ZALVOReference* element) {
  return With("QORMmCstExt::SetConstraintElement", [&](auto& constraint) {
    if (number < 1 || number > 3)
      return Refused("QORMmCstExt::SetConstraintElement iElementNumber<1 or >3 ERROR", ThreeElements);
    QORBaseUnknown_var object;
    if (GetObjectFromReference(element, object) < 0) return E_INVALIDARG;
    constraint->SetElement(int(number), object);
    return S_OK;
  });
}

// --- Its activity ---

HRESULT QORMmCstExt::Deactivate() {
  TracedCall call("QORMmCstExt::Deactivate");
  return scripts::SwitchActivity(GetImpl(), false);
}

HRESULT QORMmCstExt::Activate() {
  TracedCall call("QORMmCstExt::Activate");
  return scripts::SwitchActivity(GetImpl(), true);
}

HRESULT QORMmCstExt::IsInactive(unsigned char& flag) {
  TracedCall call("QORMmCstExt::IsInactive");
  QORIMechanicalProperties_var activity = GetImpl();
  if (!activity) return E_INVALIDARG;
  flag = activity->IsInactive() != 0;
  return S_OK;
}

// --- For the log ---

QORICallTrac2* QORMmCstExt::GiveTrace(QORBaseUnknown* object) {
  TracedCall call("GiveTrace");
  QORICst_var constraint = GetImpl();
  QORICkeParm_var value = constraint && dynamic_cast<ZALVODimension*>(object) ? constraint->GetValue() : nullptr;
  if (!value || !value->IsEqual(object)) {
    QORMfStatic::TraceCst("QORMmCstExt::GiveTrace resolution auto", 0);
    return nullptr;
  }
  QORMfStatic::TraceCst("QORMmCstExt::GiveTrace IsASon", 0);
  return scripts::NewGetterTrace(As<ZALVOConstraint>(), ZALVOConstraint::ClassName(), "get_Dimension", object);
}
