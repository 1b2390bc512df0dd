// The feature catalog "MechMod.feat": the types of features, their attributes and the enumerations of constraints.
// Documents store instances of these types, so names, kinds, qualities and orders are a file format.
#include <map>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/catalog/QORCstSpecDefs.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMechanicalStartUpsFactory.h"
#include "PartKernel/interfaces/constraint_codes.h"
#include "features/startups.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORIEnumere.h"

namespace {
struct Kind {
  TCKind kind, elements = {};
};

constexpr Kind Integer{tk_integer}, Double{tk_double}, Text{tk_string}, Feature{tk_specobject}, Component{tk_component},
    Doubles{tk_list, tk_double}, Texts{tk_list, tk_string}, Features{tk_list, tk_specobject},
    Components{tk_list, tk_component};

struct Attribute {
  QORUnicodeString name;
  Kind kind;
  QORAttrInOut quality = sp_NEUTRAL;
  int start = 0;  // value of new instances, 0: none
  const char* requiredType = nullptr;
  int setting = 0;
};

using Attributes = std::vector<Attribute>;

struct Type {
  QORUnicodeString type, above;
  Attributes attributes;
  QORUnicodeString startUp = type;
};

struct Enumeration {
  QORUnicodeString name;
  QORListValQORUnicodeString values;
  QORUnicodeString start = values[1];  // of new constraints
};

const Attribute support{"Support", Feature, sp_IN};

const std::vector<Type> types = {
    {"MechanicalFeature", "", {}},
    {"MechanicalRoot", "MechanicalFeature", {{"_FtrList", Components}}},
    {"MechanicalPart",
     "MechanicalRoot",
     {{"MainTool", Feature, sp_NEUTRAL, 0, "MechanicalTool"},
      {"CurrentFeature", Feature},
      {"_ReferencePlanes", Features},
      {"_DefaultValuesObject", Feature},
      {"_PartProperties", Feature}}},
    {"MechanicalTool", "MechanicalRoot", {{"ResultOUT", Feature, sp_OUT}, {"VisuOnOff", Integer, sp_NEUTRAL, 1}}},
    {"HSXTool", "MechanicalRoot", {{"VisuOnOff", Integer, sp_NEUTRAL, 1}}, "Open_body"},
    {"OpenFeature", "HSXTool", {{"ResultIN", Feature, sp_IN}, {"ResultOUT", Feature, sp_OUT}}},
    {"MechanicalUserFeature",
     "MechanicalRoot",
     {{"ResultOUT", Feature, sp_OUT}, {"Transfo", Component, sp_IN}, {"VisuOnOff", Integer, sp_NEUTRAL, 1}}},
    {"MechanicalInternalFeature", "MechanicalFeature", {{"_FtrList", Components}}},
    {"GeometricalData", "MechanicalFeature", {}},
    {"GeometricalElement", "GeometricalData", {}},
    {"Geometrical2DWireFrame", "GeometricalElement", {{"_FtrList", Components}}},
    {"GeometricalElement3D", "GeometricalElement", {{"HideOnOff", Integer}}},
    {"Geometrical3DWireFrame", "GeometricalElement3D", {{"_FtrList", Components}}},
    {"Line", "Geometrical3DWireFrame", {}},
    {"Point", "Geometrical3DWireFrame", {}},
    {"Plane", "Geometrical3DWireFrame", {}},
    {"Solid", "GeometricalElement3D", {}},
    {"Skin", "GeometricalElement3D", {}},
    {"ImportedBody", "Solid", {}},
    {"MechanicalShapeFeature",
     "Solid",
     {{"_FtrList", Components},
      {"ResultIN", Feature, sp_IN},
      {"ResultOUT", Feature, sp_OUT, 0, nullptr, 1},
      {"Activity", Feature, sp_IN},
      {"fixed", Integer, sp_NEUTRAL, Unfixed}}},
    {"MechanicalFormFeature", "MechanicalShapeFeature", {}},
    {"MechanicalContextualFeature", "MechanicalShapeFeature", {}},
    {"GeometricalSubElement", "GeometricalData", {support, {"Label", Component, sp_IN}}},
    {"FeatureAXIS", "GeometricalSubElement", {support}},
    {"FeatureEXTREMITY", "GeometricalSubElement", {support}},
    {"FeaturePLANARSUBELEMENT", "GeometricalSubElement", {support}},
    {"FeatureFSUR", "GeometricalSubElement", {}},
    {"FeatureRSUR", "GeometricalSubElement", {{"AdjacentsLabels", Texts, sp_IN}}},
    {"FeatureFEDGE", "GeometricalSubElement", {}},
    {"FeatureREDGE", "GeometricalSubElement", {}},
    {"FeatureFVERTEX", "GeometricalSubElement", {}},
    {"FeatureBORDERREDGE", "GeometricalSubElement", {}},
    {"FeatureWIREREDGE", "GeometricalSubElement", {}},
    {"FeatureBORDERFVERTEX", "GeometricalSubElement", {}},
    {"FeatureWIREFVERTEX", "GeometricalSubElement", {}},
    {"FeaturePOINTONEDGE", "GeometricalSubElement", {support, {"Ratio", Double, sp_IN}}},
    {"FeatureBoundingPlane", "GeometricalSubElement", {support, {"Side", Text, sp_IN}}},
    {"FeatureSuperBRep", "MechanicalFeature", {{"Propagation", Feature, sp_IN}}},
    {"FeaturePropagation", "MechanicalFeature", {}},
    {"FeatureTangencyPropagation", "FeaturePropagation", {}},
    {"FeatureAdjacentPropagation", "FeaturePropagation", {}},
    {"Bloc", "MechanicalFeature", {{"bloc_children", Features}}},
    {"MechanicalPartProperties",
     "MechanicalFeature",
     {{"_FtrList", Components},
      {"ResultIN", Feature, sp_IN},
      {"Density", Feature, sp_IN},
      {"Mass", Feature, sp_OUT},
      {"Volume", Feature, sp_OUT},
      {"WetArea", Feature, sp_OUT},
      {"CenterOfGravity", Doubles},
      {"InertiaMatrix", Doubles}}},
    {"DefaultValuesBag", "", {}},
    {"MfInput", "", {{"PrdInput", Feature, sp_IN}}},
};

// Stands in a catalog of its own, "AxisSystem.feat".
const std::vector<Type> axisSystems = {
    {"AxisSystem",
     "GeometricalElement3D",
     {{"_Elts", Features, sp_IN}, {"_Coord", Features, sp_IN}, {"_Mode", Integer, sp_IN}}},
};

// Two types of constraints came later than the others.
const Type distanceDirected{QORCstVal_Type_DistanceDirected, "ConstraintType", {}},
    cylinderRadius{QORCstVal_Type_CylinderRadius, QORCstVal_Type_Distance, {}};

#define CONSTRAINT_TYPE(NAME, ...) {QORCstVal_Type_##NAME, "ConstraintType", {}},
#define CONSTRAINT_VARIANT(NAME, SHORT, ABOVE) {QORCstVal_Type_##NAME, QORCstVal_Type_##ABOVE, {}},
// Made together, as soon as one of them is wanted.
const std::vector<Type> constraintTypes = [] {
  std::vector<Type> all = {
      {"Constraint", "MechanicalFeature", {{"ftype", Feature}, {"mode", Feature}, {"_FtrList", Components, sp_IN}}},
      {"ConstraintASM", "Constraint", {}},
      {"ConstraintPRT", "Constraint", {{"elts", Features}}},
      {"ConstraintDYS", "ConstraintPRT", {}},
      {"ConstraintType", "MechanicalFeature", {}},
      QOR_CONSTRAINT_TYPES(CONSTRAINT_TYPE) QOR_CONSTRAINT_VARIANTS(CONSTRAINT_VARIANT)};
  std::erase_if(all, [](auto& type) { return type.type == distanceDirected.type || type.type == cylinderRadius.type; });
  return all;
}();

// What catalogs of earlier levels lack: added to types that exist.
const std::map<QORUnicodeString, Attributes> additions = {
    {"MechanicalFeature",
     {{"_FtrList", Components},
      {"fixed", Integer},
      {"rigid", Integer},
      {"bloc_children", Features},
      {"MMAlias", Text}}},
    {"MechanicalPart", {{"BodyForExternalReferences", Feature}, {"ExternalPartInputs", Features, sp_IN}}},
    {"GeometricalElement3D", {{"FromExternalSpecification", Component, sp_IN}}},
    {"Solid", {{"Activity", Feature, sp_IN}}},
    {"GeometricalSubElement",
     {{"BRepType", Integer},
      {"CurrentResolveScopeInfo", Integer},
      {"SuperBRep", Feature, sp_IN},
      {"IntersectionBRepShape1", Feature, sp_IN},
      {"IntersectionBRepShape2", Feature, sp_IN}}},
    {"Bloc", {{"Activity", Feature, sp_IN}}},
    {"FeaturePOINTONEDGE", {{"XptOnEdge", Double}, {"YptOnEdge", Double}, {"ZptOnEdge", Double}}},
    {"FeatureSuperBRep", {{"Secours", Components}, {"Inits", Components, sp_IN}}},
    {"Constraint",
     {{"values", Features},
      {"position", Doubles},
      {"father", Feature},
      {"Activity", Feature, sp_IN},
      {QORCstAttr_Orientation, Feature},
      {QORCstAttr_Side, Feature},
      {QORCstAttr_Parallelism, Feature},
      {QORCstAttr_Reference, Feature},
      {QORCstAttr_RefAxis, Feature},
      {QORCstAttr_Dimension, Feature},
      {QORCstAttr_DimensionAxis, Feature},
      {QORCstAttr_Direction, Feature},
      {QORCstAttr_Crv1Param, Feature},
      {QORCstAttr_Crv2Param, Feature}}},
    {"ConstraintPRT", {{"blocs", Features}}},
};

// A constraint starts undecided: with the first value a radius would be a diameter and a distance have a side.
const Enumeration enumerations[] = {
    {QORCstAttr_Mode, {QORCstVal_Mode_Constrained, QORCstVal_Mode_Measured}},
    {QORCstAttr_Side,
     {QORCstVal_Side_Positive, QORCstVal_Side_Negative, QORCstVal_Side_Undefined, QORCstVal_Side_Signed_FromValue,
      QORCstVal_Side_Signed_FromOppositeValue},
     QORCstVal_Side_Undefined},
    {QORCstAttr_Orientation,
     {QORCstVal_Orient_Same, QORCstVal_Orient_Opposite, QORCstVal_Orient_Undefined},
     QORCstVal_Orient_Undefined},
    {QORCstAttr_Parallelism,
     {QORCstVal_Parallelism_Same, QORCstVal_Parallelism_Opposite, QORCstVal_Parallelism_Parallel,
      QORCstVal_Parallelism_NoParallel},
     QORCstVal_Parallelism_NoParallel},
    {QORCstAttr_RefAxis, {QORCstVal_RefAxis_1, QORCstVal_RefAxis_2, QORCstVal_RefAxis_3}},
    {QORCstAttr_Dimension, {QORCstVal_Dimension_x1, QORCstVal_Dimension_x2}, QORCstVal_Dimension_x2},
    {QORCstAttr_DimensionAxis, {QORCstVal_DimensionAxis_1, QORCstVal_DimensionAxis_2}},
};
const Enumeration laterEnumerations[] = {
    {QORCstAttr_Direction,
     {QORCstVal_Direction_None, QORCstVal_Direction_1, QORCstVal_Direction_2, QORCstVal_Direction_3}},
    {QORCstAttr_Reference, {QORCstVal_Reference_Absolute, QORCstVal_Reference_Relative}},
};

// --- Finding, creating, completing ---

const Type& TypeOf(const QORUnicodeString& name) {
  for (auto* list : {&types, &axisSystems, &constraintTypes})
    for (auto& type : *list)
      if (type.type == name) return type;
  qor::Raise(new QORMfErrInternalError("no feature type " + name));
}

QORISpecObject_var Find(const Type& type, const QORIContainer_var& catalog) {
  return FindStartUp(QORISpecObject::ClassName(), type.startUp, type.type, catalog);
}

void Declare(const QORISpecObject_var& startUp, const Attributes& attributes) {
  for (auto& [name, kind, quality, start, requiredType, setting] : attributes) {
    QORISpecAttribute_var attribute = kind.kind == tk_list
                                          ? startUp->AddAttribute(name, kind.kind, kind.elements, quality)
                                      : requiredType ? startUp->AddAttribute(name, kind.kind, requiredType, quality)
                                                     : startUp->AddAttribute(name, kind.kind, quality);
    if (start) attribute->SetInteger(start);
    if (setting) attribute->SetSetting(setting);
  }
}

QORISpecObject_var Create(const Type& type, const QORIContainer_var& catalog) {
  if (QORISpecObject_var existing = Find(type, catalog)) return existing;
  QORISpecObject_var above = type.above.IsEmpty() ? nullptr : Create(TypeOf(type.above), catalog);
  QORISpecObject_var startUp =
      CreateStartUp(type.startUp, type.type, QORISpecObject::ClassName(), catalog, type.above, above);
  Declare(startUp, type.attributes);
  return startUp;
}

QORISpecObject_var Complete(const QORUnicodeString& type, const QORIContainer_var& catalog) {
  QORISpecObject_var existing = Find(TypeOf(type), catalog);
  if (existing) Declare(existing, additions.at(type));
  return existing;
}

template <int N>
void Create(const Enumeration (&list)[N], const QORIContainer_var& catalog) {
  QORICkeParmFactory_var parameters = catalog;
  for (auto& [name, values, start] : list) {
    if (FindStartUp(QORISpecObject::ClassName(), name, name, catalog)) continue;
    QORICkeParm_var type = parameters->MakeEnumType(name, values);
    type->PutText(start);
    type->SetUserAccess(QORCke::NoAccess);
  }
}

QORISpecObject_var CreateConstraints(const QORIContainer_var& catalog) {
  const Type& constraint = constraintTypes.front();
  if (QORISpecObject_var existing = Find(constraint, catalog)) return existing;
  for (auto& type : constraintTypes) Create(type, catalog);
  Create(enumerations, catalog);
  return Find(constraint, catalog);
}

QORISpecObject_var CompleteConstraintTypes(const QORIContainer_var& catalog) {
  QORISpecObject_var existing = Find(TypeOf("ConstraintType"), catalog);
  if (!existing) return nullptr;
  Create(distanceDirected, catalog);
  Create(TypeOf(QORCstVal_Type_AngleInternal), catalog);
  Create(laterEnumerations, catalog);
  return existing;
}

const qor::CatalogBuilder mechMod("MechMod.feat", [](const QORIContainer_var& catalog) {
  for (auto& type : types) Create(type, catalog);
  CreateConstraints(catalog);
  for (auto& [type, attributes] : additions) Complete(type, catalog);
  CompleteConstraintTypes(catalog);
  Create(cylinderRadius, catalog);
  QORCstSpecDefs().CreateAllStartup(catalog);
});
}  // namespace

// Operations that create a type are named after it, those that complete one as well.
#define QOR_CREATES_AS(NAME, TYPE) \
  QORISpecObject_var CreateStartUp##NAME(QORIContainer_var catalog) override { return Create(TypeOf(#TYPE), catalog); }
#define QOR_CREATES(TYPE) QOR_CREATES_AS(TYPE, TYPE)
#define QOR_COMPLETES(TYPE) \
  QORISpecObject_var UpgradeStartUp##TYPE(QORIContainer_var catalog) override { return Complete(#TYPE, catalog); }

class QORMfStartUpsFactory : public qor::Answers<qor::Object, QORIMechanicalStartUpsFactory> {
  QOR_CLASS(QORMfStartUpsFactory, QORBaseUnknown)
  QOR_CREATES(MechanicalFeature)
  QOR_COMPLETES(MechanicalFeature)
  QOR_CREATES(MechanicalRoot)
  QOR_CREATES(MechanicalPart)
  QOR_COMPLETES(MechanicalPart)
  QOR_CREATES(MechanicalShapeFeature)
  QOR_CREATES(MechanicalInternalFeature)
  QOR_CREATES(GeometricalData)
  QOR_CREATES(GeometricalElement)
  QOR_CREATES(GeometricalElement3D)
  QOR_COMPLETES(GeometricalElement3D)
  QOR_CREATES(Geometrical2DWireFrame)
  QOR_CREATES(Geometrical3DWireFrame)
  QOR_CREATES_AS(Geometrical2DWireFrameAlias, Geometrical2DWireFrame)
  QOR_CREATES_AS(GeometricalElementAlias, GeometricalElement)
  QOR_CREATES(Line)
  QOR_CREATES(Point)
  QOR_CREATES(Plane)
  QOR_CREATES(Solid)
  QOR_COMPLETES(Solid)
  QOR_CREATES(Skin)
  QOR_CREATES(ImportedBody)
  QOR_CREATES(GeometricalSubElement)
  QOR_COMPLETES(GeometricalSubElement)
  QOR_CREATES(FeatureAXIS)
  QOR_CREATES(FeatureEXTREMITY)
  QOR_CREATES(FeaturePLANARSUBELEMENT)
  QOR_CREATES(FeatureFSUR)
  QOR_CREATES(FeatureRSUR)
  QOR_CREATES(FeatureFEDGE)
  QOR_CREATES(FeatureREDGE)
  QOR_CREATES(FeatureFVERTEX)
  QOR_CREATES(Bloc)
  QOR_COMPLETES(Bloc)
  QOR_CREATES(MechanicalTool)
  QOR_CREATES(FeaturePOINTONEDGE)
  QOR_COMPLETES(FeaturePOINTONEDGE)
  QOR_CREATES(FeatureBoundingPlane)
  QOR_CREATES(MechanicalFormFeature)
  QOR_CREATES(MechanicalContextualFeature)
  QOR_CREATES(MechanicalUserFeature)
  QOR_CREATES(DefaultValuesBag)
  QOR_CREATES(FeatureBORDERREDGE)
  QOR_CREATES(FeatureWIREREDGE)
  QOR_CREATES(FeatureBORDERFVERTEX)
  QOR_CREATES(FeatureWIREFVERTEX)
  QOR_CREATES(MechanicalPartProperties)
  QOR_CREATES(HSXTool)
  QOR_CREATES(FeatureSuperBRep)
  QOR_COMPLETES(FeatureSuperBRep)
  QOR_CREATES(FeaturePropagation)
  QOR_CREATES(FeatureTangencyPropagation)
  QOR_CREATES(FeatureAdjacentPropagation)
  QOR_CREATES(OpenFeature)
  QOR_CREATES(MfInput)
  QOR_CREATES(AxisSystem)

  QORISpecObject_var CreateStartUpConstraint(QORIContainer_var catalog) override { return CreateConstraints(catalog); }

  QORISpecObject_var UpgradeStartUpConstraintType(QORIContainer_var catalog) override {
    return CompleteConstraintTypes(catalog);
  }

  QORISpecObject_var UpgradeStartUpConstraint(QORIContainer_var catalog) override {
    QORISpecObject_var distance = Find(TypeOf(QORCstVal_Type_Distance), catalog), radius;
    if (distance) radius = Create(cylinderRadius, catalog);
    for (const char* type : {"Constraint", "ConstraintPRT"}) Complete(type, catalog);
    return radius;
  }
};
QOR_REGISTER(QORMfStartUpsFactory, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfStartUpsFactory, QORIMechanicalStartUpsFactory)
