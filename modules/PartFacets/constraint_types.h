#pragma once
// All types of constraints. From this list follow their names and codes in all libraries, their start-ups and the
// classes that answer for them. Documents and scripts keep what stands here, so new types go behind the others.
//
//   name     behind "CstType_" in documents, and in constants: CstType_On, QORCstVal_Type_On, QorConstraintType_On
//   short    in the names of its classes, as QORMfCstOnData
//   code     of its constraints in a part
//   number   in scripts, whose numbers are settled: a new type takes that of its closest relative
//   sketch   its code in sketches
//   texts    the file with its name for people and its icon

// clang-format off
#define QOR_CONSTRAINT_TYPES(TYPE) \
  /*   name              short    code number sketch                         texts            */ \
  TYPE(Reference,        Ref,      1,   0,    QOR2DCstType_Reference,        QORMfRefType)       \
  TYPE(Distance,         Dist,     2,   1,    QOR2DCstType_Distance,         QORMfDistType)      \
  TYPE(On,               On,       3,   2,    QOR2DCstType_On,               QORMfOnType)        \
  TYPE(Concentric,       Conc,     4,   3,    QOR2DCstType_Concentric,       QORMfConcType)      \
  TYPE(Tangent,          Tgt,      5,   4,    QOR2DCstType_Tangent,          QORMfTgtType)       \
  TYPE(Length,           Len,      6,   5,    QOR2DCstType_Length,           QORMfLenType)       \
  TYPE(Angle,            Ang,      7,   6,    QOR2DCstType_Angle,            QORMfAngType)       \
  TYPE(AnglePlanar,      AngPl,    8,   7,    QOR2DCstType_None,             QORMfAngPlType)     \
  TYPE(Parallel,         Para,     9,   8,    QOR2DCstType_Parallel,         QORMfParaType)      \
  TYPE(ParallelAxis,     ParaAx,  10,   9,    QOR2DCstType_None,             QORMfParaAxType)    \
  TYPE(Perpend,          Perp,    11,  11,    QOR2DCstType_Perpend,          QORMfPerpType)      \
  TYPE(PerpendAxis,      PerpAx,  12,  12,    QOR2DCstType_None,             QORMfPerpAxType)    \
  TYPE(Radius,           Rad,     13,  14,    QOR2DCstType_Radius,           QORMfRadType)       \
  TYPE(Symmetry,         Sym,     14,  15,    QOR2DCstType_Symmetry,         QORMfSymType)       \
  TYPE(Equidistant,      Equi,    15,  17,    QOR2DCstType_EquidistantPoint, QORMfEquiType)      \
  TYPE(Chamfer,          Chm,     16,  23,    QOR2DCstType_None,             QORMfChmType)       \
  TYPE(ChamferPerpend,   ChmPerp, 17,  24,    QOR2DCstType_None,             QORMfChmType)       \
  TYPE(DistanceDirected, DistDir, 18,   1,    QOR2DCstType_None,             QORMfDistTypeDir)   \
  TYPE(AngleInternal,    AngInt,  19,   6,    QOR2DCstType_None,             QORMfAngIntType)

// These are offered like types of their own. Their constraints get the type that is named last.
#define QOR_CONSTRAINT_VARIANTS(TYPE) \
  TYPE(Horizontal,     UserHor, Parallel)   \
  TYPE(Vertical,       UserVer, Parallel)   \
  TYPE(MiddlePoint,    UserMid, Concentric) \
  TYPE(MinorRadius,    UserMin, Radius)     \
  TYPE(MajorRadius,    UserMaj, Radius)     \
  TYPE(CylinderRadius, UserCyl, Distance)
// clang-format on
