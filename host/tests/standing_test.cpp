// Whatever people do to a thing on which another one stands, that one comes along, or somebody hears of it.
#include "Desk.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <random>
#include <regex>

#include "commands/frame/boxes.h"
#include "commands/history/turn.h"

namespace {
struct StandingThings : Desk {
  // Without the marks of what is selected and worked in.
  std::string See() {
    std::string seen = Play("show tree\nshow volume");
    return std::regex_replace(seen, std::regex(" \\([^)]*\\)"), "");
  }

  // "asks" and "refuses" leave all as it was; "tells" goes on and says what is lost or failed, "follows" has nothing to
  // say.
  std::string Try(const std::string& action) {
    const std::string before = See();
    qor::GetScriptedBoxes().shown.clear();
    qor::TellUser("");
    Play("answer 2\n" + action);
    std::string panel = Play("show panel"), message = Play("show message");
    bool isTold = qor::GetScriptedBoxes().shown.size() || panel.find("Error\n") == 0 || message != "\n";
    if (panel.find("DeleteDlg_") == 0 || panel.find("Active") == 0) return "asks";
    const std::string after = See();
    if (after == before) return isTold ? "refuses" : "silent";
    if (panel.find("QORPrtUpdatePanErr") == 0 || message != "\n") return "tells";
    return after.find("I_MaskUnresolved") == after.npos ? "follows" : "marks";
  }
};

const std::string plate =
    "environment FREE_CST y\nenvironment AXIS_SYSTEM 1\nsetting part VisuConstraint 1\n"
    "new QORPart P.QORPart\nstart Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 20\"\n";
const std::string boss = plate +
                         "start Sketch \"Pad.1:Top circle 50 30 10\"\nstart Pad \"Sketch.2 10\"\n"
                         "start Chamfer \"Pad.2:Top/r1 2\"\nstart DefineFeature\n";
const std::string housing =
    plate +
    "start DefineFeature\nstart Sketch \"XY rectangle 45 25 55 35\"\nstart Pad \"Sketch.2 30\"\n"
    "select P\\PartBody\nstart SetCurrentFeatureCSO\n"
    "start BooleanOperation \"MechanicalTool.2 Add\"\n"
    "start Fillet \"Pad.1:Top/Pad.2:r1 3\"\nstart DefineFeature\n";
const std::string bodies = plate +
                           "start DefineFeature\nstart Sketch \"XY rectangle 200 0 220 20\"\nstart Pad \"Sketch.2 5\"\n"
                           "start DefineFeature\nstart Sketch \"Pad.2:Top circle 5 5 3\"\nstart Pad \"Sketch.3 5\"\n";

const std::string points =
    plate + "start Point \"0 0 50\"\nstart Point \"0 0 90\"\nstart Line \"0 0 50 30 40 50\"\nview front\n";
const std::string distance = points +
                             "select P\\PartBody\\Point.1 P\\PartBody\\Point.2\nstart CreateConstraint\n"
                             "click 40 0 70\nstart QORCreateHSXBody\nselect\n";
const std::string axes = points +
                         "start Create3DAxisSystem\nclick P\\PartBody\\Point.1\nclick P\\PartBody\\Line.1\n"
                         "press AxisSystemCreationPanel/OK\nstart QORCreateHSXBody\nselect\n";
const std::string formula =
    plate +
    "start DefineFeature\nstart Sketch \"XY rectangle 200 0 220 20\"\nstart Pad \"Sketch.2 5\"\nstart DefineFeature\n"
    "formula P\\PartBody\\Pad.1 FirstLength \"2 * `MechanicalTool.2\\Pad.2\\FirstLength`\"\nstart UpdateHeader\n";

// Two plates that a joint holds on each other. One is entered, so that components can be dragged.
const std::string joined =
    plate +
    "save P.QORPart\nclose\nnew QORProduct Inner.QORProduct\nsave Inner.QORProduct\nclose\n"
    "new QORProduct F.QORProduct\nstart InsertComponent P.QORPart\nstart InsertComponent \"P.QORPart 0 0 50\"\n"
    "start InsertComponent Inner.QORProduct\nworkbench PRDWorkshop KinCfg\nview 1 1 -1\nstart NewPlanar\n"
    "press NewMechButton\nclick F\\P.1\\P\\PartBody\\Pad.1\\Top\nclick F\\P.2\\P\\PartBody\\Pad.1\\Top\n"
    "press NewJointPanel/OK\npress NewJointPanel/Cancel\ndoubleclick F\\P.1\\P\n";

struct Case {
  const char* name;
  std::string made, object, place;  // where it is dragged to; nowhere when no drag begins, which the tree tells
  std::string deleted, cut, dragged, deactivated;  // empty: not offered, or nothing of it shows
};

const Case cases[] = {
    {"a plane with a sketch",
     plate + "start Plane \"0 0 20 0 0 1\"\nstart Sketch \"Plane.1 circle 50 30 10\"\nstart Pad \"Sketch.2 10\"\n"
             "start QORCreateHSXBody\n",
     "P\\PartBody\\Plane.1", "P\\PartBody\\Open_body.1", "asks", "refuses", "follows", "refuses"},
    {"a set with such a plane",
     plate + "start QORCreateHSXBody\nstart Plane \"0 0 20 0 0 1\"\nselect P\\PartBody\nstart SetCurrentFeatureCSO\n"
             "start Sketch \"Plane.1 circle 50 30 10\"\nstart Pad \"Sketch.2 10\"\nstart DefineFeature\n",
     "P\\PartBody\\Open_body.1", "P\\MechanicalTool.2", "asks", "refuses", "follows", "refuses"},
    {"a sketch with its pad", plate + "start DefineFeature\n", "P\\PartBody\\Pad.1\\Sketch.1", "P\\MechanicalTool.2",
     "asks", "refuses", "refuses", "refuses"},
    {"a pad with a chamfer", boss, "P\\PartBody\\Pad.2", "P\\MechanicalTool.2", "asks", "refuses", "refuses", "asks"},
    {"the first pad of the part", boss, "P\\PartBody\\Pad.1", "P\\MechanicalTool.2", "refuses", "refuses", "refuses",
     "refuses"},
    {"a body with a sketch on it", bodies, "P\\MechanicalTool.2", "P\\MechanicalTool.3", "asks", "refuses", "follows",
     "refuses"},
    {"an operation with a fillet", housing, "P\\PartBody\\BooleanOperation.1", "", "asks", "", "", "asks"},
    {"a joined body with a fillet", housing, "P\\PartBody\\BooleanOperation.1\\MechanicalTool.2", "P\\MechanicalTool.3",
     "asks", "refuses", "refuses", "asks"},
    {"a point with a constraint", distance, "P\\PartBody\\Point.1", "P\\PartBody\\Open_body.1", "asks", "refuses",
     "follows", "refuses"},
    {"a point with an axis system", axes, "P\\PartBody\\Point.1", "P\\PartBody\\Open_body.1", "asks", "refuses",
     "follows", "refuses"},
    {"a line with an axis system", axes, "P\\PartBody\\Line.1", "P\\PartBody\\Open_body.1", "asks", "refuses",
     "follows", "refuses"},
    {"a body whose length a formula reads", formula, "P\\MechanicalTool.2", "P\\MechanicalTool.3", "tells", "refuses",
     "follows", "refuses"},
    {"a constraint whose value a formula reads",
     distance + "formula P\\PartBody\\Pad.1 FirstLength \"`PartBody\\Distance.1\\Offset` / 2\"\nstart UpdateHeader\n"
                "click P\\PartBody\\Distance.1\nselect\n",  // unfolds the tree
     "P\\PartBody\\Distance.1", "P\\PartBody\\Open_body.1", "asks", "refuses", "refuses", ""},
    {"a joined component", joined, "F\\P.2", "F\\Inner.1", "tells", "tells", "refuses", "refuses"},
    {"a joint", joined, "F\\Mechanism.1\\Joints\\Joint.1", "F\\P.1", "follows", "", "refuses", "refuses"},
    {"a mechanism", joined, "F\\Mechanism.1", "F\\P.1", "follows", "", "refuses", "refuses"},
    {"a constraint of a joint", joined, "F\\Coincidence.1", "F\\P.1", "tells", "", "refuses", "marks"},
};

// All four sides of a plate have their distances from planes, and there is a hole on top and one in its front. Somebody
// moves the plate by typing these values in any order, and takes back, saves or copies it in between.
class HeldPlate : public Desk {
 public:
  explicit HeldPlate(int seed) : random(unsigned(seed)) {}

  void Make();
  void Move();

 private:
  using Places = std::array<double, 3>;  // of the hole on top along both axes, and of the other one along its wall

  int Below(int end) { return int(random() % unsigned(end)); }

  void Do(const std::string& lines) { EXPECT_EQ(Play(lines), "") << lines; }

  void Disturb();
  Places See();

  std::mt19937 random;
  int low[2] = {20, 15}, copies = 0;
  std::string part = "P", body = "P\\PartBody";
};

void HeldPlate::Make() {
  Do("new QORPart P.QORPart\nstart Sketch \"XY rectangle 20 15 100 75\"\nedit P\\PartBody\\Sketch.1");
  for (const std::string side :
       {"2DLine.4 \"P\\yz plane\"", "2DLine.2 \"P\\yz plane\"", "2DLine.1 \"P\\zx plane\"", "2DLine.3 \"P\\zx plane\""})
    Do("select " + side + "\nstart 2DConstraintPanel\ncheck 2DConstraintPanel_DialogBox/Distance\n" +
       "press 2DConstraintPanel_DialogBox/OK");
  Do("activate P\nstart Pad \"Sketch.1 20\"\nstart Sketch \"Pad.1:Top circle 9 -7 3\"\nstart Pocket \"Sketch.2 0 5\"\n"
     "start Sketch \"Pad.1:r1 circle -5 0 3\"\nstart Pocket \"Sketch.3 0 5\"");
}

void HeldPlate::Disturb() {
  const std::string file = part + ".QORPart";
  switch (Below(6)) {
    case 0:
      return Do("undo\nredo");
    case 1:
      return Do("save " + file + "\nclose\nopen " + file);
    case 2:
      part = "P" + std::to_string(++copies);
      Do("select " + body + "\nstart Copy\nsave " + file + "\nclose\nnew QORPart " + part + ".QORPart\nstart Paste");
      body = part + "\\MechanicalTool.2";
  }
}

HeldPlate::Places HeldPlate::See() {
  Places places{};
  std::istringstream top(Play("show box " + body + "\\Pocket.1\\Sketch.2")),
      front(Play("show box " + body + "\\Pocket.2\\Sketch.3"));
  EXPECT_TRUE(top >> places[0] >> places[1] && front >> places[2]);
  return places;
}

void HeldPlate::Move() {
  const Places before = See();
  const int to[] = {5 + Below(70), 5 + Below(50)}, size[] = {80, 60};
  std::array values = {0, 1, 2, 3};
  std::ranges::shuffle(values, random);
  std::string typed;
  for (int value : values) {
    const int axis = value / 2, offset = to[axis] + value % 2 * size[axis];
    typed += "Distance." + std::to_string(value + 1) + " Offset " + std::to_string(offset) + "\n";
    Do("start Change \"Distance." + std::to_string(value + 1) + " Offset " + std::to_string(offset) + "\"");
    Disturb();
  }
  const Places now = See();
  for (std::size_t i = 0; i < now.size(); ++i)
    EXPECT_NEAR(now[i] - before[i], to[i % 2] - low[i % 2], 1e-3) << "hole " << i / 2 + 1 << "\n" << typed;
  std::ranges::copy(to, low);
}
}  // namespace

TEST(WhatStandsOnAThing, ComesAlongOrSomebodyHearsOfIt) {
  const OwnFolder folder;
  for (const Case& one : cases) {
    const std::pair<std::string, std::string> tries[] = {
        {"select " + one.object + "\nstart Delete", one.deleted},
        {"select " + one.object + "\nstart Cut", one.cut},
        {"drag " + one.object + " to " + one.place, one.dragged},
        {"select " + one.object + "\nstart PrtInactive", one.deactivated}};
    for (const auto& [action, outcome] : tries) {
      if (outcome.empty()) continue;
      StandingThings desk;
      ASSERT_EQ(desk.Play(one.made), "") << one.name;
      EXPECT_EQ(desk.Try(action), outcome) << one.name << ": " << action;
    }
  }
}

// HELD_PLATES is the number of plates of a long run, FIRST_PLATE the seed of the first one.
TEST(WhatStandsOnAThing, GoesAlongWithAPlateThatIsHeld) {
  const OwnFolder folder;
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  const int first = number("FIRST_PLATE", 1), last = first + number("HELD_PLATES", 4);
  for (int seed = first; seed < last && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE("FIRST_PLATE=" + std::to_string(seed));
    HeldPlate plate(seed);
    plate.Make();
    for (int i = 0; i < 3; ++i) plate.Move();
  }
}
