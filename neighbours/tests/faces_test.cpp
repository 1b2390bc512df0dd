// Whichever flat face people pick, a sketch on it begins in its middle, pads grow out of the material and pockets go
// into it: those made there, and those that are pasted or dragged there.
#include <cmath>
#include <random>
#include <set>

#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "geometry/QORFace.h"
#include "neighbours/testing/Scenario.h"

static constexpr char plate[] = "start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 20\"";

struct PickedFace {
  const char *name, *solid, *changes, *view, *place, *middle;
  double radius = 3, hole = 0;  // of what is drawn around the middle, and of what is missing there
};

static const PickedFace faces[] = {
    {"top", plate, "", "top", "90 50 20", "50 30 20"},
    {"bottom", plate, "", "bottom", "90 50 0", "50 30 0"},
    {"front", plate, "", "front", "90 0 15", "50 0 10"},
    {"back", plate, "", "back", "90 60 15", "50 60 10"},
    {"left", plate, "", "left", "0 50 15", "0 30 10"},
    {"right", plate, "", "right", "100 50 15", "100 30 10"},
    {"chamfer", plate, "start Chamfer \"Pad.1:Top/r3 10\"", "0 -1 -1", "80 55 15", "50 55 15"},
    {"floor of a pocket", plate, "start Sketch \"Pad.1:Top rectangle -20 -10 20 10\"\nstart Pocket \"Sketch.3 0 10\"",
     "top", "60 35 10", "50 30 10"},
    {"wall of a pocket", plate, "start Sketch \"Pad.1:Top rectangle -20 -10 20 10\"\nstart Pocket \"Sketch.3 0 10\"",
     "1 0 -1", "70 35 16", "70 30 15"},
    {"what a removed body left", plate,
     "start DefineFeature\nstart Sketch \"XY rectangle 60 10 100 50\"\nstart Pad \"Sketch.3 5\"\n"
     "select Block\\PartBody\nstart SetCurrentFeatureCSO\nstart BooleanOperation \"MechanicalTool.2 Remove\"",
     "bottom", "70 40 5", "80 30 5"},
    {"smaller piece of a cut top", plate, "start Sketch \"XY rectangle 40 -10 50 70\"\nstart Pocket \"Sketch.3 30\"",
     "top", "30 50 20", "20 30 20"},
    {"larger piece of a cut top", plate, "start Sketch \"XY rectangle 40 -10 50 70\"\nstart Pocket \"Sketch.3 30\"",
     "top", "90 50 20", "75 30 20"},
    {"angle",
     "start Sketch \"XY line 0 0 100 0 line 100 0 100 40 line 100 40 70 40 line 70 40 70 60 line 70 60 0 60 "
     "line 0 60 0 0\"\nstart Pad \"Sketch.1 20\"",
     "", "top", "60 50 20", "50 30 20"},
    {"ring", "start Sketch \"XY circle 50 30 30 circle 50 30 10\"\nstart Pad \"Sketch.1 20\"", "", "top", "70 30 20",
     "50 30 20", 15, 10},
};

// From the coordinates of two corners, or of a single point.
static QORMathPoint MiddleOfBox(const std::string& text) {
  std::istringstream numbers(text);
  double low[3], high[3];
  for (double& number : low) numbers >> number;
  std::copy(low, low + 3, high);
  for (double& number : high)
    if (double read; numbers >> read) number = read;
  return {(low[0] + high[0]) / 2, (low[1] + high[1]) / 2, (low[2] + high[2]) / 2};
}

TEST_F(Scenario, ShapesStandOnAnyFaceAlike) {
  for (const PickedFace& face : faces) {
    SCOPED_TRACE(face.name);
    auto play = [&](const std::string& lines) { EXPECT_EQ(Play(lines), ""); };
    auto volume = [&] { return std::stod(Read("volume")); };
    std::string radius = std::to_string(face.radius), pick = std::string("click ") + face.place + "\n";
    double disc = M_PI * face.radius * face.radius, cut = disc - M_PI * face.hole * face.hole;

    play("new QORPart Block.QORPart\n" + std::string(face.solid) + "\nstart Sketch \"XY circle 50 -90 " + radius +
         "\"\nstart Pocket \"Sketch.2 2\"\n" + face.changes + "\nview " + face.view + "\n" + pick +
         "start Sketch\nset Sketch/Drawn \"circle 0 0 " + radius + "\"\npress Sketch/OK");
    double before = volume();
    std::string sketch =
        *face.changes && std::string(face.changes).find("Sketch.3") != std::string::npos ? "Sketch.4" : "Sketch.3";
    EXPECT_LT(MiddleOfBox(Read("box Block\\PartBody\\" + sketch)).DistanceTo(MiddleOfBox(face.middle)), 1e-4);
    play("select Block\\PartBody\\" + sketch + "\nstart Pad\nset Pad/FirstLength 2\npress Pad/OK");
    EXPECT_NEAR(volume() - before, 2 * disc, 1e-4) << "a pad grows out";
    play("undo\nselect Block\\PartBody\\" + sketch + "\nstart Pocket\nset Pocket/SecondLength 2\npress Pocket/OK");
    EXPECT_NEAR(before - volume(), 2 * cut, 1e-4) << "a pocket goes in";
    play("undo\nselect Block\\PartBody\\Pocket.1\nstart Copy\n" + pick + "start Paste");
    EXPECT_NEAR(before - volume(), 2 * cut, 1e-4) << "a pasted one, too, from the middle";
    if (face.hole) continue;  // nothing is there to drop it on
    play("undo\ndrag Block\\PartBody\\Pocket.1 to " + std::string(face.middle));
    EXPECT_NEAR(before - volume(), 2 * cut, 1e-4) << "and one that is dropped there";
  }
}

// A polygon around the same place, with other corners each time, begun anywhere and drawn either way round.
static std::string DrawOutline(std::mt19937& random) {
  auto below = [&](int count) { return int(random() % unsigned(count)); };
  int count = 3 + below(5), first = below(count), way = below(2) ? 1 : count - 1;
  std::vector<std::string> corners;
  for (int i = 0; i < count; ++i) {
    double angle = 2 * M_PI * (i + 0.01 * below(80)) / count, far = 25 + below(30);
    corners.push_back(" " + std::to_string(50 + far * std::cos(angle)) + " " + std::to_string(far * std::sin(angle)));
  }
  std::string lines;
  for (int i = 0, at = first; i < count; ++i) {
    int next = (at + way) % count;
    lines += " line" + corners[std::size_t(at)] + corners[std::size_t(next)];
    at = next;
  }
  return lines;
}

TEST_F(Scenario, WhatStandsOnAFaceStaysWhenTheOutlineIsDrawnAnew) {
  std::mt19937 random(3);
  ASSERT_EQ(Play("new QORPart Block.QORPart\nstart Sketch \"XY" + DrawOutline(random) +
                 "\"\nstart Pad \"Sketch.1 10 5\"\nstart Sketch \"Pad.1:Top rectangle 1 2 4 9\"\n"
                 "start Sketch \"Pad.1:Bottom rectangle 1 2 4 9\""),
            "");
  const std::string top = "box Block\\PartBody\\Sketch.2", bottom = "box Block\\PartBody\\Sketch.3";
  std::string onTop = Read(top), below = Read(bottom);
  for (int last = 1, next = 4; next < 16; last = next++) {
    std::string outline = DrawOutline(random), number = std::to_string(next),
                plane = std::to_string(int(random() % 9)) + " " + std::to_string(int(random() % 9)) + " 0 0 0 1";
    SCOPED_TRACE(plane + outline);
    EXPECT_EQ(Play("start Plane \"" + plane + "\"\nstart Sketch \"Plane." + std::to_string(next - 3) + outline +
                   "\"\nselect Block\\PartBody\\Pad.1\\Sketch." + std::to_string(last) +
                   "\nstart Replace\nclick Block\\PartBody\\Sketch." + number +
                   "\npress ReplaceDlg_/OK\nexpect panel\nexpect " + top + " \"" + onTop + "\"\nexpect " + bottom +
                   " \"" + below + "\""),
              "");
  }
}

// Those that are there have their places in planes that follow the outline.
TEST_F(Workpiece, FacesOfEarlierDocumentsKeepTheirPlanes) {
  Feature pad = Shape("Pad", Rectangle(10, 0, 110, 60), 20);
  auto origins = [&] {
    std::set<std::string> all;
    Update();
    for (const QORFace_var face : Face()->GetMainToolBody()->cells(2)) {
      QORMathPoint origin = QORMfTopoServices::GetPlane(face).GetOrigin();
      std::ostringstream text;
      text << std::lround(origin.GetX()) << " " << std::lround(origin.GetY()) << " " << std::lround(origin.GetZ());
      all.insert(text.str());
    }
    return all;
  };
  using Origins = std::set<std::string>;
  EXPECT_EQ(origins(), (Origins{"0 0 0", "0 0 20", "10 0 0", "110 0 0", "0 60 0"}));
  pad->GetAttribute("SteadyFaces")->ClearValue();
  pad->MarkForRebuild();
  EXPECT_EQ(origins(), (Origins{"60 30 0", "60 30 20", "10 0 0", "110 0 0", "110 60 0", "10 60 0"}));
}
