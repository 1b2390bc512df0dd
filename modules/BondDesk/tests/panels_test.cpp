// Constraints that a person checks in a panel, and what the model keeps of them.
#include <map>

#include "BondDesk/panels/constraint_views.h"
#include "BondDesk/services/sketch_constraints.h"
#include "PartKernel/interfaces/QORICst.h"
#include "neighbours/testing/Scenario.h"
#include "panels/main_window.h"

struct Panels : Scenario {
  int CountFeatures() const { return model.container->ListMembers("QORISpecObject").Size(); }

  int CountConstraints() const { return model.container->ListMembers("QORICst").Size(); }
};

// Constraints bring in what lies outside the sketch. It goes when they go, and so does the image that was selected.
TEST_F(Panels, LeaveNothingBehindInASketch) {
  ASSERT_EQ(Play(R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 10"
start Sketch "Pad.1:Top point 30 10"
doubleclick Part\PartBody\Sketch.2
view top)"),
            "");
  int before = CountFeatures();
  const std::string start = "click 80 40 10\nclick 100 15 10 with ctrl\nstart 2DConstraintPanel\n",
                    box = "2DConstraintPanel_DialogBox/", check = "check " + box + "Distance\n",
                    uncheck = "check " + box + "Distance 0\n";
  for (auto& changes : {std::string(), check, check + uncheck}) {
    ASSERT_EQ(Play(start + changes + "press " + box + "Cancel"), "");
    EXPECT_EQ(CountFeatures(), before) << changes;
    ASSERT_EQ(Play(start + check + uncheck + "press " + box + "OK"), "");
    EXPECT_EQ(CountFeatures(), before) << "what was unchecked";
  }
  ASSERT_EQ(Play(start + check + "press " + box + "OK"), "");
  int once = CountFeatures();
  ASSERT_EQ(Play("undo"), "");
  EXPECT_EQ(CountFeatures(), before);
  ASSERT_EQ(Play(start + check + uncheck + check + "press " + box + "OK"), "");
  EXPECT_EQ(CountFeatures(), once);
  EXPECT_EQ(CountConstraints(), 1);
  ASSERT_EQ(Play("undo"), "");
  EXPECT_EQ(CountFeatures(), before);
}

TEST_F(Panels, TieElementsOfAPart) {
  const std::string start = R"(select "Part\PartBody\Point.1" "Part\xy plane"
start ConstraintWithPanel
)";
  ASSERT_EQ(Play("start Point \"10 20 30\"\n" + start + R"(check 3DConstraintPanel_DialogBox/Distance
press 3DConstraintPanel_DialogBox/OK)"),
            "");
  EXPECT_EQ(Read("constraint Part\\Distance.1"), "Distance Constrained 30");
  ASSERT_EQ(Play(start), "");
  EXPECT_EQ(Read("panel 3DConstraintPanel_DialogBox/Distance"), "1");
  ASSERT_EQ(Play(R"(press 3DConstraintPanel_DialogBox/Cancel
undo)"),
            "");
  EXPECT_EQ(CountConstraints(), 0);
}

// Each time the face is selected anew, and yet known by its constraint.
TEST_F(Panels, KnowTheFaceOfAConstraint) {
  const std::string tie = R"(select Part\PartBody\Point.1 Part\PartBody\Pad.1\Top
start CreateConstraint
click 60 50 10)",
                    panel = "\nstart ConstraintWithPanel";
  ASSERT_EQ(Play(R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 10"
start Point "10 20 30"
view top
)" + tie),
            "");
  EXPECT_EQ(Read("constraint Part\\PartBody\\Distance.1"), "Distance Constrained 20");
  ASSERT_EQ(Play(tie), "");
  EXPECT_EQ(CountConstraints(), 1);
  for (auto [face, shown] : {std::pair("Top", "1"), {"r1", "0"}}) {
    ASSERT_EQ(Play(std::string("select Part\\PartBody\\Pad.1\\") + face + " Part\\PartBody\\Point.1" + panel), "");
    EXPECT_EQ(Read("panel 3DConstraintPanel_DialogBox/Distance"), shown) << face;
    ASSERT_EQ(Play("press 3DConstraintPanel_DialogBox/Cancel"), "");
  }
}

// Where one of two circles has its radius, the button stands for that of the other.
TEST_F(Panels, KeepTheConstraintThatWasThere) {
  const std::string radius = "check 2DConstraintPanel_DialogBox/Radius", ok = "\npress 2DConstraintPanel_DialogBox/OK";
  auto select = [](const char* circles) { return "select " + std::string(circles) + "\nstart 2DConstraintPanel\n"; };
  ASSERT_EQ(Play("start Sketch \"XY circle 0 0 10 circle 50 0 10\"\ndoubleclick Part\\PartBody\\Sketch.1\n" +
                 select("2DCircle.1") + radius + ok),
            "");
  const QORBaseUnknown_var first = Find("Radius.1");
  ASSERT_EQ(Play(select("2DCircle.1 2DCircle.2")), "");
  EXPECT_EQ(Read("panel 2DConstraintPanel_DialogBox/Radius"), "0");
  ASSERT_EQ(Play(radius), "");
  EXPECT_EQ(CountConstraints(), 2);
  ASSERT_EQ(Play(radius + " 0"), "");
  EXPECT_EQ(CountConstraints(), 1);
  EXPECT_EQ(Find("Radius.1"), first);
  ASSERT_EQ(Play(radius + ok + "\n" + select("2DCircle.2 2DCircle.1") + radius + " 0" + ok), "");
  EXPECT_EQ(CountConstraints(), 0);
}

TEST_F(Panels, ShowOneButtonForEachType) {
  QORDialog* window = qor::MainWindow();
  auto* view = new QORCom2DAutoCstView(window, nullptr, "Types", AutoCstView_CheckButtons);
  view->Initialize();
  view->Build({"Parallel", "Unknown"});
  int types = List2DCstTypes(QOR2DCstKind_All).Size(), sensitive = 0;
  std::map<int, int> rows;
  for (auto& [button, cell] : view->Find("Frame")->GetLayout()) {
    ++rows[cell.row];
    sensitive += button->GetSensitivity() == QORDialog::Sensitive;
  }
  int buttons = 0;
  for (auto [row, length] : rows) {
    EXPECT_LE(length, 6) << "wider ones cover the tree";
    buttons += length;
  }
  EXPECT_EQ(buttons, types);
  EXPECT_EQ(sensitive, 1);

  // Only what the user changes counts as changed.
  view->ActivateCstType("Parallel", 0);
  EXPECT_EQ(view->GetModifiedCstTypeList(QORDlgStateButton::On).Size(), 0);
  view->SetVisibility(QORDialog::Shown);
  view->Find("Frame/Parallel")->UserCheck(0);
  EXPECT_EQ(view->GetModifiedCstTypeList(QORDlgStateButton::Off), QORListValQORUnicodeString{"Parallel"});
  view->RequestDelayedDestruction();

  auto* radio = new QORCom2DAutoCstView(window, nullptr, "Radios", AutoCstView_RadioButtons);
  radio->Initialize();
  QORChangeCstData data;
  EXPECT_EQ(radio->AddWhenCheckedData("Parallel", &data), 0);
  radio->RequestDelayedDestruction();
}
