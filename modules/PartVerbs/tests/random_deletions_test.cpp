// People delete and replace whatever they like, in random order. Each time undo gives back what was there, redo what
// came of it, and a file what was saved.
#include <gtest/gtest.h>

#include <random>
#include <sstream>

#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "commands/scenarios/driver.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecObject.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"

namespace {
class Visitor {
 public:
  explicit Visitor(int seed) : random(seed) {
    Play(
        "new QORPart Plate.QORPart\n"
        "start Plane \"0 0 0 0 0 1\"\n"
        "start Plane \"0 0 2 0 0 1\"\n"
        "start Sketch \"XY rectangle 0 0 100 60\"\n"
        "start Pad \"Sketch.1 10\"\n"
        "start Sketch \"Pad.1:Top circle 0 0 10\"\n"
        "start Pad \"Sketch.2 20\"\n"
        "start Chamfer \"Pad.2:Top/r1 2\"\n"
        "start Sketch \"Plane.1 circle 15 15 5\"\n"
        "start Pocket \"Sketch.3 40\"\n"
        "start Sketch \"Plane.1 circle 15 15 8\"\n"
        "start Sketch \"Pad.2:Top circle 0 0 3\"\n"
        "start Pocket \"Sketch.5 5\"\n"
        "start Sketch \"Pad.1:Top rectangle 20 -10 30 0\"\n");
  }

  ~Visitor() { Play("close\nanswer 2"); }

  void Act() {
    if (!Below(3)) {
      std::string one = Any(), other = Any();
      EXPECT_EQ(WhatIsLeftWithout(one + " " + other), WhatIsLeftWithout(other + " " + one)) << trail.str();
    }
    std::string before = See();
    allChildrenGo = false;
    Below(2) ? Delete() : Replace();
    driver.AllBoxesAnswered();  // it refuses many things
    if (Read("panel") == "QORPrtUpdatePanErr") Play("press QORPrtUpdatePanErr/Close");
    std::string after = See();
    EXPECT_TRUE(!allChildrenGo || HasFailures(before) || !HasFailures(after)) << trail.str() << after;
    EXPECT_EQ(Read("panel") + Read("highlight"), "") << trail.str();
    if (after != before) {
      Play("undo");
      EXPECT_EQ(See(), before) << trail.str();
      Play("redo");
      EXPECT_EQ(See(), after) << trail.str();
      if (Below(3)) Play("undo");
    }
    std::string now = See();
    if (Below(5) || HasFailures(now)) return;  // files don't hold failures
    log.str("");
    std::istringstream script("save Plate.QORPart\nclose\nopen Plate.QORPart");
    EXPECT_TRUE(driver.Play(script, "saving")) << log.str();
    EXPECT_EQ(See(), now) << trail.str();
  }

  std::ostringstream trail;

 private:
  static bool HasFailures(const std::string& tree) { return tree.find("I_MaskUnresolved") != std::string::npos; }

  int Below(int end) { return int(random() % end); }

  void Play(const std::string& lines) {
    std::istringstream script(lines);
    for (std::string line; std::getline(script, line);) {
      log.str("");
      trail << line << (driver.Do(line) ? "" : "   # " + log.str()) << "\n";
    }
  }

  std::string Read(const std::string& reading) {
    log.str("");
    driver.Do("show " + reading);
    std::string text = log.str();
    return text.substr(0, text.find_last_not_of('\n') + 1);
  }

  std::string See() {
    Play("select");
    return Read("tree") + "\n" + Read("volume");
  }

  std::string Any() {
    QORISpecObject_var part = driver.ReadPath("Plate")->GetLeafElement();
    QORListValQORISpecObject_var all = qor::DescendantsOf(part);
    std::vector<std::string> paths;
    for (const QORISpecObject_var& feature : all) {
      bool isShape = QORIShapeFeatureBody_var(feature) && QORIMechanicalTool_var(feature->GetFather());
      if (!QORISketch_var(feature) && !isShape && feature->GetType() != "HSXPlane") continue;
      std::string path;
      for (QORISpecObject_var at = feature; at; at = at->GetFather())
        path = at->GetDisplayName().ToUtf8() + (path.empty() ? "" : "\\") + path;
      paths.push_back('"' + path + '"');
    }
    return paths[Below(int(paths.size()))];
  }

  std::string WhatIsLeftWithout(const std::string& selection) {
    std::string before = See();
    Play("select " + selection + "\nstart Delete");
    if (Read("panel") == "DeleteDlg_") Play("press DeleteDlg_/OK");
    driver.AllBoxesAnswered();
    if (Read("panel") == "QORPrtUpdatePanErr") Play("press QORPrtUpdatePanErr/Close");
    std::string after = See();
    if (after != before) Play("undo");
    return after;
  }

  void Delete() {
    Play("select " + Any() + (Below(3) ? "" : " " + Any()) + "\nstart Delete");
    if (Read("panel") != "DeleteDlg_") return;
    if (!Below(3)) Play("check DeleteDlg_/DeleteParents_");
    allChildrenGo = Below(2);
    if (!allChildrenGo && Below(2))
      Play("check DeleteDlg_/DeleteChildren_ 0");
    else if (!allChildrenGo)
      Play("press DeleteDlg_/MoreLess_\nline DeleteDlg_/ReplaceList 0\nclick " + Any());
    Play("press DeleteDlg_/OK");
    if (Read("panel") == "DeleteConfirmDlg_") Play("press DeleteConfirmDlg_/OK");
  }

  void Replace() {
    Play("select " + Any() + "\nstart Replace\nclick " + Any());
    if (Below(2)) Play("check ReplaceDlg_/CheckDelete_");
    Play("press ReplaceDlg_/OK");
    if (Read("panel") == "ReplaceDlg_") Play("press ReplaceDlg_/Cancel");  // nothing was chosen
  }

  std::mt19937 random;
  bool allChildrenGo = false;
  std::ostringstream log;
  qor::Driver driver{log};
};
}  // namespace

TEST(Deletions, CanBeUndoneWhateverPeopleDeleteAndReplace) {
  for (int seed = 40; seed < 52 && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Visitor visitor(seed);
    for (int act = 0; act < 6 && !testing::Test::HasFailure(); ++act) visitor.Act();
  }
}
