#pragma once
// Codes of the sketcher.

// Its types of constraints with their codes, in the order in which people are offered them: those that have a value,
// then the others.
// clang-format off
#define QOR_SKETCH_CONSTRAINTS(TYPE) \
  TYPE(Distance,          1, Dimensional) \
  TYPE(Length,           10, Dimensional) \
  TYPE(Angle,             2, Dimensional) \
  TYPE(Radius,            4, Dimensional) \
  TYPE(MajorRadius,     101, Dimensional) \
  TYPE(MinorRadius,     102, Dimensional) \
  TYPE(Symmetry,          9, Geometric)   \
  TYPE(MiddlePoint,     106, Geometric)   \
  TYPE(EquidistantPoint,108, Geometric)   \
  TYPE(Reference,        11, Geometric)   \
  TYPE(On,                7, Geometric)   \
  TYPE(Concentric,        3, Geometric)   \
  TYPE(Tangent,           8, Geometric)   \
  TYPE(Parallel,          5, Geometric)   \
  TYPE(Perpend,           6, Geometric)   \
  TYPE(Horizontal,       12, Geometric)   \
  TYPE(Vertical,        100, Geometric)
// clang-format on

#define QOR_TYPE_CODE(NAME, CODE, ...) QOR2DCstType_##NAME = CODE,

enum QOR2DCstType : int {
  QOR2DCstType_None = 255,
  QOR2DCstType_ArcRadius = 109,  // people take it for a radius
  QOR_SKETCH_CONSTRAINTS(QOR_TYPE_CODE)
};

#undef QOR_TYPE_CODE

// Bits of the type word of a sketch element.
enum QOREltType : int {
  EltType_NOMODIFY = 1,  // may not be changed, as the axis
  EltType_PHANTOM = 2,   // stands for 3D geometry and is not shown
  EltType_AXIS = 4       // an axis line
};
