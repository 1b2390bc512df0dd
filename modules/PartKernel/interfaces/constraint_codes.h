#pragma once

// Types and states of constraints, kinds of their elements, states of blocs.

// What GetCstType of a constraint answers. Documents store the names, "CstType_Distance" for example.
enum QORCstTypeCode : int {
  CstType_Reference = 1,
  CstType_Distance,
  CstType_On,
  CstType_Concentric,
  CstType_Tangent,
  CstType_Length,
  CstType_Angle,
  CstType_AnglePlanar,
  CstType_Parallel,
  CstType_ParallelAxis,
  CstType_Perpend,
  CstType_PerpendAxis,
  CstType_Radius,
  CstType_Symmetry,
  CstType_Equidistant,
  CstType_Chamfer,
  CstType_ChamferPerpend,
  CstType_DistanceDirected,
  CstType_AngleInternal
};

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
