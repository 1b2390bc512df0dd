// Constraints in the words of scripts and in those of the modeler: one table for each.
#include <algorithm>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartScript/constraints/QORMmCstExt.h"
#include "knowledge/outside/sketch_codes.h"
#include "scripting/dispatch.h"

namespace {
constexpr int NoPartType = 0, NoSketchType = QOR2DCstType_None;

#define TYPE_ROW(NAME, SHORT, CODE, NUMBER, SKETCH, ...) {NUMBER, CODE, SKETCH},

// By the numbers of scripts. The first row of a number tells what the type is in parts and sketches.
const struct TypeRow {
  int type, ofPart, ofSketch;
} types[] = {{QorConstraintType_Horizontal, NoPartType, QOR2DCstType_Horizontal},
             {QorConstraintType_Vertical, NoPartType, QOR2DCstType_Vertical},
             {QorConstraintType_MiddlePoint, NoPartType, QOR2DCstType_MiddlePoint},
             {QorConstraintType_SketchRadius, NoPartType, QOR2DCstType_ArcRadius},
             QOR_CONSTRAINT_TYPES(TYPE_ROW)};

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

[[noreturn]] void RefuseValue(const char* function, const std::string& why) {
  QORMfStatic::TraceCst((std::string(function) + ": input value not recognized").c_str(), 0);
  qor::WhyCallFailed() = why;
  MfRefuse(function);
}

QORUnicodeString GetInternal(const char* function, const Texts& texts, int value) {
  TracedCall call(function, value);
  if (value < 0 || value >= int(texts.size()))
    RefuseValue(function,
                std::to_string(value) + " is none of its values, which are 0 to " + std::to_string(texts.size() - 1));
  return call.Answer(**(texts.begin() + value));
}

template <class Value>
Value GetExternal(const char* function, const Texts& texts, const QORUnicodeString& text) {
  TracedCall call(function, text);
  auto* found = std::ranges::find_if(texts, [&](auto* known) { return *known == text; });
  if (found == texts.end()) RefuseValue(function, "scripts know no \"" + text.ToUtf8() + "\"");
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
  bool isTold = type != NoPartType && type != CstType_AngleInternal;
  const TypeRow* row = isTold ? RowOf(type, &TypeRow::ofPart) : nullptr;
  if (!row) {
    QORMfStatic::TraceCst("GetExternalCstType: input constraint type not recognized", 0);
    MfRefuse("GetExternalCstType");
  }
  return QorConstraintType(call.Answer(row->type));
}

int QORMmCstExt::GetExternalSketchCstType(int type) {
  const TypeRow* row = type == NoSketchType ? nullptr : RowOf(type, &TypeRow::ofSketch);
  return row ? row->type : -1;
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
