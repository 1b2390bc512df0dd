// Commands that are driven by a panel, on a real plate.
#include <sstream>

#include "PartDesk/document/QORMMUIEditMode.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/states/QORPrtCreateCmd.h"
#include "PartDesk/states/QORPrtPanelStateCmd.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "knowledge/QORICkeParm.h"
#include "neighbours/testing/Workpiece.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORFrmDialog.h"
#include "panels/main_window.h"

namespace {
// Edits the length of a pad.
class LengthCommand : public QORPrtPanelStateCmd {
 public:
  explicit LengthCommand(const QORISpecObject_var& pad)
      : QORPrtPanelStateCmd("LengthCommand", 0, QORCommandExclusive, 1),
        panel(new QORFrmDialog(qor::MainWindow(), "LengthPanel", QORDlgDialog::WithOK | QORDlgDialog::WithCancel)) {
    feature = pad;
    length = new QORDlgEditor(panel, "Length");
  }

  ~LengthCommand() override { panel->RequestDelayedDestruction(); }

  void BuildGraph() override {
    GetInitialPanelState("Edit");
    QORPrtPanelStateCmd::BuildGraph();
  }

  QORDlgDialog* GetPanel() override { return panel; }

  unsigned char OkAction(void* data) override {
    QORICkeParm_var parameter = feature->GetAttribute("FirstLength")->GetSpecObject();
    parameter->PutReal(std::stod(length->GetText().ToUtf8()) / 1000);
    return QORPrtPanelStateCmd::OkAction(data);
  }

 private:
  QORFrmDialog* panel;
  QORDlgEditor* length;
};

struct PanelCommand : Workpiece {
  PanelCommand() {
    qor::Turn::Get().Follow([&] { QORFrmEditor::Open(model.document); });
  }

  ~PanelCommand() override {
    qor::Turn::Get().Input([] { QORFrmEditor::GetCurrentEditor()->Close(); });
  }

  std::string Play(const std::string& lines) {
    log.str("");
    std::istringstream script(lines);
    return driver.Play(script, "test") ? "" : log.str();
  }

  std::ostringstream log;
  qor::Driver driver{log};
};
}  // namespace

TEST_F(PanelCommand, StaysAfterAFailureAndGivesBackWhatItChanged) {
  ASSERT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 10\"\n"
                 "start Sketch \"XY circle 50 30 10\"\nstart Pocket \"Sketch.2 40\""),
            "");
  Feature pad, pocket = Face()->GetCurrentFeature();
  for (Feature member : model.container->ListMembers("QORIShapeFeatureProperties"))
    if (member->GetName() == "Pad.1") pad = member;
  double hole = M_PI * 100;
  auto start = [&] { qor::Turn::Get().Input([&] { new LengthCommand(pad); }); };

  start();
  EXPECT_EQ(Face()->GetCurrentFeature(), pad);
  EXPECT_EQ(QORMMUIEditMode::Get()->GetMode(), QORMMUIEditMode::Defining);
  EXPECT_EQ(Play("answer 1\nset LengthPanel/Length 0\npress LengthPanel/OK\nexpect command LengthCommand\n"
                 "set LengthPanel/Length 20\npress LengthPanel/OK"),
            "");
  EXPECT_EQ(Face()->GetCurrentFeature(), pocket);
  EXPECT_EQ(QORMMUIEditMode::Get()->GetMode(), QORMMUIEditMode::Normal);
  EXPECT_NEAR(Volume(), (6000 - hole) * 20, 1e-6);
  EXPECT_EQ(Play("undo"), "");
  EXPECT_NEAR(Volume(), (6000 - hole) * 10, 1e-6);

  start();
  EXPECT_EQ(Play("press LengthPanel/Cancel"), "");
  EXPECT_EQ(Face()->GetCurrentFeature(), pocket);
  EXPECT_EQ(QORMMUIEditMode::Get()->GetMode(), QORMMUIEditMode::Normal);
}

TEST_F(PanelCommand, ShapesAreWorkedInWhileTheirParametersShow) {
  ASSERT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 10\"\nselect Part\\PartBody\\Pad.1\n"
                 "start EditParmFeature\nexpect command SelectHeader"),
            "")
      << "without dimensions there is nothing to edit";
  ASSERT_TRUE(Constrain("Length", "2DLine.1", "", 100));
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORPathElement before = editor->GetActivePath();
  ASSERT_EQ(Play("select Part\\PartBody\\Pad.1\nstart EditParmFeature"), "");
  EXPECT_EQ(QORISpecObject_var(editor->GetActivePath().GetLeafElement())->GetName(), "Pad.1");
  ASSERT_EQ(Play("escape"), "");
  EXPECT_TRUE(editor->GetActivePath() == before);
}

// One makes something as the step that edits something else.
TEST_F(PanelCommand, CancelledOnesTellThatTheyAreTakenBack) {
  struct Making : QORPrtCreateCmd {
    Making() : QORPrtCreateCmd("Making", 0, QORCommandExclusive) {}

    void BuildGraph() override { GetInitialState("Waits"); }
  };

  std::string told;
  qor::SetTraceSink([&](const char*, const char* text) { told += text; });
  commandTrace.Activate();
  qor::Turn::Get().Input([] { new QORPrtEditCmd(nullptr, new Making); });
  EXPECT_EQ(Play("escape"), "");
  commandTrace.Unactivate();
  qor::SetTraceSink(nullptr);
  EXPECT_EQ(told,
            "*********** QORPrtCreateCmd ->on lance l'undo **********\n"
            "*********** QORPrtEditCmd ->on lance l'undo **********\n");
}
