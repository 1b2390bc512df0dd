// The panel in which people edit constraints: what it shows for which constraint, and what it writes.
#include <iterator>

#include "PartDesk/constraint_edit/QORComEdit2D3DConstraint.h"
#include "PartDesk/constraint_edit/QORComEditDimConstraint.h"
#include "PartDesk/constraint_edit/QORCstValueFrame.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartFacets/interfaces/QORIDimProvider.h"
#include "commands/frame/boxes.h"
#include "commands/workshops/QORIEdit.h"
#include "features/QORIAlias.h"
#include "knowledge/QORIParmAsStored.h"
#include "neighbours/testing/Scenario.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgMultiList.h"

struct ConstraintPanel : Scenario {
  // A plate from a sketch with a rectangle (r1 to r4) and a circle (r5).
  ConstraintPanel() { Play("start Sketch \"XY rectangle 0 0 100 60 circle 50 30 10\"\nstart Pad \"Sketch.1 20\""); }

  QORICst_var Find(const char* alias) {
    for (QORIAlias_var one : model.container->ListMembers(QORICst::ClassName()))
      if (one->GetAlias() == alias) return one;
    return nullptr;
  }

  static const std::string InSketch, InBody;
};

const std::string ConstraintPanel::InSketch = "Part\\PartBody\\Pad.1\\Sketch.1\\",
                  ConstraintPanel::InBody = "Part\\PartBody\\Pad.1\\";

TEST_F(ConstraintPanel, HasTheFramesThatTheTypeNeeds) {
  struct {
    const char *type, *first, *second, *path, *shown, *more;  // widgets, and those that More uncovers
  } cases[] = {
      {"Length", "2DLine.1", "", "Length.1", "Value Driven", "IDC_IDENTITY"},
      {"Radius", "2DCircle.1", "", "Radius.2", "Value Radius DimensionCombo Driven", "IDC_IDENTITY"},
      {"Angle", "2DLine.1", "2DLine.2", "Angle.3", "Value Driven AngSectorCombo", "IDC_IDENTITY Swap"},
      {"Parallel", "2DLine.1", "2DLine.3", "Parallelism.4", "TypeName", "IDC_IDENTITY"},
      {"Distance", "2DLine.2", "2DLine.4", "Distance.5", "Value Driven", "IDC_IDENTITY Swap"},
  };

  const std::vector<std::string> widgets = {"Value",  "Radius",         "Diameter",       "TypeName",
                                            "Driven", "DimensionCombo", "AngSectorCombo", "OrientationCombo",
                                            "Swap",   "IDC_IDENTITY"};
  auto shown = [&] {
    std::vector<std::string> names;
    for (auto& name : widgets)
      if (QORDialog* widget = QORDialog::FindAnywhere(("ConstraintEditor/" + name).c_str());
          widget && widget->IsShown())
        names.push_back(name);
    return names;
  };
  for (auto& [type, first, second, path, atFirst, more] : cases) {
    Tie(type, first, second);
    ASSERT_EQ(Play("edit " + InSketch + path), "");
    auto expect = [&](const std::string& expected) {
      std::istringstream words(expected);
      std::vector<std::string> all{std::istream_iterator<std::string>(words), {}};
      EXPECT_THAT(shown(), testing::UnorderedElementsAreArray(all)) << type;
    };
    expect(atFirst);
    ASSERT_EQ(Play("press ConstraintEditor/Expand"), "");
    expect(std::string(atFirst) + " " + more);
    ASSERT_EQ(Play("press ConstraintEditor/Expand"), "");
    expect(atFirst);
    ASSERT_EQ(Play("press ConstraintEditor/Cancel"), "");
  }
}

TEST_F(ConstraintPanel, ShowsARefusedModeAsItWas) {
  ASSERT_EQ(Play("start Point \"10 20 50\""), "");
  Tie("Distance", "Point.1", "xy plane", 50.);
  QORICst_var distance = Find("Distance.1");
  QORDlgDialog panel(nullptr, "Panel");
  panel.SetVisibility(QORDialog::Shown);
  QORCstValueFrame frame(&panel, distance, nullptr, 0);
  EXPECT_EQ(Play("check Panel/Driven 1\nexpect sensitive Panel/Value 0\ncheck Panel/Driven 0"), "");
  EXPECT_EQ(distance->GetCstMode(), QORCstVal_Mode_Constrained);
  EXPECT_EQ(Read("sensitive Panel/Value"), "1");

  QORISpecObject_var(distance)->GetAttribute("elts")->SetSpecObject(nullptr, 1);  // there is nothing to measure now
  Play("answer 1\ncheck Panel/Driven 1");
  EXPECT_EQ(Read("panel Panel/Driven"), "0");
  EXPECT_EQ(distance->GetCstMode(), QORCstVal_Mode_Constrained);
  EXPECT_EQ(Read("message"), "Internal Error in Mechanical Modeler.");
}

TEST_F(ConstraintPanel, DoublesRadiusAndDiameter) {
  Tie("Radius", "2DCircle.1");
  QORICkeParm_var radius = Find("Radius.1")->GetValue();
  ASSERT_EQ(Play("edit " + InSketch +
                 "Radius.1\nline ConstraintEditor/DimensionCombo Diameter\n"
                 "set ConstraintEditor/Diameter 30"),
            "");
  EXPECT_NEAR(QORIParmAsStored_var(radius)->Get(), 15, 1e-9);
  QORIParmAsStored_var(radius)->Set(5);
  EXPECT_EQ(Read("panel ConstraintEditor/Diameter"), "10mm");
  const QORCkeManipulator* range = radius->Manipulator();
  ASSERT_TRUE(range);
  EXPECT_EQ(range->lower, 0);
  EXPECT_EQ(range->upper, 100000);
  ASSERT_EQ(Play("press ConstraintEditor/Cancel"), "");
  EXPECT_NEAR(QORIParmAsStored_var(radius)->Get(), 10, 1e-9);
  EXPECT_EQ(Find("Radius.1")->GetCstAttrValue(QORCstAttr_Dimension), QORCstVal_Dimension_x2);
}

TEST_F(ConstraintPanel, OneConstraintIsEditedAtATime) {
  Tie("Length", "2DLine.1");
  Tie("Length", "2DLine.2");
  ASSERT_EQ(Play("edit " + InSketch + "Length.1\nset ConstraintEditor/Value 130\nedit " + InSketch +
                 "Length.2\nset ConstraintEditor/Value 70\npress ConstraintEditor/OK"),
            "");
  EXPECT_EQ(Find("Length.1")->GetRealValue(), 100) << "the first edition was given up";
  EXPECT_EQ(Find("Length.2")->GetRealValue(), 70);
  EXPECT_EQ(Read("panel"), "");
  EXPECT_EQ(Read("active"), "Part");
}

// The new element and the others contradict each other: that is told only when it is kept.
TEST_F(ConstraintPanel, CancelTellsNoErrors) {
  Tie("Distance", "2DLine.1", "2DLine.3");
  ASSERT_EQ(Play("doubleclick " + InSketch.substr(0, InSketch.size() - 1) + "\nview top\nedit " + InSketch +
                 "Distance.1\npress ConstraintEditor/Expand\nline ConstraintEditor/IDC_ML_CONNECTORS_STATUS 1\n"
                 "press ConstraintEditor/IDC_PB_RECONNECT\nclick 100 45 0"),
            "");
  EXPECT_EQ(Read("lines ConstraintEditor/IDC_ML_CONNECTORS"), "2DLine | 2DLine.1\n2DLine | 2DLine.2");
  ASSERT_EQ(Play("press ConstraintEditor/Cancel"), "");
  EXPECT_EQ(Read("panel"), "");
  EXPECT_EQ(Read("message"), "");
}

// A header starts them without a constraint.
TEST_F(ConstraintPanel, WithoutAConstraintTheUserIsWarned) {
  for (const char* command : {"QORComEdit2D3DConstraint", "QORComEdit2DConstraint", "QORComEdit3DConstraint",
                              "QORComEditASMConstraint", "QORComEditDimConstraint"}) {
    EXPECT_EQ(Play(std::string("answer 1\nrun PartDesk ") + command), "");
    EXPECT_EQ(Read("panel"), "") << command;
    EXPECT_EQ(qor::GetScriptedBoxes().shown.back(), "This constraint cannot be edited.") << command;
  }
}

// The length of a pad, shown as a dimension.
TEST_F(ConstraintPanel, ParametersThatAreShownAreEditedAlone) {
  Feature pad = model.Find("Pad.1");
  QORICkeParm_var length = pad->GetAttribute("FirstLength")->GetSpecObject();
  QORIDimCst_var dimension = QORIDimProvider_var(model.container)->CreateParameter(pad, length);
  auto edit = [&](const std::string& lines) {
    qor::Turn::Get().Input([&] { QORIEdit_var(dimension)->Activate(nullptr); });
    EXPECT_EQ(Read("command"), "QORComEditDimConstraint");
    EXPECT_EQ(Play(lines + "\nexpect panel \"\""), "");
  };
  edit("set ConstraintEditor/Value 30\npress ConstraintEditor/Cancel");
  EXPECT_EQ(length->AsShown(), "20mm");
  edit("set ConstraintEditor/Value 30\npress ConstraintEditor/Close");
  EXPECT_EQ(length->AsShown(), "20mm");
  edit("set ConstraintEditor/Value 30\npress ConstraintEditor/OK");
  EXPECT_EQ(length->AsShown(), "30mm");
}

TEST(ConstraintStatus, IsReducedToFourWords) {
  QORPrtCstStatus words[] = {PrtCstStatus_Error,         PrtCstStatus_OK,
                             PrtCstStatus_WrongPosition, PrtCstStatus_WrongPosition,
                             PrtCstStatus_WrongPosition, PrtCstStatus_WrongPosition,
                             PrtCstStatus_WrongElements, PrtCstStatus_Error};
  for (int status = 0; status < 8; ++status)
    EXPECT_EQ(QORPrtCstConvertStatus(QORCstStatus(status)), words[status]) << status;
}
