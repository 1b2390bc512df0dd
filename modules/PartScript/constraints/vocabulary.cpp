// Constraints in the words of scripts and in those of the modeler: one table for each.
#include <algorithm>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartScript/constraints/QORMmCstExt.h"

namespace {
constexpr int NoPartType = 0, NoSketchType = 255;

// By the numbers of scripts. The distance along a direction reads as a distance.
const struct TypeRow {
  int type, ofPart, ofSketch;
} types[] = {{QorConstraintType_Reference, 1, 11},
             {QorConstraintType_Distance, 2, 1},
             {QorConstraintType_On, 3, 7},
             {QorConstraintType_Concentric, 4, 3},
             {QorConstraintType_Tangent, 5, 8},
             {QorConstraintType_Length, 6, 10},
             {QorConstraintType_Angle, 7, 2},
             {QorConstraintType_AnglePlanar, 8, NoSketchType},
             {QorConstraintType_Parallel, 9, 5},
             {QorConstraintType_ParallelAxis, 10, NoSketchType},
             {QorConstraintType_Horizontal, NoPartType, 12},
             {QorConstraintType_Perpend, 11, 6},
             {QorConstraintType_PerpendAxis, 12, NoSketchType},
             {QorConstraintType_Vertical, NoPartType, 100},
             {QorConstraintType_Radius, 13, 4},
             {QorConstraintType_Symmetry, 14, 9},
             {QorConstraintType_MiddlePoint, NoPartType, 106},
             {QorConstraintType_Equidistant, 15, 108},
             {QorConstraintType_Chamfer, 16, NoSketchType},
             {QorConstraintType_ChamferPerpend, 17, NoSketchType},
             {QorConstraintType_SketchRadius, NoPartType, 109}};

constexpr int DirectedDistance = 18;

const TypeRow* RowOf(int type, int TypeRow::*column) {
  auto* row = std::ranges::find(types, type, column);
  return row == std::end(types) ? nullptr : row;
}

int GetInternalType(const char* function, const char* refused, QorConstraintType type, int TypeRow::*column, int none) {
  QORMfStatic::TraceCst(function, int(type), 1);
  const TypeRow* row = RowOf(type, &TypeRow::type);
  int found = row ? row->*column : none;
  if (found == none) QORMfStatic::TraceCst(refused, 0);
  QORMfStatic::TraceCst(function, found, -1);
  return found;
}

// The texts of an attribute, in the order of the values that scripts have for them. The constants are texts of another
// library, which may be made after this table: it holds their places.
using Texts = std::initializer_list<const QORUnicodeString*>;

const Texts modeValues = {&QORCstVal_Mode_Constrained, &QORCstVal_Mode_Measured},
            sideValues = {&QORCstVal_Side_Positive, &QORCstVal_Side_Negative, &QORCstVal_Side_Signed_FromValue,
                          &QORCstVal_Side_Signed_FromOppositeValue, &QORCstVal_Side_Undefined},
            orientationValues = {&QORCstVal_Orient_Same, &QORCstVal_Orient_Opposite, &QORCstVal_Orient_Undefined},
            configurationValues = {&QORCstVal_Parallelism_NoParallel, &QORCstVal_Parallelism_Parallel,
                                   &QORCstVal_Parallelism_Same, &QORCstVal_Parallelism_Opposite},
            axisValues = {&QORCstVal_RefAxis_1, &QORCstVal_RefAxis_2, &QORCstVal_RefAxis_3};

[[noreturn]] void RefuseValue(const char* function) {
  QORMfStatic::TraceCst((std::string(function) + ": input value not recognized").c_str(), 0);
  MfRefuse(function);
}

QORUnicodeString GetInternal(const char* function, const Texts& texts, int value) {
  TracedCall call(function, value);
  if (value < 0 || value >= int(texts.size())) RefuseValue(function);
  return call.Answer(**(texts.begin() + value));
}

template <class Value>
Value GetExternal(const char* function, const Texts& texts, const QORUnicodeString& text) {
  TracedCall call(function, text);
  auto* found = std::ranges::find_if(texts, [&](auto* known) { return *known == text; });
  if (found == texts.end()) RefuseValue(function);
  return Value(call.Answer(int(found - texts.begin())));
}
}  // namespace

int QORMmCstExt::GetIntPartCstType(QorConstraintType type) {
  return GetInternalType("GetInternalPrtCstType", "GetInternalPrtCstType: input constraint type not recognized", type,
                         &TypeRow::ofPart, NoPartType);
}

int QORMmCstExt::GetIntSketchCstType(QorConstraintType type) {
  return GetInternalType("GetInternalSketchCstType", "GetInternalSketchCstType:input constraint type not recognized",
                         type, &TypeRow::ofSketch, NoSketchType);
}

QorConstraintType QORMmCstExt::GetExternalCstType(int type) {
  TracedCall call("GetExternalCstType", type);
  const TypeRow* row = type == NoPartType         ? nullptr
                       : type == DirectedDistance ? RowOf(QorConstraintType_Distance, &TypeRow::type)
                                                  : RowOf(type, &TypeRow::ofPart);
  if (!row) {
    QORMfStatic::TraceCst("GetExternalCstType: input constraint type not recognized", 0);
    MfRefuse("GetExternalCstType");
  }
  return QorConstraintType(call.Answer(row->type));
}

QorConstraintStatus QORMmCstExt::GetExternalCstStatus(QORCstStatus status) {
  static const std::pair<QORCstStatus, QorConstraintStatus> known[] = {
      {CstStatus_True, QorConstraintStatus_True},
      {CstStatus_False, QorConstraintStatus_False},
      {CstStatus_False_Imp_Attr, QorConstraintStatus_False_Attr},
      {CstStatus_False_Val_Attr, QorConstraintStatus_False_Attr},
      {CstStatus_False_Value, QorConstraintStatus_False_Value},
      {CstStatus_False_Usr, QorConstraintStatus_False_Usr},
      {CstStatus_False_Broken, QorConstraintStatus_False_Broken}};
  TracedCall call("GetExternalCstStatus", int(status));
  for (auto& [internal, external] : known)
    if (internal == status) return QorConstraintStatus(call.Answer(int(external)));
  QORMfStatic::TraceCst("QORMmCstExt::GetExternalCstStatus Unknown Internal Status", 0);
  return QorConstraintStatus_False;
}

QORUnicodeString QORMmCstExt::GetInternalCstMode(QorConstraintMode mode) {
  return GetInternal("GetInternalCstMode", modeValues, mode);
}

QorConstraintMode QORMmCstExt::GetExternalCstMode(const QORUnicodeString& mode) {
  return GetExternal<QorConstraintMode>("GetExternalCstMode", modeValues, mode);
}

QORUnicodeString QORMmCstExt::GetInternalCstSide(QorConstraintSide side) {
  return GetInternal("GetInternalCstSide", sideValues, side);
}

QorConstraintSide QORMmCstExt::GetExternalCstSide(const QORUnicodeString& side) {
  return GetExternal<QorConstraintSide>("GetExternalCstSide", sideValues, side);
}

QORUnicodeString QORMmCstExt::GetInternalCstOrient(QorConstraintOrientation orientation) {
  return GetInternal("GetInternalCstOrient", orientationValues, orientation);
}

QorConstraintOrientation QORMmCstExt::GetExternalCstOrient(const QORUnicodeString& orientation) {
  return GetExternal<QorConstraintOrientation>("GetExternalCstOrient", orientationValues, orientation);
}

QORUnicodeString QORMmCstExt::GetInternalCstDistConfig(QorConstraintDistConfig configuration) {
  return GetInternal("GetInternalCstDistConfig", configurationValues, configuration);
}

QorConstraintDistConfig QORMmCstExt::GetExternalCstDistConfig(const QORUnicodeString& configuration) {
  return GetExternal<QorConstraintDistConfig>("GetExternalCstDistConfig", configurationValues, configuration);
}

QORUnicodeString QORMmCstExt::GetInternalCstRefAxis(QorConstraintRefAxis axis) {
  return GetInternal("GetInternalCstRefAxis", axisValues, axis);
}

QorConstraintRefAxis QORMmCstExt::GetExternalCstRefAxis(const QORUnicodeString& axis) {
  return GetExternal<QorConstraintRefAxis>("GetExternalCstRefAxis", axisValues, axis);
}
