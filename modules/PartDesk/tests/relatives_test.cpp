// What the graph of parents and children is told, and toleranced dimensions when something is in their way.
#include "PartDesk/editing/QORMeanDimension.h"
#include "PartFacets/interfaces/QORIParentChildrenList.h"
#include "PartKernel/testing/models.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORICkeSheet.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORKweServices.h"
#include "neighbours/testing/Workpiece.h"
#include "system/environment.h"

namespace {
std::string Names(const QORListValQORBaseUnknown_var& objects) {
  std::string names;
  for (QORISpecObject_var object : objects) names += (names.empty() ? "" : " ") + object->GetName().ToUtf8();
  return names;
}

std::string ShownParentsOf(const QORBaseUnknown_var& object) {
  QORListValQORBaseUnknown_var found;
  QORIParentChildrenList_var(object)->FillParentsList(found);
  return Names(found);
}

std::string ShownChildrenOf(const QORBaseUnknown_var& object) {
  QORListValQORBaseUnknown_var found;
  QORIParentChildrenList_var(object)->FillChildrenList(found);
  return Names(found);
}

// The height of the second pad follows that of the first.
struct Relatives : Workpiece {
  QORICkeRelation_var Follow(const QORICkeParm_var& output, const QORICkeParm_var& input) {
    QORICkeRelation_var formula = factory->MakeFormula("Follow", "", output, {input}, "2*a1", part);
    QORKweServices::AddToCurrentRelationSet(formula, part);
    return formula;
  }

  static QORICkeParm_var HeightOf(const Feature& pad) { return pad->GetAttribute("FirstLength")->GetSpecObject(); }

  QORICkeParmFactory_var factory = part->GetFeatContainer();
  Feature low = Shape("Pad", Rectangle(0, 0, 50, 50), 10), high = Shape("Pad", Rectangle(0, 0, 20, 20), 5);
  QORICkeRelation_var formula = Follow(HeightOf(high), HeightOf(low));
};
}  // namespace

TEST_F(Relatives, ActiveRelationsConnectParametersAndShapes) {
  EXPECT_EQ(ShownParentsOf(high), "Sketch.2 FirstLength");
  EXPECT_EQ(ShownParentsOf(HeightOf(high)), "Follow");
  EXPECT_EQ(ShownChildrenOf(HeightOf(high)), "Pad.2") << "the shape, not what holds the parameter in it";
  EXPECT_EQ(ShownChildrenOf(HeightOf(low)), "Follow Pad.1");
  EXPECT_EQ(ShownParentsOf(formula) + " > " + ShownChildrenOf(formula), "FirstLength > FirstLength");
  formula->Deactivate();
  EXPECT_EQ(ShownParentsOf(high), "Sketch.2");
  EXPECT_EQ(ShownChildrenOf(HeightOf(low)), "Pad.1");
  EXPECT_EQ(ShownParentsOf(formula) + ShownChildrenOf(formula), "");
}

struct MeanDimensions : Relatives {
  MeanDimensions() {
    QORPutEnv(("QORTemp=" + testing::TempDir()).c_str());
    for (auto& pad : {low, high}) {
      QORIParmTolerance_var tolerance = HeightOf(pad);
      tolerance->SetMinimum(0);
      tolerance->SetMaximum(1);
    }
    dimensions.SetPart(part);
  }

  std::string Heights() { return (HeightOf(low)->AsShown() + " " + HeightOf(high)->AsShown()).ToUtf8(); }

  QORMeanDimension dimensions;
  int count = 0;
  QORListValQORICkeParm_var blocking;
};

TEST_F(MeanDimensions, StayWhenARelationCannotBeDeactivated) {
  QORICkeParm_var on = factory->MakeBoolean("On", QORCke::True);
  QORIParmPublisher_var(part)->Append(on);
  QORICkeRelation_var switching = factory->MakeFormula("Switch", "", formula->Activity(), {on}, "a1", part);
  QORKweServices::AddToCurrentRelationSet(switching, part);
  std::string before = Heights();
  EXPECT_EQ(dimensions.ResizeAtMean(count, blocking, 0.5), S_OK);
  ASSERT_EQ(blocking.Size(), 1);
  EXPECT_TRUE(blocking[1] == HeightOf(high));
  EXPECT_EQ(Heights(), before);
  EXPECT_TRUE(formula->IsActive());
}

TEST_F(MeanDimensions, StayWhenTheNominalValuesAreLost) {
  ASSERT_EQ(dimensions.ResizeAtMean(count, blocking, 1), S_OK);
  std::string atLimit = Heights();
  EXPECT_EQ(atLimit, "11mm 21mm");
  QORListValQORBaseUnknown_var tables = part->GetFeatContainer()->ListMembers(QORICkeDesignTable::ClassName());
  ASSERT_EQ(tables.Size(), 1);
  QORICkeDesignTable_var table = tables[1];
  QORICkeSheet_var kept = table->Sheet(), lost = factory->MakeSheet();
  lost->SetFile("/gone.txt");
  table->SetSheet(lost);
  EXPECT_EQ(dimensions.ResizeAtNominal(), E_FAIL);
  EXPECT_EQ(Heights(), atLimit);
  EXPECT_TRUE(table->IsActive());

  table->SetSheet(kept);
  EXPECT_EQ(dimensions.ResizeAtNominal(), S_OK);
  EXPECT_EQ(Heights(), "10mm 20mm");
  EXPECT_TRUE(formula->IsActive());
}
