// Records of dimensions. What shows constraints as dimensions is no part of this library, so a double stands in for it.
#include <gtest/gtest.h>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "PartFacets/interfaces/QORIDimVisualization.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/constraints/dimensions/QORDimLiteProvider.h"
#include "PartKernel/constraints/dimensions/QORDimSolution.h"
#include "PartKernel/constraints/dimensions/QORDimTempCst.h"
#include "PartKernel/testing/models.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeParmFactory.h"

using Feature = QORISpecObject_var;

namespace {
// Drawn 7 away from the origin.
class TestDimension : public qor::Answers<qor::Object, QORIDimCst> {
  QOR_CLASS(TestDimension, QORBaseUnknown)

  int GetCstType() override { return 2; }

  QORUnicodeString GetCstMode() override { return QORCstVal_Mode_Measured; }

  QORICkeParm_var GetValue() override { return Feature(GetImpl())->GetAttribute("MAvalue")->GetSpecObject(); }

  int ReadStatus() override { return 1; }

  QORDimMath GetDimMath() override {
    QORDimMath record;
    record.Allocate(5);
    record.firstPoint = QORMathPoint(7, 0, 0);
    return record;
  }

  QORDimMath GetMath() override { return GetDimMath(); }

  void GetElements(const QORIContainer_var&, int&, QORBaseUnknown_var*) override {}

  QORBaseUnknown_var* ListElements(const QORIContainer_var&, int&) override { return nullptr; }

  void GetElements(const QORIContainer_var&, QORBaseUnknown_var& element1, QORBaseUnknown_var&,
                   QORBaseUnknown_var& element3) override {
    element1 = GetImpl();
    element3 = Feature(GetImpl())->GetFather();
  }

  bool GetDimensionFlag() override { return true; }

  QORCstDimType* GetDimBehavior() override { return nullptr; }

  int GetPosition(QORMathPoint&, QORMathDirection&) override { return 0; }

  int MoveTo(const QORMathPoint*, int) override { return 0; }

  int GetSector() override { return 0; }

  QORICkeParm_var* ListValues(int&) override { return nullptr; }

  void SetSector(int) override {}

  bool IsPreview() override { return false; }

  QORIDimDimensionStyle_var GetDimensionStyle() override { return nullptr; }

  int ComputeDimMath(QORDimMath&, bool) override { return 0; }

  int UpdateFlags(int&, int) override { return 0; }
};
QOR_REGISTER(TestDimension, DataExtension, "Test", "MFparameter")
QOR_ANSWERS(TestDimension, QORIDimCst)

class TestStyle : public qor::Answers<qor::Object, QORIDimDimensionStyle> {
  QOR_CLASS(TestStyle, QORBaseUnknown)

  QORIDimLineStyle_var GetLineStyle() override { return nullptr; }

  QORIDimLineStyle_var GetSecondLineStyle() override { return nullptr; }

  QORIDimLineStyle_var GetThirdLineStyle() override { return nullptr; }

  QORIDimTextStyle_var GetTextStyle() override { return nullptr; }

  QORIDimTextStyle_var GetSecondTextStyle() override { return nullptr; }

  QORIDimCst_var GetDimCst() override { return nullptr; }

  double GetVerticalOffset() override { return 0; }
};
QOR_REGISTER(TestStyle, DataExtension, "Test", "dimension3d")
QOR_ANSWERS(TestStyle, QORIDimDimensionStyle)

class TestDimFactory : public qor::Answers<qor::Object, QORIDimFactory> {
  QOR_CLASS(TestDimFactory, QORBaseUnknown)

  void Init() override {}

  QORIDimCst_var CreateDimension(const Feature&) override { return nullptr; }

  QORIDimCst_var CreateParameterDimension(const QORICkeParm_var& parameter) override {
    Feature made = Make("MFparameter");
    made->AddAttribute("MAvalue", tk_specobject, sp_NEUTRAL)->SetSpecObject(parameter);
    return made;
  }

  QORIDimDimensionStyle_var CreateDimensionStyle() override { return Make("dimension3d"); }

  QORIDimDimensionStyle_var CreateIconicStyle(const QORIDimCst_var&, int, int) override { return nullptr; }

  Feature GetIconPlug(const QORBaseUnknown_var&) override { return nullptr; }

  Feature CreateIconPlug(const QORBaseUnknown_var&, const Feature&) override { return nullptr; }

 private:
  Feature Make(const char* type) const {
    QORIContainer_var container = GetImpl();
    return qor::Take(FindStartUp("QORISpecObject", type, type, container)->Instanciate("", container, 0));
  }
};
QOR_REGISTER(TestDimFactory, DataExtension, "Test", "QORFeatCont")
QOR_ANSWERS(TestDimFactory, QORIDimFactory)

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
  QORIDimCst_var wide = provider->CreateParameter(body, width), high = provider->CreateParameter(body, height);
  QORDimContext context;

  const struct {
    int flags;
    QORIDimCst_var only;
    int records, elements;
    double firstPoint;
  } cases[] = {{0, nullptr, 2, 0, 0},
               {QORDimSolution::M_DIMMATH, nullptr, 2, 5, 7},
               {QORDimSolution::M_ELEMENTS, wide, 1, 1, 0},
               {QORDimSolution::M_DIMMATH | QORDimSolution::M_ELEMENTS, high, 1, 1, 7}};

  for (auto& [flags, only, records, elements, firstPoint] : cases) {
    QORDimSolution solution(context, container);
    solution.GetFlags().SetFlags(flags);
    solution.SetConstraint(only);
    QORIDimVisualization_var(body)->GetDimSolutions(solution);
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
    EXPECT_EQ(shown->GetCstType(), known ? 2 : 0);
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
