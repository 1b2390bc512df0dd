// Every constraint seen as a dimension.
#include "PartDesk/dimensions/placing/QORDimCstBase.h"
#include "PartDesk/dimensions/placing/dimension_geometry.h"
#include "PartDesk/dimensions/placing/polar_frame.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIDimBehavior.h"
#include "PartFacets/interfaces/QORIDimWDimension.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/QORISpecAttrAccess.h"
#include "features/notices/notices.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIParmTolerance.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "system/errors.h"

// --- What all dimensions share ---

namespace qor {
QORDimMath EvaluateDimension(const QORIDimCst_var& dimension) {
  QORCstDimCache cache(dimension);
  cache.GetType()->EvaluatePosition(cache);
  return cache.GetGeometry();
}

void GetDimensionPosition(const QORIDimCst_var& dimension, QORMathPoint& point, QORMathDirection& direction) {
  QORDimMath geometry = EvaluateDimension(dimension);
  point = geometry.callout;
  direction = geometry.axis;
}

void MoveDimension(const QORIDimCst_var& dimension, const QORMathPoint* point, int part) {
  QORCstDimCache cache(dimension);
  QORCstDimOffsets offsets(cache.GetStyle());
  cache.GetType()->GetExactPosition(cache);
  cache.GetType()->ComputeCacheDrag(cache, point ? *point : QORMathO, offsets, part);
  offsets.Save(cache.GetStyle());
  QORModify change(dimension->GetImpl(), QORModify::ClassId());
  if (QORIModelEvents_var events = dimension) events->Dispatch(change);
}

QORIDimDimensionStyle_var FindDimensionStyle(const QORISpecObject_var& dimension) {
  return qor::ChildrenOf(dimension, QORIDimDimensionStyle::ClassName()).First();
}

void UpdateDimensionFlags(const QORIDimCst_var& dimension, int& flags, int mask) {
  using Cache = QORCstDimCache;
  auto set = [&](int flag, bool on) { flags = on ? flags | flag : flags & ~flag; };
  QORICkeParm_var value = mask & (Cache::DrivenByRelation | Cache::Toleranced) ? dimension->GetValue() : nullptr;
  if (mask & Cache::DrivenByRelation) {
    QORICkeRelationExp_var formula = value ? value->Driver() : nullptr;
    set(Cache::DrivenByRelation, bool(formula));
  }
  if (mask & Cache::Inactive) set(Cache::Inactive, qor::IsInactive(dimension));
  if (mask & Cache::Toleranced) {
    QORIParmTolerance_var tolerance = value;
    set(Cache::Toleranced, tolerance && tolerance->IsInForce());
  }
}
}  // namespace qor

// --- Constraints ---

class QORDimCst : public QORDimCstBase<QORIDimCst> {
  QOR_CLASS(QORDimCst, QORBaseUnknown)
  using QORDimCstBase::GetElements;

  int GetCstType() override { return Cst()->GetCstType(); }

  QORUnicodeString GetCstMode() override { return Cst()->GetCstMode(); }

  QORICkeParm_var GetValue() override { return Cst()->GetValue(); }

  int ReadStatus() override { return Cst()->ReadStatus(); }

  void GetElements(const QORIContainer_var&, int& count, QORBaseUnknown_var* elements) override;

  bool GetDimensionFlag() override { return Cst()->GetCstAttrValue(QORCstAttr_Dimension) == QORCstVal_Dimension_x2; }

  QORCstDimType* GetDimBehavior() override;
  int GetSector() override;
  QORICkeParm_var* ListValues(int& count) override;
  void SetSector(int code) override;
  int ComputeDimMath(QORDimMath& math, bool angular) override;
  int UpdateFlags(int& flags, int mask) override;

 private:
  QORICst_var Cst() const { return GetImpl(); }

  QORISpecAttrAccess_var Attributes() const { return GetImpl(); }

  HRESULT GetHinge(double* direction) const;
  int GetDirection(const QORBaseUnknown_var* elements);
};
QOR_REGISTER(QORDimCst, CodeExtension, "RidadudovaZavuzazUI", "Constraint")
QOR_ANSWERS(QORDimCst, QORIDimCst)

// The axis of a cylinder comes first.
void QORDimCst::GetElements(const QORIContainer_var&, int& count, QORBaseUnknown_var* elements) {
  Cst()->GetElements(elements[0], elements[1], elements[2]);
  count = int(std::count_if(elements, elements + 3, [](const QORBaseUnknown_var& element) { return bool(element); }));
  Flush(qor::Guard([&] {
    QORISpecObject_var type = Cst()->GetCstObjectType();
    QORI2DProperties_var properties = elements[1];
    if (type && type->GetType() == QORCstVal_Type_CylinderRadius && properties &&
        properties->GetElementType() & EltType_AXIS)
      std::swap(elements[0], elements[1]);
  }));
}

QORCstDimType* QORDimCst::GetDimBehavior() {
  QORIDimBehavior_var behavior = Cst()->GetCstObjectType();
  return behavior ? behavior->GetDimType() : nullptr;
}

int QORDimCst::GetSector() {
  int code = 0;
  Flush(qor::Guard([&] {
    if (int sector = Cst()->ReadSector()) code = qor::GetFirstSectorRecord(sector).code;
  }));
  return code;
}

// Without a sector it reads the first; told so, the constraint turns its value into that of the new one.
void QORDimCst::SetSector(int code) {
  Flush(qor::Guard([&] {
    if (!Cst()->ReadSector()) Cst()->ChangeSector(1);
    Cst()->ChangeSector(qor::GetSectorRecord(code).sector);
  }));
}

QORICkeParm_var* QORDimCst::ListValues(int& count) {
  QORICstData_var data = Cst()->GetCstObjectType();
  count = data ? data->ListValueNames().Size() : 0;
  auto* values = new QORICkeParm_var[std::size_t(count)];
  for (int i = 0; i < count; ++i) values[i] = Cst()->GetValue(i + 1);
  return values;
}

// --- Its geometry ---

HRESULT QORDimCst::GetHinge(double* direction) const {
  QORISpecAttrAccess_var attributes = Attributes();
  QORISpecAttrKey_var key = attributes->GetKey("hinge");
  if (!key || attributes->Size(key) < 3) return E_FAIL;
  for (int i = 0; i < 3; ++i) direction[i] = attributes->GetDouble(key, i + 1);
  return S_OK;
}

// Along which axis of its sketch a distance or length is measured; what the constraint says goes before an axis among
// its elements.
int QORDimCst::GetDirection(const QORBaseUnknown_var* elements) {
  if (Cst()->GetCstAttr(QORCstAttr_Direction)) {
    const QORUnicodeString values[] = {QORCstVal_Direction_1, QORCstVal_Direction_2, QORCstVal_Direction_3};
    const QORUnicodeString value = Cst()->GetCstAttrValue(QORCstAttr_Direction);
    for (int i = 0; i < 3; ++i)
      if (value == values[i]) return i + 1;
    return 0;
  }
  constexpr int distance = 2, length = 6, directedDistance = 18;
  int type = GetCstType(), place = type == distance || type == directedDistance ? 2 : type == length ? 1 : -1;
  QORI2DWFGeometry_var element = place >= 0 ? elements[place] : nullptr;
  QORISketch_var sketch = element ? element->GetSketch() : nullptr;
  QORI2DAxis_var axis = sketch ? sketch->GetAxis() : nullptr;
  if (!axis) return 0;
  if (axis->GetHDirection() == elements[place]) return 1;
  return axis->GetVDirection() == elements[place] ? 2 : 0;
}

int QORDimCst::ComputeDimMath(QORDimMath& math, bool angular) {
  qor::ConstraintElements constraint;
  constraint.type = GetCstType();
  int count = 0;
  GetElements(nullptr, count, constraint.elements);
  if (!angular) {
    const QORUnicodeString* names[] = {&QORCstAttr_Crv1Param, &QORCstAttr_Crv2Param};
    double parameters[2];
    for (int i : {0, 1}) {
      if (!Cst()->GetCstAttr(*names[i])) continue;
      parameters[i] = Cst()->GetCstAttrRealValue(*names[i]);
      constraint.parameters[i] = &parameters[i];
    }
    constraint.direction = GetDirection(constraint.elements);
    qor::ComputeLinearDimension(constraint, math);
    return 0;
  }
  double numbers[3];
  QORMathDirection hinge;
  if (GetHinge(numbers) == S_OK) {
    hinge = QORMathDirection(QORMathVector(numbers));
    constraint.hinge = &hinge;
  }
  if (QORICkeParm_var value = GetValue()) constraint.angle = value->Value()->AsReal();
  constraint.sector = qor::GetSectorRecord(GetSector()).sector;
  qor::ComputeAngularDimension(constraint, math);
  return 0;
}

int QORDimCst::UpdateFlags(int& flags, int mask) {
  using Cache = QORCstDimCache;
  QORDimCstBase::UpdateFlags(flags, mask);
  if (!(mask & (Cache::Same | Cache::Opposite))) return 0;
  flags &= ~(Cache::Same | Cache::Opposite);
  QORUnicodeString orientation = Cst()->GetCstAttrValue(QORCstAttr_Orientation);
  if (orientation == QORCstVal_Parallelism_Same) flags |= Cache::Same;
  if (orientation == QORCstVal_Parallelism_Opposite) flags |= Cache::Opposite;
  return 0;
}
