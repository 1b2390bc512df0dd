// Commands that delete, when something goes wrong on their way.
#include "PartKernel/clipboard/ImplementationCCP_Mech.h"
#include "commands/frame/boxes.h"
#include "neighbours/testing/Scenario.h"
#include "system/errors.h"
#include "system/events.h"

namespace {
// A part that holds on to one of its features.
struct Stubborn : Scenario {
  struct Objector : QOREventSubscriber {
    void Object(const char*, void*, QORNotification*, void*, long) {
      if (!--patience) qor::Raise(new QORInputError("Stuck", "None"));
    }

    int patience = 0;
  };

  Stubborn() {
    EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\n"
                   "start Pad \"Sketch.1 10\"\n"
                   "start Sketch \"XY circle 50 30 10\"\n"
                   "start Pad \"Sketch.2 20\"\n"
                   "start Chamfer \"Pad.2:Top/r1 2\"\n"
                   "start Sketch \"XY circle 50 30 5\"\n"),
              "");
    before = Read("tree") + Read("volume");
    ::AddCallback(objector, QORBaseUnknown_var(model.container), ImplementationCCP_Mech::EvtMechanicalCCPRemove(),
                  &Objector::Object);
  }

  ~Stubborn() override { objector->Release(); }

  Objector* objector = new Objector;
  std::string before;
};
}  // namespace

// The first objects have gone by then, or others are in their places.
TEST_F(Stubborn, AnErrorInTheMiddleOfADeletionLeavesAllAsItWas) {
  const char* const deletions[] = {
      "select Part\\PartBody\\Pad.2\nstart Delete\nanswer 1\npress DeleteDlg_/OK",
      "select Part\\PartBody\\Pad.2 Part\\PartBody\\Chamfer.1 Part\\PartBody\\Pad.2\\Sketch.2\nanswer 1\nstart Delete",
      "select Part\\PartBody\\Pad.2\\Sketch.2\nstart Replace\nclick Part\\PartBody\\Sketch.3\n"
      "check ReplaceDlg_/CheckDelete_\nanswer 1\npress ReplaceDlg_/OK",
  };
  for (const char* deletion : deletions) {
    SCOPED_TRACE(deletion);
    size_t told = qor::GetScriptedBoxes().shown.size();
    objector->patience = std::string(deletion).find("Replace") == std::string::npos ? 2 : 1;
    EXPECT_EQ(Play(deletion), "");
    EXPECT_EQ(objector->patience, 0) << "nothing was deleted";
    EXPECT_EQ(qor::GetScriptedBoxes().shown.size(), told + 1);
    EXPECT_EQ(Play("select"), "");  // what could not go is still selected
    EXPECT_EQ(Read("tree") + Read("volume"), before);
    EXPECT_EQ(Read("panel") + Read("highlight"), "");
  }
}
