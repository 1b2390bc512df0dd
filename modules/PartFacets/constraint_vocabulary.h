#pragma once
// The words of constraint attributes: names of the attributes, their values, and the types of constraints, which are
// the late types in the feature catalog too. Part documents store these texts.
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

// Types; the first nineteen have the codes 1 to 19 in this order.
#define QOR_CONSTRAINT_TYPES(WORD) \
  WORD(QORCstVal_Type_Reference,        "CstType_Reference") \
  WORD(QORCstVal_Type_Distance,         "CstType_Distance") \
  WORD(QORCstVal_Type_On,               "CstType_On") \
  WORD(QORCstVal_Type_Concentric,       "CstType_Concentric") \
  WORD(QORCstVal_Type_Tangent,          "CstType_Tangent") \
  WORD(QORCstVal_Type_Length,           "CstType_Length") \
  WORD(QORCstVal_Type_Angle,            "CstType_Angle") \
  WORD(QORCstVal_Type_AnglePlanar,      "CstType_AnglePlanar") \
  WORD(QORCstVal_Type_Parallel,         "CstType_Parallel") \
  WORD(QORCstVal_Type_ParallelAxis,     "CstType_ParallelAxis") \
  WORD(QORCstVal_Type_Perpend,          "CstType_Perpend") \
  WORD(QORCstVal_Type_PerpendAxis,      "CstType_PerpendAxis") \
  WORD(QORCstVal_Type_Radius,           "CstType_Radius") \
  WORD(QORCstVal_Type_Symmetry,         "CstType_Symmetry") \
  WORD(QORCstVal_Type_Equidistant,      "CstType_Equidistant") \
  WORD(QORCstVal_Type_Chamfer,          "CstType_Chamfer") \
  WORD(QORCstVal_Type_ChamferPerpend,   "CstType_ChamferPerpend") \
  WORD(QORCstVal_Type_DistanceDirected, "CstType_DistanceDirected") \
  WORD(QORCstVal_Type_AngleInternal,    "CstType_AngleInternal") \
  WORD(QORCstVal_Type_Horizontal,       "CstType_Horizontal") \
  WORD(QORCstVal_Type_Vertical,         "CstType_Vertical") \
  WORD(QORCstVal_Type_MiddlePoint,      "CstType_MiddlePoint") \
  WORD(QORCstVal_Type_MinorRadius,      "CstType_MinorRadius") \
  WORD(QORCstVal_Type_MajorRadius,      "CstType_MajorRadius") \
  WORD(QORCstVal_Type_CylinderRadius,   "CstType_CylinderRadius")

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
QOR_CONSTRAINT_TYPES(QOR_WORD)
QOR_CONSTRAINT_VALUES(QOR_WORD)
QOR_CONSTRAINT_MODES(QOR_WORD)
#undef QOR_WORD
// clang-format on
