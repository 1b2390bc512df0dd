#include "PartKernel/constraints/making/cst_type_rules.h"

#include <algorithm>
#include <cstring>

#include "PartFacets/constraint_vocabulary.h"

static constexpr int None = QORFeatureType_None, Point = QORFeatureType_Point, Line = QORFeatureType_Line,
                     Circle = QORFeatureType_Circle, Plane = QORFeatureType_Plane, Sphere = QORFeatureType_Sphere,
                     Cylinder = QORFeatureType_Cylinder, Cone = QORFeatureType_Cone, Line2D = QORFeatureType_Line2D,
                     Ellipse2D = QORFeatureType_Ellipse2D;

using CstAttributes = QORListValQORUnicodeString;
using Kinds = std::vector<int>;

static bool IsOneOf(int kind, const Kinds& kinds) { return std::ranges::count(kinds, kind) != 0; }

// --- Attributes ---

struct AttributesOfPair {
  int kind1, kind2;  // in either order
  CstAttributes attributes;
};

static CstAttributes FindPair(const std::vector<AttributesOfPair>& pairs, int kind1, int kind2) {
  for (auto& pair : pairs)
    if ((pair.kind1 == kind1 && pair.kind2 == kind2) || (pair.kind1 == kind2 && pair.kind2 == kind1))
      return pair.attributes;
  return {};
}

static CstAttributes DistanceAttributes(QORFeatureType kind1, QORFeatureType kind2) {
  static const CstAttributes side{QORCstAttr_Side}, sideAndOrientation{QORCstAttr_Side, QORCstAttr_Orientation};
  static const std::vector<AttributesOfPair> pairs = {
      {Point, Plane, side},
      {Point, Sphere, side},
      {Point, Cylinder, side},
      {Line, Plane, side},
      {Line, Sphere, side},
      {Line, Line, {QORCstAttr_Parallelism}},
      {Line, Cylinder, {QORCstAttr_Side, QORCstAttr_Parallelism}},
      {Plane, Plane, sideAndOrientation},
      {Plane, Sphere, sideAndOrientation},
      {Plane, Cylinder, sideAndOrientation},
      {Sphere, Sphere, sideAndOrientation},
      {Sphere, Cylinder, sideAndOrientation},
      {Cylinder, Cylinder, {QORCstAttr_Side, QORCstAttr_Orientation, QORCstAttr_Parallelism}}};
  return FindPair(pairs, kind1, kind2);
}

static CstAttributes OnAttributes(QORFeatureType kind1, QORFeatureType kind2) {
  static const CstAttributes orientation{QORCstAttr_Orientation};
  static const std::vector<AttributesOfPair> pairs = {{Line, Line, orientation},   {Line, Cylinder, orientation},
                                                      {Plane, Plane, orientation}, {Cylinder, Cylinder, orientation},
                                                      {Sphere, Cone, orientation}, {Circle, Sphere, orientation},
                                                      {Circle, Cone, orientation}};
  return FindPair(pairs, kind1, kind2);
}

static CstAttributes TangentAttributes(QORFeatureType kind1, QORFeatureType kind2) {
  static const CstAttributes orientation{QORCstAttr_Orientation};
  static const std::vector<AttributesOfPair> pairs = {
      {Plane, Sphere, orientation},
      {Plane, Cylinder, orientation},
      {Sphere, Sphere, orientation},
      {Sphere, Cylinder, orientation},
      {Sphere, Cone, orientation},
      {Cone, Cone, orientation},
      {Cylinder, Cylinder, {QORCstAttr_Orientation, QORCstAttr_Parallelism}}};
  return FindPair(pairs, kind1, kind2);
}

static CstAttributes AngleAttributes(QORFeatureType kind1, QORFeatureType kind2) {
  static const CstAttributes both{QORCstAttr_Orientation, QORCstAttr_Side};
  static const std::vector<AttributesOfPair> pairs = {
      {Line, Line, both},     {Line, Plane, both},       {Plane, Plane, both}, {Line, Ellipse2D, both},
      {Line2D, Line2D, both}, {Line2D, Ellipse2D, both}, {Line2D, Line, both}};
  return FindPair(pairs, kind1, kind2);
}

static CstAttributes ParallelAttributes(QORFeatureType kind1, QORFeatureType kind2) {
  static const std::vector<AttributesOfPair> pairs = {{Line, Line, {QORCstAttr_Orientation}},
                                                      {Plane, Plane, {QORCstAttr_Orientation}}};
  return FindPair(pairs, kind1, kind2);
}

static CstAttributes PerpendAttributes(QORFeatureType kind1, QORFeatureType kind2) {
  return FindPair({{Line, Plane, {QORCstAttr_Orientation}}}, kind1, kind2);
}

static CstAttributes AnglePlanarAttributes(QORFeatureType, QORFeatureType) {
  return {QORCstAttr_Side, QORCstAttr_Orientation};
}

static CstAttributes AxisAttributes(bool oriented) {
  CstAttributes attributes{QORCstAttr_RefAxis};
  if (oriented) attributes.Append(QORCstAttr_Orientation);
  return attributes;
}

static CstAttributes ParallelAxisAttributes(QORFeatureType kind1, QORFeatureType) {
  return AxisAttributes(kind1 == QORFeatureType_Line);
}

static CstAttributes PerpendAxisAttributes(QORFeatureType kind1, QORFeatureType) {
  return AxisAttributes(kind1 == QORFeatureType_Plane);
}

static CstAttributes RadiusAttributes(QORFeatureType, QORFeatureType) {
  return {QORCstAttr_Dimension, QORCstAttr_DimensionAxis};
}

static CstAttributes CylinderRadiusAttributes(QORFeatureType, QORFeatureType) { return {QORCstAttr_Dimension}; }

// --- Kinds in space. An element whose kind cannot be told yet, first of all, may be anything. ---

struct KindsOfSecond {
  Kinds first;
  Kinds both, measured;  // seconds that allow both modes, and those that allow only measuring
};

// The order of the elements matters here.
static QORCstElemValidity FindSecond(const std::vector<KindsOfSecond>& rows, const CstElementKind& kind) {
  QORFeatureType first = kind(1), second = kind(2);
  if (first == None) return ConstrainedOrMeasured;
  for (auto& row : rows) {
    if (!IsOneOf(first, row.first)) continue;
    if (IsOneOf(second, row.both)) return ConstrainedOrMeasured;
    if (IsOneOf(second, row.measured)) return MeasuredOnly;
  }
  return NoConstraint;
}

static QORCstElemValidity BothModes(bool allowed) { return allowed ? ConstrainedOrMeasured : NoConstraint; }

static QORCstElemValidity DistanceKinds(const CstElementKind& kind) {
  static const Kinds simple = {None, Point, Line, Plane, Sphere, Cylinder};
  static const std::vector<KindsOfSecond> rows = {{{Point, Line, Plane}, simple, {Circle, Line2D}},
                                                  {{Circle}, {}, {None, Line, Circle, Plane, Line2D}},
                                                  {{Sphere}, simple, {}},
                                                  {{Cylinder}, simple, {Circle}},
                                                  {{Cone}, {None, Cone}, {}},
                                                  {{Line2D}, {}, {Point, Line, Circle, Plane}}};
  return FindSecond(rows, kind);
}

static QORCstElemValidity DistanceDirectedKinds(const CstElementKind& kind) {
  static const std::vector<KindsOfSecond> rows = {{{Point, Line, Plane}, {None, Point, Line, Plane}, {}},
                                                  {{Sphere}, {None, Sphere}, {}},
                                                  {{Cylinder}, {None, Cylinder}, {}},
                                                  {{Cone}, {None, Cone}, {}}};
  return IsOneOf(kind(3), {None, Line}) ? FindSecond(rows, kind) : NoConstraint;
}

static QORCstElemValidity OnKinds(const CstElementKind& kind) {
  static const std::vector<KindsOfSecond> rows = {{{Point}, {None, Point, Line, Plane, Sphere, Cylinder}, {}},
                                                  {{Line}, {None, Point, Line, Plane, Cylinder, Cone}, {}},
                                                  {{Circle}, {None, Sphere, Cone}, {}},
                                                  {{Plane}, {None, Point, Line, Plane}, {}},
                                                  {{Sphere}, {None, Point, Circle, Sphere, Cone}, {}},
                                                  {{Cylinder}, {None, Point, Line, Cylinder}, {}},
                                                  {{Cone}, {None, Circle, Sphere, Cone}, {}}};
  return FindSecond(rows, kind);
}

static QORCstElemValidity AngleKinds(const CstElementKind& kind) {
  static const std::vector<KindsOfSecond> rows = {
      {{Line}, {None, Line, Plane}, {Line2D}}, {{Plane}, {None, Line, Plane}, {}}, {{Line2D}, {}, {Line}}};
  return FindSecond(rows, kind);
}

static QORCstElemValidity DirectionKinds(const CstElementKind& kind) {  // parallel and perpendicular elements
  static const std::vector<KindsOfSecond> rows = {{{Line, Plane}, {None, Line, Plane}, {}}};
  return FindSecond(rows, kind);
}

static QORCstElemValidity AxisKinds(const CstElementKind& kind) {
  return BothModes(IsOneOf(kind(1), {None, Line, Plane}));
}

static bool ArePlanes(const CstElementKind& kind) {
  return kind(1) == None || (kind(1) == Plane && IsOneOf(kind(2), {None, Plane}));
}

static QORCstElemValidity AnglePlanarKinds(const CstElementKind& kind) {
  return BothModes(ArePlanes(kind) && IsOneOf(kind(3), {None, Line}));
}

static QORCstElemValidity ChamferKinds(const CstElementKind& kind) {
  return BothModes(ArePlanes(kind) && IsOneOf(kind(3), {None, Plane}));
}

static QORCstElemValidity ChamferPerpendKinds(const CstElementKind& kind) { return BothModes(ArePlanes(kind)); }

// Sizes of solids are measured in space: their features drive them.
static QORCstElemValidity MeasuredKind(const CstElementKind& kind, const Kinds& kinds) {
  return IsOneOf(kind(1), kinds) ? MeasuredOnly : NoConstraint;
}

static QORCstElemValidity LengthKinds(const CstElementKind& kind) { return MeasuredKind(kind, {None, Line}); }

static QORCstElemValidity RadiusKinds(const CstElementKind& kind) {
  return MeasuredKind(kind, {None, Circle, Sphere, Cylinder});
}

static QORCstElemValidity AngleInternalKinds(const CstElementKind& kind) { return MeasuredKind(kind, {None, Cone}); }

// --- Types ---

// clang-format off
static const std::vector<CstTypeRules> cstTypes = {
    // name, built as, elements, values, attributes, modes, checked elements, kinds in space, solved elements
    {"Reference",        "Reference",        1, {},                     nullptr,                  ConstrainedOnly,       1, nullptr,               0},
    {"Distance",         "Distance",         2, {{"Length", "Offset"}}, DistanceAttributes,       ConstrainedOrMeasured, 2, DistanceKinds,         2},
    {"On",               "On",               2, {},                     OnAttributes,             ConstrainedOrMeasured, 2, OnKinds,               2},
    {"Concentric",       "Concentric",       2, {},                     nullptr,                  ConstrainedOrMeasured, 2, nullptr,               0},
    {"Tangent",          "Tangent",          2, {},                     TangentAttributes,        ConstrainedOrMeasured, 2, nullptr,               0},
    {"Length",           "Length",           1, {{"Length", "Length"}}, nullptr,                  ConstrainedOrMeasured, 1, LengthKinds,           0},
    {"Angle",            "Angle",            2, {{"Angle", "Angle"}},   AngleAttributes,          ConstrainedOrMeasured, 2, AngleKinds,            2},
    {"AnglePlanar",      "AnglePlanar",      3, {{"Angle", "Angle"}},   AnglePlanarAttributes,    ConstrainedOrMeasured, 3, AnglePlanarKinds,      3},
    {"Parallel",         "Parallel",         2, {},                     ParallelAttributes,       ConstrainedOrMeasured, 2, DirectionKinds,        2},
    {"ParallelAxis",     "ParallelAxis",     1, {},                     ParallelAxisAttributes,   ConstrainedOrMeasured, 1, AxisKinds,             1},
    {"Perpend",          "Perpend",          2, {},                     PerpendAttributes,        ConstrainedOrMeasured, 2, DirectionKinds,        2},
    {"PerpendAxis",      "PerpendAxis",      1, {},                     PerpendAxisAttributes,    ConstrainedOrMeasured, 1, AxisKinds,             1},
    {"Radius",           "Radius",           1, {{"Length", "Radius"}}, RadiusAttributes,         ConstrainedOrMeasured, 1, RadiusKinds,           1},
    {"Symmetry",         "Symmetry",         3, {},                     nullptr,                  ConstrainedOrMeasured, 3, nullptr,               0},
    {"Equidistant",      "Equidistant",      3, {},                     nullptr,                  ConstrainedOrMeasured, 3, nullptr,               0},
    {"Chamfer",          "Chamfer",          3, {{"Length", "Length"}, {"Angle", "Angle"}, {"Length", "Length"}, {"Angle", "Angle"}},
                                                                        nullptr,                  ConstrainedOrMeasured, 3, ChamferKinds,          3},
    {"ChamferPerpend",   "ChamferPerpend",   2, {{"Length", "Length"}, {"Angle", "Angle"}},
                                                                        nullptr,                  ConstrainedOrMeasured, 2, ChamferPerpendKinds,   2},
    {"DistanceDirected", "DistanceDirected", 3, {{"Length", "Offset"}}, DistanceAttributes,       ConstrainedOrMeasured, 2, DistanceDirectedKinds, 2},
    {"AngleInternal",    "AngleInternal",    1, {{"Angle", "Angle"}},   nullptr,                  ConstrainedOrMeasured, 1, AngleInternalKinds,    0},
    {"CylinderRadius",   "Distance",         2, {{"Length", "Radius"}}, CylinderRadiusAttributes, ConstrainedOrMeasured, 1, nullptr,               0},
    {"Horizontal",       "Parallel",         2, {},                     ParallelAttributes,       ConstrainedOrMeasured, 2, nullptr,               0},
    {"Vertical",         "Parallel",         2, {},                     ParallelAttributes,       ConstrainedOrMeasured, 2, nullptr,               0},
    {"MajorRadius",      "Radius",           1, {{"Length", "Radius"}}, RadiusAttributes,         ConstrainedOrMeasured, 1, nullptr,               0},
    {"MinorRadius",      "Radius",           1, {{"Length", "Radius"}}, RadiusAttributes,         ConstrainedOrMeasured, 1, nullptr,               0},
    {"MiddlePoint",      "Concentric",       2, {},                     nullptr,                  ConstrainedOrMeasured, 2, nullptr,               0},
};

// clang-format on

const CstTypeRules* CstTypeRules::Find(const char* name) {
  auto found = std::ranges::find_if(cstTypes, [&](const CstTypeRules& type) { return !strcmp(type.name, name); });
  return found == cstTypes.end() ? nullptr : &*found;
}
