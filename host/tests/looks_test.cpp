// Whatever people can select in a part: what they expect to disappear when they hide it, and to turn red when they
// colour it. Both show at once and after opening again.
#include <map>

#include "Desk.h"

// Each of its things is seen at a place of its own. Two points in a body of their own keep all that in the picture.
static constexpr char Part[] = R"(environment AXIS_SYSTEM 1
new QORPart P.QORPart
start Sketch "XY rectangle 0 0 100 60"
start Pad "Sketch.1 20"
start Sketch "XY rectangle 0 -60 50 -20 circle 80 -40 10"
start Plane "-60 30 0 0 0 1"
start Plane "-80 -50 0 1 0 0"
start Point "120 20 0"
start Line "120 40 0 150 40 0"
select P\PartBody\Point.1 P\PartBody\Plane.2
start ConstraintWithPanel
check 3DConstraintPanel_DialogBox/Distance
press 3DConstraintPanel_DialogBox/OK
doubleclick P\PartBody\Sketch.2
select 2DCircle.1
start 2DConstraintPanel
check 2DConstraintPanel_DialogBox/Radius
press 2DConstraintPanel_DialogBox/OK
doubleclick P
start DefineFeature
start Point "-95 -75 0"
start Point "165 135 0"
start DefineFeature
start Sketch "XY rectangle 40 10 60 30"
start Pad "Sketch.3 30"
start DefineFeature
start Sketch "XY rectangle 0 80 50 120"
start Pad "Sketch.4 20"
select P\PartBody
start SetCurrentFeatureCSO
start BooleanOperation "MechanicalTool.3 Add"
start QORCreateHSXBody
start Sketch "XY rectangle 80 80 120 120"
start Point "140 -40 0"
start Create3DAxisSystem
click P\PartBody\Open_body.1\Point.4
press AxisSystemCreationPanel/OK
save P.QORPart
close)";
static constexpr std::pair<const char*, const char*> Places[] = {
    {"solid", "20 50 20"},  {"boss", "50 20 30"},  {"sketch", "25 -60 0"},    {"plane", "-75 30 0"},
    {"point", "120 20 0"},  {"line", "135 40 0"},  {"distance", "100 -15 0"}, {"set", "100 80 0"},
    {"other", "25 100 20"}, {"axes", "150 -40 0"}, {"xy", "-15 8 0"}};

// Dimensions are only hidden by themselves.
static constexpr char Body[] = "solid boss sketch plane point line set", None[] = "", NoColour[] = "not offered";

static constexpr struct {
  const char *selected, *hidden, *painted;
} Cases[] = {
    {R"(select P)", "solid boss sketch plane point line distance set other axes xy", "solid boss other"},
    {R"(select P\PartBody)", Body, "solid boss"},
    {R"(select P\PartBody\Pad.1)", Body, "solid"},
    {R"(click 20 50 20)", Body, "solid"},
    {R"(select P\PartBody\BooleanOperation.1)", Body, "boss"},
    {R"(select P\PartBody\BooleanOperation.1\MechanicalTool.3)", Body, "boss"},
    {R"(click 50 20 30)", Body, "boss"},
    {R"(select P\PartBody\Pad.1\Sketch.1)", None, None},  // the pad shows itself instead
    {R"(select P\PartBody\Sketch.2)", "sketch", "sketch"},
    {R"(click 25 -60 0)", "sketch", "sketch"},
    {R"(select P\PartBody\Sketch.2\Radius.1)", None, NoColour},  // it is seen in the sketch alone
    {R"(click -75 30 0)", "plane", "plane"},
    {R"(click 120 20 0)", "point", "point"},
    {R"(click 135 40 0)", "line", "line"},
    {R"(select P\PartBody\Distance.1)", "distance", NoColour},
    {R"(select P\PartBody\Open_body.1)", "set", NoColour},
    {R"(click 100 80 0)", "set", "set"},
    {R"(select P\MechanicalTool.4)", "other", "other"},
    {R"(select P\AxisSystem.1)", "axes", "axes"},
    {R"(select "P\xy plane")", "xy", "xy"},
};

namespace {
struct Looks : Desk {
  explicit Looks(std::map<std::string, std::string>& before) : before(before) {}

  // What looks otherwise than it did the first time.
  std::string ListChanged() {
    std::string names;
    for (auto& [name, place] : Places) {
      const std::string now = Play(std::string("show colour ") + place);
      if (before.emplace(name, now).first->second != now) names += std::string(names.empty() ? "" : " ") + name;
    }
    return names;
  }

  // Twice: as it is left, and as it is found again.
  void Expect(const std::string& changed, const std::string& story) {
    EXPECT_EQ(ListChanged(), changed) << story;
    EXPECT_EQ(Play("save Seen.QORPart\nclose\nopen Seen.QORPart\nview top"), "");
    EXPECT_EQ(ListChanged(), changed) << story << ", after opening";
  }

  std::map<std::string, std::string>& before;
};
}  // namespace

TEST(Looks, ChangeForWhatPeopleMean) {
  const OwnFolder folder;
  std::map<std::string, std::string> before;
  ASSERT_EQ(Looks(before).Play(Part), "");
  const std::string page = "\nstart OpenProperty\nline Properties/Pages Graphic\n",
                    done = "press Properties/OK\nselect";
  for (auto& [selected, hidden, painted] : Cases) {
    const std::string story = selected;
    for (const bool hides : {true, false}) {
      Looks desk(before);
      ASSERT_EQ(desk.Play("open P.QORPart\nview top"), "");
      EXPECT_EQ(desk.ListChanged(), "");
      EXPECT_EQ(desk.Play(selected + page), "") << story;
      const bool isOffered = hides || desk.Play("show sensitive Properties/Color") == "1\n";
      EXPECT_EQ(isOffered, hides || painted != NoColour) << story;
      if (!isOffered) continue;
      EXPECT_EQ(desk.Play((hides ? "check Properties/Shown 0\n" : "line Properties/Color Red\n") + done), "") << story;
      desk.Expect(hides ? hidden : painted, story + (hides ? ", hidden" : ", red"));
    }
  }
}
