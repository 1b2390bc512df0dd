// What becomes of picks in a part that people work in.
#include "BondDesk/agents/QOR2DImportAgent.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "commands/dialogs/notifications.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "neighbours/testing/Scenario.h"
#include "products/QORIProduct.h"

struct Picks : Scenario {
  // The path to what a click there selects.
  QORPathElement_var At(const std::string& place) {
    EXPECT_EQ(Play("select\nclick " + place), "");
    QORCSO* selection = QORFrmEditor::GetCurrentEditor()->GetCSO();
    return selection->GetSize() ? dynamic_cast<QORPathElement*>((*selection)[1]) : nullptr;
  }

  static int Click(QORFeatureAgent& agent, const QORPathElement_var& path) {
    QORActivate click(path);
    return agent.DecodeNotification(nullptr, &click);
  }

  static int Hover(QORFeatureAgent& agent, const QORPathElement_var& path) {
    QORPreactivate over(path);
    return agent.DecodeNotification(nullptr, &over);
  }
};

TEST_F(Picks, BecomeFeaturesWhereTheModeAsksForIt) {
  ASSERT_EQ(
      Play("start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 10\"\nstart Point \"10 20 30\"\nview top"),
      "");
  QORPathElement_var face = At("20 20 10"), point = At("Part\\PartBody\\Point.1");
  QORFeatureAgent asPicked("Picked", "QORPlane", 0, MfNoFeaturization, nullptr, 0);
  ASSERT_EQ(Click(asPicked, face), 1);
  EXPECT_TRUE(QORIBRepAccess_var(QORBaseUnknown_var(asPicked.GetElementValue())));
  EXPECT_EQ(asPicked.FeaturizedElement(), 0);
  EXPECT_EQ(Click(asPicked, point), 0);

  QORFeatureAgent functional("Feature", "QORPlane", 0, MfFunctionalFeaturization | MfTemporaryBody, nullptr, 0);
  Hover(functional, face);
  EXPECT_EQ(functional.GetElementValue(), nullptr);
  ASSERT_EQ(Click(functional, face), 1);
  EXPECT_TRUE(QORIMfBRep_var(QORBaseUnknown_var(functional.GetElementValue())));
  EXPECT_EQ(functional.FeaturizedElement(functional.GetValue()), 1);
  EXPECT_EQ(functional.AgentError(), QORFeatureAgent::NoError);

  functional.SetElementType("QORIMfPoint");
  ASSERT_EQ(Click(functional, point), 1);
  EXPECT_EQ(QORISpecObject_var(QORBaseUnknown_var(functional.GetElementValue())), model.Find("Point.1"));
  EXPECT_EQ(functional.FeaturizedElement(), 0);
}

// A part cannot take over its own elements, though it stands there twice. The reason is told until the next pick.
TEST_F(Picks, OfTheSamePartElsewhereAreRefused) {
  ASSERT_EQ(Play(R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 10"
save Twice.QORPart
new QORProduct Twins.QORProduct
start InsertComponent "Twice.QORPart 0 0 0"
start InsertComponent "Twice.QORPart 200 0 0"
doubleclick Twins\Twice.1\Twice
view top)"),
            "");
  QORPathElement_var own = At("20 20 10"), twin = At("220 20 10");
  QORFeatureImportAgent agent("Face", "QORPlane", 0, MfFunctionalFeaturization | MfTemporaryBody, nullptr, 0);
  EXPECT_EQ(Click(agent, twin), 0);
  EXPECT_EQ(agent.AgentError(), QORFeatureAgent::NotImported);
  EXPECT_FALSE(Read("message").empty());
  EXPECT_EQ(Click(agent, own), 1);
  EXPECT_EQ(Read("message"), "");
  EXPECT_EQ(agent.ElementToBeImported(), 0);
  EXPECT_TRUE(agent.GetValue()->FindElement(QORIProduct::ClassId())) << "else both places are highlighted";
  Play("close");
}

// Geometry in space comes into the sketch when it is clicked, not before.
TEST_F(Picks, ComeIntoTheSketch) {
  ASSERT_EQ(
      Play("start Sketch \"XY rectangle 0 0 100 60\"\nstart Sketch \"XY circle 50 30 10\"\nstart Point \"10 20 30\""),
      "");
  QORISketch_var sketch = model.Find("Sketch.1");
  QORListValQORISpecObject_var drawn;
  auto count = [&] {
    drawn = {};
    QORIDescendants_var(sketch)->GetAllChildren("QORI2DWFGeometry", drawn);
    return drawn.Size();
  };
  int before = count();
  QORISpecObject_var line = drawn[before];
  QOR2DImportAgent agent(sketch, "Drawn", nullptr, 0, MfNoFeaturization, nullptr);
  ASSERT_EQ(Click(agent, qor::Take(QORMMUIServices(line).MakePathElement(nullptr))), 1);
  EXPECT_EQ(agent.ElementToBeImported(), 0);
  EXPECT_EQ(count(), before);
  QORPathElement_var point = At("Part\\PartBody\\Point.1");
  Hover(agent, point);
  EXPECT_EQ(count(), before);
  ASSERT_EQ(Click(agent, point), 1);
  EXPECT_EQ(count(), before + 1);
  QORI2DWFGeometry_var projected = QORBaseUnknown_var(agent.GetElementValue());
  ASSERT_TRUE(projected);
  EXPECT_EQ(projected->GetSketch(), sketch);
  double uv[2] = {1, 1};
  EXPECT_FALSE(agent.SelectionPointOnSketch(uv));
  EXPECT_EQ(uv[0], 0);
}
