// Scenarios as a user plays them.
#include "commands/tests/Desk.h"
#include "features/documents/QORDocument.h"

TEST_F(Desk, SelectsAndActivates) {
  Make("DeskPoint", "Point A");
  Make("DeskSketch", "Sketch");
  Play(R"(
expect command SelectHeader
expect active Part
click "Point A"
expect selection "Part\Point A"
click Part\Sketch with ctrl
expect selection "Part\Point A Part\Sketch"
click Part\Sketch with ctrl
expect selection "Part\Point A"
click
expect selection ""
)");
  Make("DeskPoint", "2\" pin");
  Play("click \"2\"\" pin\"\nexpect selection \"Part\\2\"\" pin\"\nselect");
  // The new path first, then the old object's site and itself, then the new object and its site.
  diary.Read();
  Play("activate Sketch");
  EXPECT_EQ(diary.Read(), "off:Sketch deactivate:Part activate:Sketch on");
  Play("activate Part\\Sketch\nactivate Part");
  EXPECT_EQ(diary.Read(), "off:Part deactivate:Sketch activate:Part on");
}

TEST_F(Desk, TellsWhatIsWrongAndGoesOn) {
  Declare("Missing", "NoSuchCommand");
  std::istringstream script(  // with the mark that some editors put before a text
      "\xEF\xBB\xBFnew TestDesk\nfly home\n\n# a remark on 5 \"\nstart Missing\nselect Nothing\nexpect command Select\n"
      "click Part\nexpect selection Part");
  EXPECT_FALSE(driver->Play(script, "bad.txt"));
  std::string told = log.str();
  for (const char* part :
       {"there is no word \"fly\"", "at bad.txt:2", "start Missing: the header is not available", "at bad.txt:5",
        "\"Nothing\" of the path", "at bad.txt:6", "expected \"Select\", found \"SelectHeader\"", "at bad.txt:7"})
    EXPECT_NE(told.find(part), std::string::npos) << part << " in\n" << told;
  EXPECT_EQ(told.find("bad.txt:8"), std::string::npos) << told;  // the session goes on
}

TEST_F(Desk, AnotherDriverGoesOnWhereALineFailed) {
  Play("new TestDesk Saved.TestDesk");
  EXPECT_FALSE(driver->Do("select Nothing"));
  EXPECT_FALSE(driver->Do("save"));
  driver = std::make_unique<qor::Driver>(log);
  Play("save\nexpect active Part\nnew TestDesk");
}

// A second copy would overwrite the changes of the first.
TEST_F(Desk, OpensADocumentOnce) {
  Play("new TestDesk Once.TestDesk");
  QORFrmEditor* editor = &Editor();
  Play("new TestDesk\nopen ./Once.TestDesk\nexpect command SelectHeader");
  EXPECT_EQ(&Editor(), editor);
}

// As a program does that opened it by a driver and worked on it by calls.
TEST_F(Desk, ADocumentThatIsClosedTakesItsWindowAlong) {
  Play("new TestDesk One.TestDesk\nnew TestDesk Two.TestDesk");
  QORDocument* one = GetDocumentFromStorageName("One.TestDesk");
  GetDocumentFromStorageName("Two.TestDesk")->Close();
  EXPECT_EQ(Editor().GetDocument(), one);
  one->Close();
  Play("new TestDesk\nexpect active Part");
}

TEST_F(Desk, ReportsNoSuccessOfWhatWasNotDone) {
  Play("record");
  for (const char* line : {"new Nothing", "record nowhere/journal", "wait -1"}) EXPECT_FALSE(driver->Do(line)) << line;
  Play("expect active Part");
}

TEST_F(Desk, ExpectsNumbersInAllTheirDecimals) {
  struct {
    const char *found, *expected;
    bool agree;
  } cases[] = {
      {"60000", "60000", true},
      {"60000.0004", "60000", true},
      {"60000.1", "60000", false},
      {"0.1626", "0.163", true},
      {"0.1626", "0.162", false},
      {"0 0 10.0001 -3", "0 0 10 -3", true},
      {"0 0 10", "0 0", false},
      {"20mm", "20.00mm", true},
      {"20mm", "20", false},
      {"Part\\Pad.10", "Part\\Pad.1", false},  // names are no numbers
      {"", "0", false},
  };

  for (auto& [found, expected, agree] : cases)
    EXPECT_EQ(qor::Driver::Agrees(found, expected), agree) << found << " and " << expected;
  EXPECT_EQ(qor::Driver::Write(-1e-9), "0");
  EXPECT_EQ(qor::Driver::Write(12.5), "12.5");
}

TEST_F(Desk, RefusesWhatItWouldNotUse) {
  for (const char* line : {"undo twice", "start", "start Cut Part Part", "start Undo text", "expect", "answer"})
    EXPECT_FALSE(driver->Do(line)) << line;
  std::istringstream script("expect command Nothing\nsave Wrong.TestDesk");
  driver->Play(script, "wrong");
  EXPECT_NE(log.str().find("an earlier line failed"), std::string::npos) << log.str();
  Play("click Part");  // a new script begins anew
}
