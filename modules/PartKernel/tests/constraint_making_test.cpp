// Types of constraints, what they ask of their elements, and the constraint features that the factory makes.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "PartKernel/testing/models.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCircle.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPrimitives.h"
#include "knowledge/QORICkeParm.h"

namespace {
using testing::ElementsAre;
using testing::IsEmpty;
using Feature = QORISpecObject_var;

struct CstFactory : testing::Test, PartModel {
  Feature part = MakePart();
  QORICstFactory_var factory = container;

  Feature Type(const char* name) {
    return FindStartUp("QORISpecObject", QORUnicodeString("CstType_") + name, "", container);
  }

  Feature plane = MakeElement("Plane", Geometry()->createPlane(QORMathPlane({0, 0, 0}, {0, 0, 1}))),
          wall = MakeElement("Plane", Geometry()->createPlane(QORMathPlane({0, 0, 0}, {1, 0, 0}))),
          line = MakeElement("Line", Geometry()->createLine(QORMathPoint(0, 0, 5), QORMathPoint(9, 0, 5))),
          point = MakeElement("Point", Geometry()->createPoint({1, 2, 3})),
          circle = MakeElement("Line", Geometry()->createCircle(QORMathPlane({0, 0, 9}, {0, 0, 1}), 2));
};

std::vector<std::string> Words(const QORListValQORUnicodeString& texts) {
  std::vector<std::string> words;
  for (auto& text : texts) words.push_back(text.ToUtf8());
  return words;
}
}  // namespace

TEST_F(CstFactory, TypesTellWhatTheirConstraintsAreMadeOf) {
  struct {
    const char *type, *builtAs;
    int elements, number;
    std::vector<std::string> values;
  } cases[] = {{"Distance", "Distance", 2, 1, {"Offset"}},
               {"DistanceDirected", "DistanceDirected", 3, 1, {"Offset"}},
               {"Chamfer", "Chamfer", 3, 23, {"Length", "Angle", "Length", "Angle"}},
               {"Reference", "Reference", 1, 0, {}},
               {"CylinderRadius", "Distance", 2, 1, {"Radius"}},
               {"Vertical", "Parallel", 2, 8, {}},
               {"MinorRadius", "Radius", 1, 14, {"Radius"}},
               {"MiddlePoint", "Concentric", 2, 3, {}}};

  for (auto& [type, builtAs, elements, number, values] : cases) {
    QORICstData_var data = Type(type);
    ASSERT_TRUE(data) << type;
    EXPECT_TRUE(data->GetStartUp() == Type(builtAs)) << type;
    EXPECT_EQ(data->GetNbElements(), elements) << type;
    EXPECT_EQ(Words(data->ListValueNames()), values) << type;
    EXPECT_EQ(data->ListValueMagnitudes().Size(), int(values.size())) << type;
    EXPECT_EQ(QORIUsrCstType_var(data)->GetIdlType(), number) << type;
  }
  QORICstData_var distance = Type("Distance"), parallelAxis = Type("ParallelAxis");
  EXPECT_THAT(Words(distance->ListAttributes(QORFeatureType_Cylinder, QORFeatureType_Line)),
              ElementsAre("CstAttr_Side", "CstAttr_Parallelism"));
  EXPECT_THAT(Words(distance->ListAttributes(QORFeatureType_Point, QORFeatureType_Point)), IsEmpty());
  EXPECT_THAT(Words(parallelAxis->ListAttributes(QORFeatureType_Line, QORFeatureType_None)),
              ElementsAre("CstAttr_RefAxis", "CstAttr_Orientation"));
  QORIUsrCstType_var cylinderRadius = Type("CylinderRadius");
  EXPECT_TRUE(cylinderRadius->ValidateSelectedElements(line, line));
  EXPECT_FALSE(cylinderRadius->ValidateSelectedElements(line, plane));
}

TEST_F(CstFactory, RefusesWhatNoTypeAllowsAndLeavesNothingBehind) {
  auto members = [&] { return container->ListMembers("QORISpecObject").Size(); };
  const QORUnicodeString &measured = QORCstVal_Mode_Measured, &driving = QORCstVal_Mode_Constrained;

  struct {
    int type;
    Feature element1, element2, element3;
    const QORUnicodeString& mode;
    bool made;
  } cases[] = {{CstType_Distance, point, circle, nullptr, measured, true},
               {CstType_Distance, circle, point, nullptr, measured, false},
               {CstType_Distance, point, circle, nullptr, driving, false},
               {CstType_Distance, plane, nullptr, nullptr, measured, false},
               {CstType_Distance, plane, line, point, measured, false},
               {CstType_Reference, plane, nullptr, nullptr, measured, false},
               {CstType_Length, line, nullptr, nullptr, measured, true},
               {CstType_Length, line, nullptr, nullptr, driving, false},
               {CstType_Length, plane, nullptr, nullptr, measured, false},
               {CstType_Angle, plane, point, nullptr, measured, false},
               {CstType_AnglePlanar, plane, wall, line, measured, true},
               {CstType_AnglePlanar, plane, wall, point, measured, false},
               {CstType_Symmetry, plane, nullptr, wall, measured, false}};

  for (auto& [type, element1, element2, element3, mode, made] : cases) {
    int before = members();
    QORICst_var constraint = factory->CreateStdConstraint(type, element1, element2, element3, 0, mode);
    EXPECT_EQ(bool(constraint), made) << type;
    EXPECT_EQ(members() > before, made) << type;
  }
}

// A selected face goes with its constraint, so another one needs a selection of its own.
TEST_F(CstFactory, SelectedFacesBelongToOneConstraint) {
  QORBody_var ball = qor::CreateSphere(Geometry(), QORMathAxis(), 7);
  MakeDatum(ball);
  Feature face = QORMfFeaturizeF(ball->cells(2).Next(), ball, container);
  QORICst_var radius = factory->CreateStdConstraint(CstType_Radius, face, 0, QORCstVal_Mode_Measured);
  ASSERT_TRUE(radius);
  EXPECT_TRUE(face->GetFather() == radius);
  EXPECT_FALSE(factory->CreateStdConstraint(CstType_Distance, plane, face, 0, QORCstVal_Mode_Measured));
}

TEST_F(CstFactory, MadeConstraintsCarryWhatTheirTypeLists) {
  QORICst_var distance = factory->CreateStdConstraint(CstType_Distance, plane, wall, 30, QORCstVal_Mode_Measured);
  EXPECT_EQ(Children(distance), "mode Activity CstAttr_Side CstAttr_Orientation Offset dimension3d.1");
  EXPECT_EQ(distance->GetCstAttrValue(QORCstAttr_Side), QORCstVal_Side_Undefined);
  EXPECT_EQ(distance->GetRealValue(), 30);
  EXPECT_TRUE(Feature(distance)->GetFather() == part);

  // A parameter of the caller becomes the value, but stays where it is.
  QORICst_var other =
      factory->CreateConstraint(CstType_Distance, plane, wall, distance->GetValue(), QORCstVal_Mode_Measured);
  EXPECT_TRUE(other->GetValue() == distance->GetValue());
  EXPECT_EQ(Children(other), "mode Activity CstAttr_Side CstAttr_Orientation dimension3d.2");

  QORICst_var vertical = factory->CreateUserConstraint(Type("Vertical"), line, line, 0, QORCstVal_Mode_Measured);
  EXPECT_EQ(vertical->GetCstType(), CstType_Parallel);
}
