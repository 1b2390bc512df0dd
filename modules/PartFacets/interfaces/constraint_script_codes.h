#pragma once
// Values of constraints in scripts.
#include "PartFacets/constraint_types.h"

#define QOR_TYPE_NUMBER(NAME, SHORT, CODE, NUMBER, ...) QorConstraintType_##NAME = NUMBER,

enum QorConstraintType : int {
  QorConstraintType_Horizontal = 10,
  QorConstraintType_Vertical = 13,
  QorConstraintType_MiddlePoint = 16,
  QorConstraintType_SketchRadius = 26,
  QOR_CONSTRAINT_TYPES(QOR_TYPE_NUMBER)
};

#undef QOR_TYPE_NUMBER

enum QorConstraintMode : int { QorConstraintMode_Constrained = 0, QorConstraintMode_Measured = 1 };

enum QorConstraintStatus : int {
  QorConstraintStatus_True = 0,
  QorConstraintStatus_False = 1,
  QorConstraintStatus_False_Attr = 2,
  QorConstraintStatus_False_Value = 3,
  QorConstraintStatus_False_Usr = 4,
  QorConstraintStatus_False_Broken = 5
};

enum QorConstraintSide : int {
  QorConstraintSide_Positive = 0,
  QorConstraintSide_Negative = 1,
  QorConstraintSide_Signed_FromValue = 2,
  QorConstraintSide_Signed_FromOppositeValue = 3,
  QorConstraintSide_Undefined = 4
};

enum QorConstraintOrientation : int {
  QorConstraintOrientation_Same = 0,
  QorConstraintOrientation_Opposite = 1,
  QorConstraintOrientation_Undefined = 2
};

enum QorConstraintDistConfig : int {
  QorConstraintDistConfig_NoParallel = 0,
  QorConstraintDistConfig_Parallel = 1,
  QorConstraintDistConfig_Same = 2,
  QorConstraintDistConfig_Opposite = 3
};

enum QorConstraintDistDirection : int {
  QorConstraintDistDirection_None = 0,
  QorConstraintDistDirection_1 = 1,
  QorConstraintDistDirection_2 = 2,
  QorConstraintDistDirection_3 = 3
};

enum QorConstraintAngleSector : int {
  QorConstraintAngleSector_1 = 0,
  QorConstraintAngleSector_2 = 1,
  QorConstraintAngleSector_3 = 2,
  QorConstraintAngleSector_4 = 3
};

enum QorConstraintRefAxis : int { QorConstraintRefAxis_1 = 0, QorConstraintRefAxis_2 = 1, QorConstraintRefAxis_3 = 2 };

enum QorConstraintRefType : int { QorConstraintRefType_Relative = 0, QorConstraintRefType_Absolute = 1 };
