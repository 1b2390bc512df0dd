// Dimensions of parameters, and the records in which they are given to displays.
#include <gtest/gtest.h>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIDimVisualization.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/constraints/dimensions/QORDimLiteProvider.h"
#include "PartKernel/constraints/dimensions/QORDimSolution.h"
#include "PartKernel/constraints/dimensions/QORDimTempCst.h"
#include "PartKernel/constraints/dimensions/QORDimVisualizationAdapter.h"
#include "PartKernel/testing/models.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeParmFactory.h"

using Feature = QORISpecObject_var;

// Shows its parameters 7 away from the origin.
class TestShownParameters : public QORDimVisualizationAdapter {
  QOR_CLASS(TestShownParameters, QORDimVisualizationAdapter)

  void GetQuickTempDimension(QORICkeParm_var& parameter, QORDimTempCst& record, QORDimMath& math, int) override {
    record = QORDimTempCst(CstType_Distance, parameter, 1, 1);
    math.firstPoint = QORMathPoint(7, 0, 0);
    math.secondPoint = QORMathPoint(7, 0, 3);
  }

  void GetElementsWithContainer(const QORICkeParm_var& parameter, QORBaseUnknown_var& element1, QORBaseUnknown_var&,
                                QORBaseUnknown_var& element3, QORIContainer_var&) override {
    element1 = GetImpl();
    element3 = parameter;
  }
};
QOR_REGISTER(TestShownParameters, DataExtension, "Test", "TestStep")
QOR_ANSWERS(TestShownParameters, QORIDimVisualization)

namespace {
struct Dimensions : testing::Test, PartModel {
  Feature NewParameter(const char* name) { return QORICkeParmFactory_var(container)->MakeLength(name, 3); }

  // The parts, with dimensions of their own parameters.
  Feature part = MakePart(), body = QORIPrtPart_var(part)->GetMainTool();
  QORICkeParm_var width = NewParameter("Width"), height = NewParameter("Height");
  QORIDimProvider_var provider = qor::Take(qor::Unknown(new QORDimLiteProvider(container)));
};
}  // namespace

TEST_F(Dimensions, OfParametersAreMadeOnceAndFoundBelowTheirFeature) {
  QORIDimCst_var dimension = provider->CreateParameter(body, width);
  EXPECT_TRUE(Feature(dimension)->GetFather() == body);
  EXPECT_EQ(QORIDescendants_var(dimension)->GetNumberOfChildren(), 1);  // its style
  EXPECT_TRUE(provider->CreateParameter(body, width) == dimension);
  EXPECT_FALSE(provider->LocateParameter(body, height));

  // The dimension of another feature is none of this one's, and stays.
  EXPECT_FALSE(provider->LocateParameter(part, width));
  provider->RemoveParameter(part, width);
  EXPECT_TRUE(provider->LocateParameter(body, width) == dimension);
  provider->RemoveParameter(body, width);
  EXPECT_FALSE(provider->LocateParameter(body, width));

  Feature brings = width;
  brings->AddAttribute("Madimension3d", tk_specobject, sp_NEUTRAL)
      ->SetSpecObject(provider->CreateParameter(part, height));
  EXPECT_TRUE(provider->CreateParameter(body, width) == provider->LocateParameter(part, height));
  provider->CreateParameter(provider->Do(nullptr), height);  // without a feature there is nothing to do
}

TEST_F(Dimensions, AreGivenAsFarAsTheyAreWanted) {
  Feature shape = MakeStep("Shape");
  Append(body, shape);
  QORIDimCst_var wide = provider->CreateParameter(shape, width), high = provider->CreateParameter(shape, height);
  QORDimContext context;

  const struct {
    int flags;
    QORIDimCst_var only;
    int records, elements;
    double firstPoint;
  } cases[] = {{0, nullptr, 2, 0, 0},
               {QORDimSolution::M_DIMMATH, nullptr, 2, 0, 7},
               {QORDimSolution::M_ELEMENTS, wide, 1, 1, 0},
               {QORDimSolution::M_DIMMATH | QORDimSolution::M_ELEMENTS, high, 1, 1, 7}};

  for (auto& [flags, only, records, elements, firstPoint] : cases) {
    QORDimSolution solution(context, container);
    solution.GetFlags().SetFlags(flags);
    solution.SetConstraint(only);
    QORIDimVisualization_var(shape)->GetDimSolutions(solution);
    ASSERT_EQ(solution.GetNumberOfDimMath(), records) << flags;
    QORDimMathElement* all;
    int count;
    solution.GetDimMath(0).GetElements(all, count);
    EXPECT_EQ(count, elements) << flags;
    EXPECT_EQ(solution.GetDimMath(0).firstPoint.GetX(), firstPoint) << flags;

    QORIDimRepresentation_var shown;
    solution.GetDimRepresentation(0, shown);
    bool known = elements == 1;
    EXPECT_TRUE(shown->GetDimCst() == only);
    EXPECT_EQ(shown->GetCstType(), known ? int(CstType_Distance) : 0);
    double value = 0;
    shown->GetRealValue(0, value);
    EXPECT_EQ(value, known ? 3 : 0);
    QORListValQORBaseUnknown_var list;
    shown->GetElementList(0, list);
    EXPECT_EQ(list.Size(), known ? 2 : 0);
  }
}

TEST(DimensionRecords, AreCopiedAsFarAsTheyStayTrue) {
  QORMathPlane plane(QORMathPoint(1, 2, 3), QORMathDirection(0, 1, 0));
  QORDimContext context;
  context.SetSupports(1, &plane);
  context.SetVisualizationPlane(plane);
  QORDimContext copy(context), assigned;
  assigned = context;
  for (auto* other : {&copy, &assigned}) {
    int count;
    const QORMathPlane* planes;
    other->GetSupports(count, planes);
    EXPECT_EQ(count, 1);
    QORMathPlane shown;
    other->GetVisualizationPlane(shown);
    EXPECT_EQ(shown.GetOrigin().GetX(), other == &copy ? 0 : 1);
  }

  QORDimTempCst constraint(CstType_Angle, nullptr, 0, 1);
  EXPECT_EQ(constraint.mode, QORCstVal_Mode_Measured);
  EXPECT_EQ(constraint.status, CstStatus_True);
  constraint.SetSector(6);
  constraint.SetPreview(2);
  constraint.SetLocked(1);
  EXPECT_EQ(QORDimTempCst(constraint).locked, 0);
  EXPECT_EQ(QORDimTempCst(constraint).GetSector(), 2);
  EXPECT_EQ(constraint.GetPreview(), 0);

  QORDimMath record;
  record.Transform(QORMathTransformation(QORMathVector(5, 0, 0)), 0);
  EXPECT_EQ(record.centre.GetX(), 5);
  EXPECT_EQ(record.callout.GetX(), 0);
  EXPECT_EQ(record.axis.GetX(), 1);
}
