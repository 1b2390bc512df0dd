// Commands on the order of a part, where a user cannot bring it about: formulas, logs.
#include <functional>
#include <random>
#include <sstream>

#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIParmPublisher.h"
#include "neighbours/testing/Workpiece.h"
#include "panels/QORDlgEditor.h"

namespace {
struct PartHistory : Workpiece {
  PartHistory() {
    qor::Turn::Get().Follow([&] { editor = QORFrmEditor::Open(model.document); });
  }

  ~PartHistory() override {
    qor::Turn::Get().Input([&] { editor->Close(); });
  }

  std::string Play(const std::string& lines) {
    log.str("");
    std::istringstream script(lines);
    return driver.Play(script, "test") ? "" : log.str();
  }

  std::string See() {
    Play("select\nshow tree\nshow volume");
    return log.str();
  }

  void Select(const Feature& object) const {
    editor->GetCSO()->Empty(0);
    QORMMUIServices::PutIntoCSO(object);
  }

  std::ostringstream log;
  qor::Driver driver{log};
  QORFrmEditor* editor = nullptr;
};
}  // namespace

TEST_F(PartHistory, ALongUpdateShowsHowFarItIs) {
  for (int i = 0; i < 12; ++i) Shape("Pad", Rectangle(10 * i, 0, 10 * i + 5, 60), 10);
  std::string shown;
  QORApplication::MainApplication()->SetPainter([&] {
    auto* percentage = dynamic_cast<QORDlgEditor*>(QORDialog::FindAnywhere("ProgressDlg_/ProgressFrame_/Editor_"));
    std::string text = percentage ? percentage->GetText().ToUtf8() + " " : "";
    if (!shown.ends_with(text)) shown += text;
  });
  EXPECT_EQ(Play("start UpdateHeader"), "");
  QORApplication::MainApplication()->SetPainter(nullptr);
  EXPECT_EQ(shown, "0% 8% 16% 25% 33% 41% 50% 58% 66% 75% 83% 91% 100% ");
}

// Where a formula decides whether a shape is active, the user is told so, and nothing changes.
TEST_F(PartHistory, LeavesActivitiesToTheirFormulas) {
  Shape("Pad", Rectangle(0, 0, 100, 60), 10);
  Feature post = Shape("Pad", Rectangle(40, 20, 50, 30), 30);
  Update();
  QORICkeParmFactory_var factory = model.container;
  QORICkeParm_var height = post->GetAttribute("FirstLength")->GetSpecObject();
  factory->MakeFormula("", "", post->GetAttribute("Activity")->GetSpecObject(), {height}, "a1 > 20mm", part);
  Update();
  double volume = Volume();
  Select(post);
  for (const char* header : {"PrtInactive", "PrtActive", "PrtSwapActive"}) {
    EXPECT_EQ(Play("answer 1\nstart " + std::string(header) + "\nexpect panel"), "") << header;
    EXPECT_FALSE(QORIMechanicalProperties_var(post)->IsInactive()) << header;
  }
  EXPECT_EQ(Volume(), volume);
}

// Whatever is switched, moved and chosen: an action is one step, which undo and redo turn back and forth, and it leaves
// no panel behind.
TEST_F(PartHistory, EachActionIsOneStep) {
  ASSERT_EQ(Play(R"(start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start Sketch "XY circle 50 30 10"
start Pocket "Sketch.2 40"
start Sketch "XY rectangle 10 10 45 40"
start Pad "Sketch.3 30"
start Chamfer "Pad.2:r1/r2 5"
start Sketch "XY rectangle 60 10 80 20"
start Pocket "Sketch.4 40")"),
            "");
  const std::string places[] = {"Pad.1", "Pocket.1", "Pad.2", "Chamfer.1", "Pocket.2", ""};
  std::mt19937 random(7);
  auto place = [&] {
    const std::string& name = places[random() % std::size(places)];
    return std::string(R"(Part\PartBody)") + (name.empty() ? "" : "\\" + name);
  };
  // Lines that do not suit what happened, such as OK of a panel that did not open, only fail themselves.
  const std::function<std::string()> actions[] = {
      [&] { return "answer 1\nselect " + place() + "\nstart PrtSwapActive\npress Active/OK"; },
      [&] { return "select " + place() + "\nstart ReorderFeature\nclick " + place() + "\npress Insert/OK\nescape"; },
      [&] { return "select " + place() + "\nstart SetCurrentFeatureCSO"; },
      [&] { return "select\nstart SetCurrentFeature\npress ScanPanel/ScanForward\npress ScanPanel/ScanFinish"; },
  };
  std::string before = See();
  for (int i = 0; i < 60; ++i) {
    std::string action = actions[random() % std::size(actions)]();
    SCOPED_TRACE(action);
    Play(action);
    for (const char* panel : {"Active", "Insert", "ScanPanel"}) EXPECT_FALSE(QORDialog::FindAnywhere(panel)) << panel;
    std::string after = See();
    if (after == before) continue;
    EXPECT_EQ(Play("undo"), "");
    EXPECT_EQ(See(), before);
    EXPECT_EQ(Play("redo"), "");
    EXPECT_EQ(See(), after);
    before = after;
  }
}

// Values in the list of formulas are done at once, also while a dimension waits in its panel and may still be given up.
// The part is saved whatever becomes of that, and opens again as people saw it.
TEST_F(PartHistory, WhatIsGivenUpLeavesAPartThatOpensAgain) {
  ASSERT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\""), "");
  qor::Turn::Get().Input([&] {
    for (const char* line : {"2DLine.1", "2DLine.2"}) Constrain("Length", line);
    Constrain("On", "2DLine.4", "yz plane");
    Constrain("On", "2DLine.1", "zx plane");
  });
  ASSERT_EQ(Play(R"(start Pad "Sketch.1 10"
start Sketch "Pad.1:Top circle 0 0 5"
start Pad "Sketch.2 10"
save Start.QORPart)"),
            "");
  std::mt19937 random(7);
  auto size = [&] { return "Pad.1\\Sketch.1\\Length." + std::to_string(1 + random() % 2); };
  auto value = [&] { return std::to_string(60 + random() % 60); };
  // Here, too, some lines only fail themselves.
  const std::function<std::string()> actions[] = {
      [&] { return "line Parameters/List PartBody\\" + size() + "\\Length\nset Parameters/Editor " + value(); },
      [&] {
        return "edit Plate\\PartBody\\" + size() + "\nset ConstraintEditor/Value " + value() +
               (random() % 2 ? "\npress ConstraintEditor/OK" : "");
      },
      [&] { return "start Point \"1 2 3\""; },
      [&] { return random() % 2 ? "undo" : "redo"; },
      [&] { return random() % 2 ? "press Parameters/Close" : "start CalculatorHeader"; },
      [&] { return "press ConstraintEditor/Cancel"; },
  };
  for (int life = 0; life < 12; ++life) {
    std::string trail = "start CalculatorHeader";
    ASSERT_EQ(Play("duplicate Start.QORPart Plate.QORPart\nopen Plate.QORPart\n" + trail), "");
    for (int i = 0; i < 8; ++i) {
      const std::string action = actions[random() % std::size(actions)]();
      trail += "\n" + action;
      Play(action);
      ASSERT_EQ(Play("save"), "") << trail;
    }
    Play(random() % 2 ? "press ConstraintEditor/Cancel" : "press ConstraintEditor/OK");
    const std::string seen = See();
    ASSERT_EQ(Play("save\nclose\nopen Plate.QORPart"), "") << trail;
    EXPECT_EQ(See(), seen) << trail;
    Play("close");
  }
}
