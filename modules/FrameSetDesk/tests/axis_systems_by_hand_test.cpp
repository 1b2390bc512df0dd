// Axis systems that a person makes and edits with the panel, and what of it stays in the part.
#include <cstdlib>
#include <random>

#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "neighbours/testing/Scenario.h"

// The workshop offers the commands only when the variable is there as it opens.
struct Offered {
  Offered() { setenv("AXIS_SYSTEM", "1", 1); }
};

static const std::string Creation = "AxisSystemCreationPanel/", Definition = "AxisSystemDefinitionPanel/";

static std::string Line(const std::string& panel, int element) {
  return panel + "DirectionSelectorList#" + std::to_string(element + 1);
}

static std::string Choose(const std::string& panel, int element, const char* item) {
  std::string menu = Line(panel, element) + "/CtxMenu";
  return "press " + menu + "\npress \"" + menu + "/" + item + "\"\n";
}

struct AxesByHand : Offered, Scenario {
  AxesByHand() {
    Play("start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 10\"\nstart Point \"10 20 30\"\nview corner");
  }

  QORIMf3DAxisSystem_var First() {
    QORListValQORIMf3DAxisSystem_var systems;
    QORIMf3DAxisSystemManager_var(model.container)->GetAxisSystems(systems);
    return systems.Size() ? systems[1] : nullptr;
  }

  int CountFeatures() const { return model.container->ListMembers("QORISpecObject").Size(); }

  // Of the first one, or of any.
  std::string Types(QORIMf3DAxisSystem_var system = nullptr) {
    if (!system) system = First();
    int type = 0;
    system->GetOriginType(type);
    std::string text = std::to_string(type);
    for (int axis = 1; axis <= 3; ++axis) {
      QORAxisSystemDirectionType direction{};
      system->GetAxisType(axis, direction);
      text += std::to_string(direction);
    }
    return text;
  }
};

TEST_F(AxesByHand, LeavesNothingBehindThatIsNotUsed) {
  int before = CountFeatures();
  ASSERT_EQ(Play("start Create3DAxisSystem\nclick 100 0 10\nclick 100 30 10\npress " + Creation + "Cancel"), "");
  EXPECT_EQ(CountFeatures(), before);
  EXPECT_FALSE(First());

  ASSERT_EQ(Play("start Create3DAxisSystem"), "");
  int empty = CountFeatures();
  ASSERT_EQ(Play("click 100 0 10\nline " + Line(Creation, 0) + " 0\nclick 100 0 10"), "");
  EXPECT_EQ(Read("lines " + Line(Creation, 0)), "No selection") << "picked twice, it is taken away";
  EXPECT_EQ(CountFeatures(), empty);
  ASSERT_EQ(Play("press " + Creation + "OK"), "");
  EXPECT_EQ(Types(), "1111") << "what nobody defined stays where it is";
}

TEST_F(AxesByHand, ReversesAxesByElementOrByCoordinates) {
  ASSERT_EQ(Play("start Create3DAxisSystem\nline " + Line(Creation, 3) + " 0"), "");
  EXPECT_EQ(Read("sensitive " + Creation + "Reverse#3"), "0");
  ASSERT_EQ(Play("click 50 30 10\ncheck " + Creation + "Reverse#3"), "");
  EXPECT_EQ(Types(), "0002");
  EXPECT_EQ(Read("axes Part\\AxisSystem.1"), "0 0 10 1 0 0 0 -1 0 0 0 -1");
  ASSERT_EQ(Play("check " + Creation + "Reverse#3 0"), "");
  EXPECT_EQ(Types(), "0000");
  ASSERT_EQ(Play(Choose(Creation, 3, "Coordinates") + "check " + Creation + "Reverse#3"), "");
  EXPECT_EQ(Types(), "0001");
  EXPECT_EQ(Read("axes Part\\AxisSystem.1"), "0 0 10 1 0 0 0 -1 0 0 0 -1");
  ASSERT_EQ(Play("line " + Line(Creation, 3) + " 0\nclick 50 30 10"), "");
  EXPECT_EQ(Read("axes Part\\AxisSystem.1"), "0 0 10 1 0 0 0 1 0 0 0 1");
  EXPECT_EQ(Read("panel " + Creation + "Reverse#3"), "0") << "the coordinates were reversed, not this element";
  ASSERT_EQ(Play(Choose(Creation, 3, "No selection")), "");
  EXPECT_EQ(Read("sensitive " + Creation + "Reverse#3"), "0");
}

TEST_F(AxesByHand, FollowsTheCompassOnAFace) {
  ASSERT_EQ(Play("start Create3DAxisSystem\nclick Part\\PartBody\\Point.1\ndrag corner -56 -56 to 20 20 10"), "");
  EXPECT_EQ(Types(), "1111");
  EXPECT_EQ(Read("lines " + Line(Creation, 0)), "Coordinates");
  ASSERT_EQ(Play("expect axes Part\\AxisSystem.1 \"20 20 10 1 0 0 0 1 0 0 0 1\"\nmanipulate Compass -5 0 15\n"
                 "expect axes Part\\AxisSystem.1 \"15 20 25 1 0 0 0 1 0 0 0 1\"\npress " +
                 Creation +
                 "Cancel\n"
                 "manipulate Compass 0 0 15"),
            "");
  EXPECT_EQ(Read("frame"), "0 0 0 1 0 0 0 1 0 0 0 1");
}

// A selected axis system is the model of the new one.
TEST_F(AxesByHand, CopiesTheSelectedOne) {
  ASSERT_EQ(Play("start Create3DAxisSystem\nclick 100 0 10\npress " + Creation +
                 "OK\nselect Part\\AxisSystem.1\n"
                 "start Create3DAxisSystem"),
            "");
  EXPECT_EQ(Read("lines " + Line(Creation, 0)), "Pad.1\\FeatureFVERTEX.2");
  ASSERT_EQ(Play("press " + Creation + "OK\nstart Change \"Pad.1 FirstLength 20\""), "");
  EXPECT_EQ(Read("axes Part\\AxisSystem.2"), "100 0 20 1 0 0 0 1 0 0 0 1");
}

// Whatever people do in the panel, also while they save, Cancel takes it back, and so does undo after OK.
TEST_F(AxesByHand, RandomWorkIsTakenBackWhole) {
  std::mt19937 random(19);
  auto below = [&](int count) { return int(random() % unsigned(count)); };
  auto state = [&] {
    std::string text = std::to_string(CountFeatures()) + " " + Read("frame");
    QORListValQORIMf3DAxisSystem_var systems;
    QORIMf3DAxisSystemManager_var(model.container)->GetAxisSystems(systems);
    for (const QORISpecObject_var system : systems) text += "\n" + Read("axes Part\\" + system->GetAlias().ToUtf8());
    return text;
  };
  auto act = [&](const std::string& panel) -> std::string {
    static const char* const places[] = {
        "100 0 10", "100 60 10", "50 30 10", "100 30 10", "50 60 10", "Part\\PartBody\\Point.1", "\"Part\\yz plane\""};
    int element = below(4);
    switch (below(6)) {
      case 0:
        return "line " + Line(panel, element) + " 0";
      case 1:
        return Choose(panel, element, below(2) ? "Coordinates" : "No selection");
      case 2:
        return "check " + panel + "Current " + std::to_string(below(2));
      case 3: {
        std::string button = panel + "Reverse#" + std::to_string(1 + below(3));
        return Read("sensitive " + button) == "1" ? "check " + button + " " + std::to_string(below(2)) : "";
      }
      default:
        return std::string("click ") + places[below(7)];
    }
  };

  std::vector<std::string> kept = {state()};
  std::string played;
  auto play = [&](const std::string& lines) {
    played += lines + "\n";
    ASSERT_EQ(Play(lines), "") << played;
  };
  for (int round = 0; round < 40; ++round) {
    if (kept.size() > 1 && !below(3)) {
      play("undo");
      kept.pop_back();
      ASSERT_EQ(state(), kept.back()) << played;
      continue;
    }
    bool edits = First() && below(2);
    const std::string& panel = edits ? Definition : Creation;
    play(edits ? "edit Part\\" + QORISpecObject_var(First())->GetAlias().ToUtf8() : "start Create3DAxisSystem");
    for (int step = below(6); step >= 0; --step) play(act(panel));
    if (!below(4)) {
      const std::string before = state();
      play("save Part.QORPart");
      ASSERT_EQ(state(), before) << played;
    }
    if (below(3) && Read("panel " + panel + "Direct") != "Not orthogonal") {
      play("press " + panel + "OK");
      if (state() == kept.back()) kept.clear();  // nothing tells whether there is a step to take back
      kept.push_back(state());
    } else {
      play("press " + panel + "Cancel");
      ASSERT_EQ(state(), kept.back()) << played;
    }
  }
}
