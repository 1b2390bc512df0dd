#pragma once

// Codes of the sketcher.

enum QOR2DCstType : int {
  QOR2DCstType_Distance = 1,
  QOR2DCstType_Angle = 2,
  QOR2DCstType_Concentric = 3,
  QOR2DCstType_Radius = 4,
  QOR2DCstType_Parallel = 5,
  QOR2DCstType_Perpend = 6,
  QOR2DCstType_On = 7,
  QOR2DCstType_Tangent = 8,
  QOR2DCstType_Symmetry = 9,
  QOR2DCstType_Length = 10,
  QOR2DCstType_Reference = 11,
  QOR2DCstType_Horizontal = 12,
  QOR2DCstType_Vertical = 100,
  QOR2DCstType_MajorRadius = 101,
  QOR2DCstType_MinorRadius = 102,
  QOR2DCstType_MiddlePoint = 106,
  QOR2DCstType_EquidistantPoint = 108,
  QOR2DCstType_ArcRadius = 109
};

// Bits of the type word of a sketch element.
enum QOREltType : int {
  EltType_NOMODIFY = 1,  // may not be changed, as the axis
  EltType_PHANTOM = 2,   // stands for 3D geometry and is not shown
  EltType_AXIS = 4       // an axis line
};
