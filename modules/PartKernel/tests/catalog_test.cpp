#include <gtest/gtest.h>

#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORCstSpecDefs.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMechanicalStartUpsFactory.h"
#include "PartKernel/testing/models.h"
#include "features/QORIFactoryOfContainers.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORIEnumere.h"

static QORISpecObject_var StartUp(const QORIContainer_var& container, const QORUnicodeString& type) {
  return FindStartUp("QORISpecObject", "", type, container);
}

// "name:kind/facet", for lists "name:25.element kind/facet"; the attributes of the supertype are left out.
static std::string Attributes(const QORISpecObject_var& startUp) {
  std::string text;
  QORUnicodeString superType = startUp->GetSuperType();
  auto above = superType.IsEmpty() ? nullptr : StartUp(startUp->GetFeatContainer(), superType);
  for (const QORISpecAttribute_var& attribute : startUp->ListAttributes()) {
    QORISpecAttribute_var inherited = above ? above->GetAttribute(attribute->GetName()) : nullptr;
    if (inherited && inherited->GetQuality() == attribute->GetQuality()) continue;
    text += (text.empty() ? "" : " ") + attribute->GetName().ToUtf8() + ":" + std::to_string(attribute->GetType());
    if (attribute->GetType() == tk_list) text += "." + std::to_string(attribute->GetElementType());
    text += "/" + std::to_string(attribute->GetQuality());
  }
  return text;
}

TEST(Catalog, TypesStandBelowTheirSupertypesWithAttributesInOrder) {
  Model model;

  struct {
    const char *type, *above, *attributes;
  } cases[] = {
      {"MechanicalFeature", "", "_FtrList:25.26/0 fixed:28/0 rigid:28/0 bloc_children:25.23/0 MMAlias:18/0"},
      {"MechanicalPart", "MechanicalRoot",
       "MainTool:23/0 CurrentFeature:23/0 _ReferencePlanes:25.23/0 _DefaultValuesObject:23/0 _PartProperties:23/0 "
       "BodyForExternalReferences:23/0 ExternalPartInputs:25.23/1"},
      {"OpenFeature", "HSXTool", "ResultIN:23/1 ResultOUT:23/2"},
      {"GeometricalElement3D", "GeometricalElement", "HideOnOff:28/0 FromExternalSpecification:26/1"},
      {"MechanicalShapeFeature", "Solid", "ResultIN:23/1 ResultOUT:23/2"},
      {"FeaturePOINTONEDGE", "GeometricalSubElement", "Ratio:7/1 XptOnEdge:7/0 YptOnEdge:7/0 ZptOnEdge:7/0"},
      {"Constraint", "MechanicalFeature",
       "_FtrList:25.26/1 ftype:23/0 mode:23/0 values:25.23/0 position:25.7/0 father:23/0 Activity:23/1 "
       "CstAttr_Orientation:23/0 CstAttr_Side:23/0 CstAttr_Parallelism:23/0 CstAttr_Reference:23/0 "
       "CstAttr_RefAxis:23/0 CstAttr_Dimension:23/0 CstAttr_DimensionAxis:23/0 CstAttr_Direction:23/0 "
       "CstAttr_Crv1Param:23/0 CstAttr_Crv2Param:23/0"},
      {"CstType_MinorRadius", "CstType_Radius", ""},
      {"CstType_CylinderRadius", "CstType_Distance", ""},
      {"MFiconsPlug", "MFstaticConstraint", "elt:23/0 coords:25.7/0 count:28/0"},
  };

  for (auto& [type, above, attributes] : cases) {
    auto startUp = StartUp(model.container, type);
    ASSERT_TRUE(startUp) << type;
    EXPECT_EQ(startUp->GetSuperType(), above) << type;
    EXPECT_EQ(Attributes(startUp), attributes) << type;
  }
#define QOR_ONE(...) +1
  // 45 types, 5 of constraints and those that these have, 9 enumerations, 8 types of the display.
  int constraintTypes = QOR_CONSTRAINT_TYPES(QOR_ONE) QOR_CONSTRAINT_VARIANTS(QOR_ONE);
  auto catalog = StartUp(model.container, "MechanicalFeature")->GetFeatContainer();
  EXPECT_EQ(catalog->ListMembers("QORISpecObject").Size(), 45 + 5 + constraintTypes + 9 + 8);
  EXPECT_EQ(StartUp(model.container, "HSXTool")->GetName(), "Open_body");
}

TEST(Catalog, EveryTypeNameOfTheVocabularyIsAType) {
  Model model;
#define QOR_TEXT(NAME, TEXT) NAME,
#define QOR_TYPE(NAME, ...) QORCstVal_Type_##NAME,
  for (auto& type : {QOR_FEATURE_TYPES(QOR_TEXT) QOR_CONSTRAINT_TYPES(QOR_TYPE) QOR_CONSTRAINT_VARIANTS(QOR_TYPE)})
    EXPECT_EQ(!StartUp(model.container, type), type == MfWireframe) << type.ToUtf8();
}

TEST(Catalog, KeysServeEveryFeatureAndAreFoundOnce) {
  Model model;
  auto body = model.Make("MechanicalTool"), solid = model.Make("MechanicalShapeFeature");
  auto* key = QORKeySetMechMod::GetKeyMechanicalToolVisuOnOff(At(body));
  EXPECT_EQ(At(body)->GetInteger(key), 1);
  EXPECT_EQ(At(model.Make("HSXTool"))->GetInteger(key), 1);
  EXPECT_EQ(At(solid)->GetInteger(QORKeySetMechMod::GetKeyMechanicalFeaturefixed(At(solid))), 2);
  EXPECT_EQ(QORKeySetMechMod::GetKeyMechanicalToolVisuOnOff(nullptr), key);
#define QOR_FOUND(ACCESSOR, ATTRIBUTE) std::pair{QORKeySetMechMod::ACCESSOR(At(body)), ATTRIBUTE},
  for (auto [found, attribute] :
       std::initializer_list<std::pair<QORISpecAttrKey*, const char*>>{QOR_MECHMOD_KEYS(QOR_FOUND)})
    EXPECT_EQ(found ? found->GetName() : "hinge", attribute);  // which no type declares
}

TEST(Catalog, ConstraintAttributesStartUndecided) {
  Model model;
  QORICkeParmFactory_var parameters = model.container;

  struct {
    const QORUnicodeString &attribute, &start;
    int values;
  } cases[] = {
      {QORCstAttr_Mode, QORCstVal_Mode_Constrained, 2},
      {QORCstAttr_Side, QORCstVal_Side_Undefined, 5},
      {QORCstAttr_Orientation, QORCstVal_Orient_Undefined, 3},
      {QORCstAttr_Parallelism, QORCstVal_Parallelism_NoParallel, 4},
      {QORCstAttr_Dimension, QORCstVal_Dimension_x2, 2},
      {QORCstAttr_Direction, QORCstVal_Direction_None, 4},
  };

  for (auto& [attribute, start, values] : cases) {
    QORIEnumere_var type = StartUp(model.container, attribute);
    ASSERT_TRUE(type) << attribute.ToUtf8();
    EXPECT_EQ(type->Values().Size(), values) << attribute.ToUtf8();
    EXPECT_EQ(parameters->MakeEnum(type, "")->Value()->AsText(), start) << attribute.ToUtf8();
  }
}

// A container without catalogs, as the maker of a catalog file has it.
struct StartUps : testing::Test {
  QORDocument* document = QORDocument::Create("", "TestModel");
  QORIContainer_var container = QORIFactoryOfContainers_var(document->GetCompoundContainer())
                                    ->CreateContainer("TestCatalog", "QORIContainer", "QORFeatCont");
  QORIMechanicalStartUpsFactory_var factory = container;

  std::string Members() {
    QORListValQORISpecObject_var members;
    for (auto& member : container->ListMembers("QORISpecObject")) members.Append(member);
    return Names(members);
  }

  void TearDown() override { document->Close(); }
};

TEST_F(StartUps, AreCreatedWithWhatStandsAboveThemAndOnlyOnce) {
  auto line = factory->CreateStartUpLine(container);
  std::string chain =
      "MechanicalFeature GeometricalData GeometricalElement GeometricalElement3D Geometrical3DWireFrame Line";
  EXPECT_EQ(Members(), chain);
  EXPECT_EQ(factory->CreateStartUpLine(container), line);
  EXPECT_EQ(factory->CreateStartUpGeometricalElementAlias(container),
            factory->CreateStartUpGeometricalElement(container));
  EXPECT_FALSE(factory->UpgradeStartUpBloc(container));
  EXPECT_FALSE(factory->UpgradeStartUpConstraint(container));
  EXPECT_EQ(Members(), chain);
}

TEST_F(StartUps, OfConstraintsAreCompletedAsFarAsTheyExist) {
  auto constraint = CreateStartUp("Constraint", "Constraint", "QORISpecObject", container, "MechanicalFeature",
                                  factory->CreateStartUpMechanicalFeature(container));
  EXPECT_EQ(factory->CreateStartUpConstraint(container), constraint);
  EXPECT_FALSE(factory->UpgradeStartUpConstraintType(container));
  EXPECT_FALSE(factory->UpgradeStartUpConstraint(container));
  EXPECT_EQ(constraint->ListAttributes().Size(), 14);
  EXPECT_EQ(Members(), "MechanicalFeature Constraint");
}

TEST_F(StartUps, OfTheDisplayAreFoundOrMade) {
  QORCstSpecDefs found, made;
  found.MapAllAttributes(container);
  EXPECT_EQ(Members(), "");
  EXPECT_FALSE(found.dimension3dInstanciate());

  factory->CreateStartUpMechanicalRoot(container);
  auto dimension = CreateStartUp("dimension3d", "dimension3d", "QORISpecObject", container, "MechanicalFeature",
                                 factory->CreateStartUpMechanicalFeature(container));
  dimension->AddAttribute("vertical_offset", tk_double, sp_OUT);
  made.CreateAllStartup(container);
  made.CreateAllStartup(container);
  EXPECT_EQ(container->ListMembers("QORISpecObject").Size(), 10);
  EXPECT_EQ(Attributes(dimension), "vertical_offset:7/2 center_offset:7/0 vertical_callout_offset:7/0");
  EXPECT_EQ(made.dimension3dInstanciate()->GetStartUp(), dimension);
}
