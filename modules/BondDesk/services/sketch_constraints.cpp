#include "BondDesk/services/sketch_constraints.h"

#include <vector>

#include "BondDesk/services/constraint_services.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DProperties.h"

namespace {
#define SKETCH_TYPE(NAME, CODE, KIND) {CODE, #NAME, QOR2DCstKind_##KIND},

const struct {
  int type;
  const char* name;
  int kind;  // 0: the panel has no button of its own for it
} sketchTypes[] = {{QOR2DCstType_ArcRadius, "Radius", 0}, QOR_SKETCH_CONSTRAINTS(SKETCH_TYPE)};

bool IsLocked(const QORI2DProperties_var& element) {
  return element && element->GetElementType() & (EltType_NOMODIFY | EltType_PHANTOM);
}
}  // namespace

QORUnicodeString Str2DCstType(int type) {
  for (const auto& row : sketchTypes)
    if (row.type == type) return row.name;
  return "ERROR";
}

QORRawCollint List2DCstTypes(int kind) {
  QORRawCollint types;
  for (const auto& row : sketchTypes)
    if (row.kind && (kind == QOR2DCstKind_All || kind == row.kind)) types.Append(row.type);
  return types;
}

int CstUI_ComputeReferenceMode(const QORI2DWFGeometry_var& element1, const QORI2DWFGeometry_var& element2,
                               const QORI2DWFGeometry_var& element3) {
  return IsLocked(element1) && (!element2 || (IsLocked(element2) && (!element3 || IsLocked(element3))));
}

void ShowDiameterOfCircle(const QORICst_var& constraint, int type, const QORBaseUnknown_var& element) {
  QORI2DCurve_var curve = element;
  if (type == QOR2DCstType_Radius && curve && curve->IsClosed())
    constraint->SetCstAttrValue(QORCstAttr_Dimension, QORCstVal_Dimension_x1, 1);
}

QORBaseUnknown_var GiveConstraintElement(QORI2DWFGeometry_var geometry) {
  QORI2DImportedGeometry_var imported = geometry;
  QORI2DProperties_var properties = geometry;
  if (!imported || (properties && !(properties->GetElementType() & EltType_PHANTOM))) return geometry;
  QORI2DImportOperator_var projection = imported->GetImportOperator();
  QORListValQORBaseUnknown_var inputs = projection ? projection->GetInputs() : QORListValQORBaseUnknown_var();
  if (inputs.Size() == 0) return geometry;
  // The import keeps its own selection.
  return QORIMfBRep_var(inputs[1]) ? QORBaseUnknown_var(CstUI_BRepDuplicator(inputs[1])) : inputs[1];
}
