#pragma once
// The words of constraint attributes: names of the attributes, their values, and the types of constraints, which are
// the late types in the feature catalog too. Part documents store these texts.
#include "PartFacets/constraint_types.h"
#include "system/text.h"

// clang-format off
// Attributes; Crv1Param and Crv2Param hold numbers, the others one of the values below.
#define QOR_CONSTRAINT_ATTRIBUTES(WORD) \
  WORD(QORCstAttr_Type,          "CstAttr_Type") \
  WORD(QORCstAttr_Mode,          "CstAttr_Mode") \
  WORD(QORCstAttr_Reference,     "CstAttr_Reference") \
  WORD(QORCstAttr_Side,          "CstAttr_Side") \
  WORD(QORCstAttr_Orientation,   "CstAttr_Orientation") \
  WORD(QORCstAttr_Parallelism,   "CstAttr_Parallelism") \
  WORD(QORCstAttr_RefAxis,       "CstAttr_RefAxis") \
  WORD(QORCstAttr_Dimension,     "CstAttr_Dimension") \
  WORD(QORCstAttr_DimensionAxis, "CstAttr_DimensionAxis") \
  WORD(QORCstAttr_Direction,     "CstAttr_Direction") \
  WORD(QORCstAttr_AngSector,     "CstAttr_AngSector") \
  WORD(QORCstAttr_Crv1Param,     "CstAttr_Crv1Param") \
  WORD(QORCstAttr_Crv2Param,     "CstAttr_Crv2Param")

// Values of the other attributes.
#define QOR_CONSTRAINT_VALUES(WORD) \
  WORD(QORCstVal_Mode_Constrained,              "CstAttr_Mode_Constrained") \
  WORD(QORCstVal_Mode_Measured,                 "CstAttr_Mode_Measured") \
  WORD(QORCstVal_Reference_Absolute,            "CstAttr_Reference_Absolute") \
  WORD(QORCstVal_Reference_Relative,            "CstAttr_Reference_Relative") \
  WORD(QORCstVal_Side_Positive,                 "CstAttr_Side_Positive") \
  WORD(QORCstVal_Side_Negative,                 "CstAttr_Side_Negative") \
  WORD(QORCstVal_Side_Undefined,                "CstAttr_Side_Undefined") \
  WORD(QORCstVal_Side_Signed_FromValue,         "CstAttr_Side_Signed_FromValue") \
  WORD(QORCstVal_Side_Signed_FromOppositeValue, "CstAttr_Side_Signed_FromOppositeValue") \
  WORD(QORCstVal_Orient_Same,                   "CstAttr_Orient_Same") \
  WORD(QORCstVal_Orient_Opposite,               "CstAttr_Orient_Opposite") \
  WORD(QORCstVal_Orient_Undefined,              "CstAttr_Orient_Undefined") \
  WORD(QORCstVal_Parallelism_Same,              "CstAttr_Parallelism_Same") \
  WORD(QORCstVal_Parallelism_Opposite,          "CstAttr_Parallelism_Opposite") \
  WORD(QORCstVal_Parallelism_Parallel,          "CstAttr_Parallelism_Parallel") \
  WORD(QORCstVal_Parallelism_NoParallel,        "CstAttr_Parallelism_NoParallel") \
  WORD(QORCstVal_RefAxis_1,                     "CstAttr_RefAxis_1") \
  WORD(QORCstVal_RefAxis_2,                     "CstAttr_RefAxis_2") \
  WORD(QORCstVal_RefAxis_3,                     "CstAttr_RefAxis_3") \
  WORD(QORCstVal_Dimension_x1,                  "CstAttr_Dimension_x1") \
  WORD(QORCstVal_Dimension_x2,                  "CstAttr_Dimension_x2") \
  WORD(QORCstVal_DimensionAxis_1,               "CstAttr_DimensionAxis_1") \
  WORD(QORCstVal_DimensionAxis_2,               "CstAttr_DimensionAxis_2") \
  WORD(QORCstVal_Direction_None,                "CstAttr_Direction_None") \
  WORD(QORCstVal_Direction_1,                   "CstAttr_Direction_1") \
  WORD(QORCstVal_Direction_2,                   "CstAttr_Direction_2") \
  WORD(QORCstVal_Direction_3,                   "CstAttr_Direction_3") \
  WORD(QORCstVal_AngSector_1,                   "CstAttr_AngSector_1") \
  WORD(QORCstVal_AngSector_2,                   "CstAttr_AngSector_2") \
  WORD(QORCstVal_AngSector_3,                   "CstAttr_AngSector_3") \
  WORD(QORCstVal_AngSector_4,                   "CstAttr_AngSector_4")

// Other names of the modes, and the text given for a mode that is neither.
#define QOR_CONSTRAINT_MODES(WORD) \
  WORD(CstMode_Undefined, "CstAttr_Mode_Measured") \
  WORD(CstMode_Signed,    "CstAttr_Mode_Constrained") \
  WORD(CstMode_Unsigned,  "CstAttr_Mode_Constrained") \
  WORD(CstMode_ERROR,     "ERROR")

#define QOR_WORD(NAME, TEXT) extern const QORUnicodeString NAME;
QOR_CONSTRAINT_ATTRIBUTES(QOR_WORD)
QOR_CONSTRAINT_VALUES(QOR_WORD)
QOR_CONSTRAINT_MODES(QOR_WORD)
#undef QOR_WORD
#define QOR_TYPE_WORD(NAME, ...) extern const QORUnicodeString QORCstVal_Type_##NAME;
QOR_CONSTRAINT_TYPES(QOR_TYPE_WORD)
QOR_CONSTRAINT_VARIANTS(QOR_TYPE_WORD)
#undef QOR_TYPE_WORD
// clang-format on
