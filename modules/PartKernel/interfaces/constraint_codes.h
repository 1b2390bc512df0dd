#pragma once
// Types and states of constraints, kinds of their elements, states of blocs.
#include "PartFacets/constraint_types.h"

// What GetCstType of a constraint answers. Documents store the names, "CstType_Distance" for example.
#define QOR_TYPE_CODE(NAME, SHORT, CODE, ...) CstType_##NAME = CODE,

enum QORCstTypeCode : int { QOR_CONSTRAINT_TYPES(QOR_TYPE_CODE) };

#undef QOR_TYPE_CODE

enum QORCstStatus : int {
  CstStatus_ERROR,
  CstStatus_True,
  CstStatus_False,
  CstStatus_False_Imp_Attr,
  CstStatus_False_Val_Attr,
  CstStatus_False_Value,
  CstStatus_False_Usr,
  CstStatus_False_Broken
};

enum QORCstElemValidity : int { NoConstraint, MeasuredOnly, ConstrainedOnly, ConstrainedOrMeasured };

// 0 is answered for any other stored value, here and below.
enum QORBlocFix : int { Fixed = 1, Unfixed, ForNextUpdate };

enum QORBlocRigid : int { QORBlocRigid_Rigid = 1, QORBlocRigid_NotRigid };

enum QORFeatureType : int {
  QORFeatureType_None = 0,
  QORFeatureType_Point = 1,
  QORFeatureType_Line = 21,
  QORFeatureType_Circle = 22,
  QORFeatureType_Plane = 31,
  QORFeatureType_Sphere = 32,
  QORFeatureType_Cylinder = 33,
  QORFeatureType_Cone = 34,
  QORFeatureType_Line2D = 212,
  QORFeatureType_Ellipse2D = 232
};
