// Commands on the order of a part, where a user cannot bring it about: formulas, journals.
#include <sstream>

#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORICkeRelationExp.h"
#include "knowledge/QORIParmPublisher.h"
#include "neighbours/testing/Workpiece.h"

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

  void Select(const Feature& object) const {
    editor->GetCSO()->Empty(0);
    QORMMUIServices::PutIntoCSO(object);
  }

  std::ostringstream log;
  qor::Driver driver{log};
  QORFrmEditor* editor = nullptr;
};
}  // namespace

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
