// Edges in situations where shapes touch, stand in each other, or have holes at their feet. What a rounding or a cut
// takes or adds was worked out by hand: a cross section along the edge, without what lies beyond other shapes.
#include "NumKit/QORMathPlane.h"
#include "geometry/QORCell.h"
#include "geometry/QORPlane.h"
#include "neighbours/testing/Scenario.h"

namespace {
struct Situation {
  const char *what, *shapes, *edges;
  double size, rounded, cut;
};

// On a plate of 120 × 80 × 10.
constexpr Situation situations[] = {
    {"the rim of a boss that touches a wall of equal height", R"(
start Sketch "XY rectangle 0 70 120 80"
start Pad "Sketch.2 30"
start Sketch "XY circle 60 60 10"
start Pad "Sketch.3 30"
)",
     "Pad.3:Top/r1", 1, -13.1826, -30.3687},
    {"the edge of that wall", R"(
start Sketch "XY rectangle 0 70 120 80"
start Pad "Sketch.2 30"
start Sketch "XY circle 60 60 10"
start Pad "Sketch.3 30"
)",
     "Pad.2:Top/r1", 1, -25.7522, -60},
    {"the rim of a boss that touches a higher wall", R"(
start Sketch "XY rectangle 0 70 120 80"
start Pad "Sketch.2 30"
start Sketch "XY circle 60 60 10"
start Pad "Sketch.3 20"
)",
     "Pad.3:Top/r1", 1, -13.1826, -30.3687},
    {"the rim of a bore that touches a groove, which has taken a part of that", R"(
start Sketch "XY circle 40 40 15 circle 40 40 10"
start Pocket "Sketch.2 10 -6"
start Sketch "XY circle 60 40 5"
start Pocket "Sketch.3 10"
)",
     "Pocket.2:r1/Pad.1:Top", 0.5, -1.6331, -3.7945},
    {"the rim of a boss with a notch, narrower than the cutter reaches beyond the edge, and a bore beside it", R"(
start Sketch "XY circle 60 40 30"
start Pad "Sketch.2 30"
start Sketch "XY circle 90 40 2.5 circle 60 66.5 3"
start Pocket "Sketch.3 40"
)",
     "Pad.2:Top/r1", 1, -39.0519, -90.5090},
    {"the rim of a pin in the corner of two walls of equal height", R"(
start Sketch "XY rectangle 0 0 120 80 rectangle 3 3 117 77"
start Pad "Sketch.2 30"
start Sketch "XY circle 8 8 5"
start Pad "Sketch.3 30"
)",
     "Pad.3:Top/r1", 1, -6.4407, -14.6608},
    {"the rims of a closed wall with round corners, by half its width", R"(
start Sketch "XY line 28 10 92 10 arc 92 18 8 270 360 line 100 18 100 62 arc 92 62 8 0 90 line 92 70 28 70 arc 28 62 8 90 180 line 20 62 20 18 arc 28 18 8 180 270"
start Pad "Sketch.2 30"
start Sketch "XY line 28 13 92 13 arc 92 18 5 270 360 line 97 18 97 62 arc 92 62 5 0 90 line 92 67 28 67 arc 28 62 5 90 180 line 23 62 23 18 arc 28 18 5 180 270"
start Pocket "Sketch.3 30 -10"
)",
     "Pad.2:Top/r1 Pad.2:Top/Pocket.1:r1", 1.5, -248.0332, -577.8916},
    {"the rim of one of two bosses that touch", R"(
start Sketch "XY circle 40 40 10"
start Pad "Sketch.2 30"
start Sketch "XY circle 60 40 10"
start Pad "Sketch.3 30"
)",
     "Pad.2:Top/r1", 1, -13.1826, -30.3687},
    {"the foot of a hub that bores touch", R"(
start Sketch "XY circle 60 40 12"
start Pad "Sketch.2 30"
start Sketch "XY circle 60 54 2 circle 60 26 2"
start Pocket "Sketch.3 10"
)",
     "Pad.1:Top/Pad.2:r1", 3, 144.2134, 341.2068},
    {"the foot of a hub that would cover bores", R"(
start Sketch "XY circle 60 40 12"
start Pad "Sketch.2 30"
start Sketch "XY circle 60 56 2 circle 60 24 2"
start Pocket "Sketch.3 10"
)",
     "Pad.1:Top/Pad.2:r1", 5, 437.1517, 1046.915},
    {"the feet of a low and a high boss that stand in each other, and of one at the side of the plate", R"(
start Sketch "XY circle 60 40 12"
start Pad "Sketch.2 15"
start Fillet "Pad.2:Top/r1 1"
start Sketch "XY circle 68 45 8"
start Pad "Sketch.3 30"
start Sketch "XY circle 30 75 5"
start Pad "Sketch.4 30"
)",
     "Pad.1:Top/Pad.2:r1 Pad.1:Top/Pad.3:r1 Pad.1:Top/Pad.4:r1", 3, 229.0999, 545.5388},
    {"the rim of one of two bosses that overlap", R"(
start Sketch "XY circle 40 40 10"
start Pad "Sketch.2 30"
start Sketch "XY circle 55 40 12"
start Pad "Sketch.3 30"
)",
     "Pad.2:Top/r1", 1, -9.3030, -21.4257},
    {"the rims of both, when they are equal", R"(
start Sketch "XY circle 50 40 8"
start Pad "Sketch.2 30"
start Sketch "XY circle 64 40 8"
start Pad "Sketch.3 30"
)",
     "Pad.2:Top/r1 Pad.3:Top/r1", 2, -71.9920, -167.5080},
    {"the rim of the other one, after that was rounded", R"(
start Sketch "XY circle 40 40 10"
start Pad "Sketch.2 30"
start Sketch "XY circle 55 40 12"
start Pad "Sketch.3 30"
start Fillet "Pad.2:Top/r1 1"
)",
     "Pad.3:Top/r1", 2, -48.3706, -110.1514},
    {"the rim of a small boss at the edge of a large one, which was cut before", R"(
start Sketch "XY circle 40 40 5"
start Pad "Sketch.2 30"
start Sketch "XY circle 57 40 20"
start Pad "Sketch.3 30"
start Chamfer "Pad.3:Top/r1 2"
)",
     "Pad.2:Top/r1", 3, -21.5742, -41.4861},
    {"the rim of a boss at the edge of a block, which was rounded before", R"(
start Sketch "XY rectangle 20 20 50 50"
start Pad "Sketch.2 30"
start Sketch "XY circle 50 35 10"
start Pad "Sketch.3 30"
start Fillet "Pad.2:Top/r2 1"
)",
     "Pad.3:Top/r1", 2, -26.2703, -59.4061},
    {"the lower edges of bosses that reach less far beyond the plate than is taken", R"(
start Sketch "XY circle 3 59 4"
start Pad "Sketch.2 30"
start Sketch "XY circle 90 2 3"
start Pad "Sketch.3 30"
)",
     "Pad.2:Bottom/r1 Pad.3:Bottom/r1", 2, -6.1696, -10.8455},
    {"the lower edge of a hub at the corner of the plate, into its bore", R"(
start Sketch "XY circle 0 0 8"
start Pad "Sketch.2 30"
start Sketch "XY circle 0 0 4"
start Pocket "Sketch.3 30"
)",
     "Pad.2:Bottom/r1", 5, -173.4287, -364.4247},
    {"the same where its middle lies on one side of the plate", R"(
start Sketch "XY circle 120 10 12"
start Pad "Sketch.2 30"
)",
     "Pad.2:Bottom/r1", 5, -206.1740, -443.7301},
    {"the lower edges of overlapping bosses that meet close to the side of the plate", R"(
start Sketch "XY circle 120 38 5"
start Pad "Sketch.2 30"
start Sketch "XY circle 109 30 12"
start Pad "Sketch.3 30"
)",
     "Pad.2:Bottom/r1 Pad.3:Bottom/r1", 1, -4.7500, -10.7210},
    {"the lower edges of overlapping bosses, and that of the plate on both sides of them", R"(
start Sketch "XY circle 65 0 10"
start Pad "Sketch.2 30"
start Sketch "XY circle 57 0 5"
start Pad "Sketch.3 30"
)",
     "Pad.2:Bottom/r1 Pad.3:Bottom/r1 Pad.1:Bottom/r1", 2, -112.3532, -262.3574},
    {"the lower edges of a boss that reaches little beyond the plate, and of that plate, with a bore near by", R"(
start Sketch "XY circle 60 70 12"
start Pad "Sketch.2 30"
start Sketch "XY circle 30 74 4"
start Pocket "Sketch.3 10"
)",
     "Pad.2:Bottom/r1 Pad.1:Bottom/r3", 3, -233.1970, -542.2621},
    {"the feet of a wall, of a block at that wall, and of a boss close to both", R"(
start Sketch "XY rectangle 0 70 120 80"
start Pad "Sketch.2 30"
start Sketch "XY rectangle 40 55 60 75"
start Pad "Sketch.3 30"
start Sketch "XY circle 68 68 7"
start Pad "Sketch.4 30"
)",
     "Pad.1:Top/Pad.2:r1 Pad.1:Top/Pad.3:r4 Pad.1:Top/Pad.3:r1 Pad.1:Top/Pad.3:r2 Pad.1:Top/Pad.4:r1", 2, 136.6770,
     314.0521},
    {"the feet of two walls, and of a boss in their corner that leaves less room than is added", R"(
start Sketch "XY rectangle 0 75 120 80"
start Pad "Sketch.2 30"
start Sketch "XY rectangle 115 0 120 80"
start Pad "Sketch.3 30"
start Sketch "XY circle 100 70 14"
start Pad "Sketch.4 40"
)",
     "Pad.1:Top/Pad.2:r1 Pad.1:Top/Pad.3:r4 Pad.1:Top/Pad.4:r1", 2.5, 280.0860, 636.5962},
    {"the feet of a wall, of a block at it, and of a boss round the corner of that, which is smaller than what is "
     "added",
     R"(
start Sketch "XY rectangle 115 0 120 80"
start Pad "Sketch.2 30"
start Sketch "XY rectangle 110 30 120 60"
start Pad "Sketch.3 40"
start Sketch "XY circle 110 30 4"
start Pad "Sketch.4 30"
)",
     "Pad.1:Top/Pad.2:r4 Pad.1:Top/Pad.3:r1 Pad.1:Top/Pad.3:r3 Pad.1:Top/Pad.3:r4 Pad.1:Top/Pad.4:r1", 4.5, 423.7580,
     973.6930},
    {"the feet of a block and of a boss, beside which a corner of the block just shows", R"(
start Sketch "XY rectangle 20 0 50 10"
start Pad "Sketch.2 30"
start Sketch "XY circle 40 20 14"
start Pad "Sketch.3 30"
)",
     "Pad.1:Top/Pad.2:r2 Pad.1:Top/Pad.2:r3 Pad.1:Top/Pad.2:r4 Pad.1:Top/Pad.3:r1", 0.5, 5.1830, 12.0800},
    {"the feet in a pocket with an arc that bends at one end, where it would come out of the next wall again", R"(
start Sketch "XY line 20 20 60 20 line 60 20 60 35 arc 50 35 10 0 60 line 55 43.660254 20 43.660254 line 20 43.660254 20 20"
start Pocket "Sketch.2 10 -5"
)",
     "Pocket.1:r1/Pocket.1:Bottom Pocket.1:r2/Pocket.1:Bottom Pocket.1:r3/Pocket.1:Bottom Pocket.1:r4/Pocket.1:Bottom "
     "Pocket.1:r5/Pocket.1:Bottom",
     3, 229.9366, 524.4711},
    {"the feet of a wall, one of which ends at a slope", R"(
start Sketch "XY rectangle 0 50 120 80"
start Pad "Sketch.2 40"
start Sketch "XY rectangle 50 30 90 50"
start Pad "Sketch.3 20"
start Chamfer "Pad.3:Top/Pad.3:r4 3.5"
)",
     "Pad.2:r1/Pad.3:r4 Pad.1:Top/Pad.2:r1", 4, 287.8185, 660.2812},
    {"an edge beside a thin wall, by the whole height of the plate", R"(
start Sketch "XY rectangle 0 72 100 80"
start Pad "Sketch.2 30"
)",
     "Pad.1:Top/r3", 10, -429.2037, -1000},
    {"the rim of a boss, and of a wall through it whose corners just show", R"(
start Sketch "XY circle 60 40 35"
start Pad "Sketch.2 30"
start Sketch "XY rectangle 25 33 95 36.5"
start Pad "Sketch.3 30"
)",
     "Pad.2:Top/r1 Pad.3:Top/r1 Pad.3:Top/r2 Pad.3:Top/r3 Pad.3:Top/r4", 3, -419.6207, -967.4578},
    {"the lower edges of a boss and of the plate, with a notch closer to the boss than the cutter reaches", R"(
start Sketch "XY circle 10 20 14"
start Pad "Sketch.2 30"
start Sketch "XY rectangle 0 0 10 10"
start Pocket "Sketch.3 30"
)",
     "Pad.2:Bottom/r1 Pad.1:Bottom/r4 Pad.1:Bottom/Pocket.1:r3", 1.5, -39.3552, -91.3848},
    {"the lower edges of a tray, by the whole height of its floor, which comes out at a notch", R"(
start Sketch "XY rectangle 2 2 118 78"
start Pocket "Sketch.2 10 -5"
start Sketch "XY rectangle 0 10 30 20"
start Pocket "Sketch.3 30"
)",
     "Pad.1:Bottom/Pocket.2:r1 Pad.1:Bottom/Pocket.2:r2 Pad.1:Bottom/r1 Pad.1:Bottom/r4", 5, -1221.9611, -2833.3333},
    {"the rim of a boss at the end of a block, one side of which would come out of the boss again", R"(
start Sketch "XY circle 60 40 35"
start Pad "Sketch.2 30"
start Sketch "XY rectangle 70 50 110 68"
start Pad "Sketch.3 30"
)",
     "Pad.2:Top/r1", 3, -372.9381, -858.8533},
    {"the rim of a boss at the tip of a block, whose sides would come out of the boss again", R"(
start Sketch "XY line 30 36 60 28 line 60 28 90 36 line 90 36 90 70 line 90 70 30 70 line 30 70 30 36"
start Pad "Sketch.2 30"
start Sketch "XY circle 60 40 14"
start Pad "Sketch.3 30"
)",
     "Pad.3:Top/r1", 4, -64.2395, -122.3929},
    {"the lower edges of a plate and of bosses at its corners, where a cut just reaches a side of the plate", R"(
start Sketch "XY circle 108 10 14"
start Pad "Sketch.2 30"
start Sketch "XY circle 12 12 14"
start Pad "Sketch.3 30"
)",
     "Pad.2:Bottom/r1 Pad.3:Bottom/r1 Pad.1:Bottom/r1", 2, -127.8306, -293.1569},
    {"the lower edges of the plate and of two overlapping bosses that hide its corner", R"(
start Sketch "XY circle 118 10 12"
start Pad "Sketch.2 30"
start Sketch "XY circle 110 20 12"
start Pad "Sketch.3 30"
)",
     "Pad.2:Bottom/r1 Pad.3:Bottom/r1 Pad.1:Bottom/r1 Pad.1:Bottom/r2", 4, -720.8603, -1675.0162},
    {"the lower edge of a boss that hides the corner of the plate, with the line where its wall begins beside that", R"(
start Sketch "XY circle 107 4 14"
start Pad "Sketch.2 30"
)",
     "Pad.2:Bottom/r1", 4, -129.3718, -277.3483},
    {"the rim of a bore of which a wall leaves less than is taken", R"(
start Sketch "XY circle 60 40 7"
start Pocket "Sketch.2 10"
start Sketch "XY rectangle 40 30 80 45"
start Pad "Sketch.3 10"
)",
     "Pad.1:Top/Pocket.1:r1", 2.5, -17.1685, -42.9344},
    {"the rims of a hollow plate and of its bores, by its whole height", R"(
start Sketch "XY rectangle 5 5 115 75"
start Pocket "Sketch.2 5"
start Sketch "XY circle 10 60 7 circle 60 40 2 rectangle -10 -10 10 10"
start Pocket "Sketch.3 10"
)",
     "Pad.1:Top/Pocket.2:r1 Pad.1:Top/Pocket.2:r2 Pad.1:Top/r4 Pad.1:Top/Pocket.2:r4 Pad.1:Top/Pocket.2:r5", 5,
     -829.6870, -1943.0789},
    {"the lower edge of a boss that reaches beyond two sides of the plate by as much as is taken", R"(
start Sketch "XY circle 17 17 20"
start Pad "Sketch.2 30"
)",
     "Pad.2:Bottom/r1", 3, -73.5670, -155.7781},
    {"the lower edges of a boss and of the plate on one side of it, which goes on in the same line on the other side",
     R"(
start Sketch "XY circle 120 4 6"
start Pad "Sketch.2 30"
start Sketch "XY rectangle 120 0 150 80"
start Pad "Sketch.3 10"
)",
     "Pad.2:Bottom/r1 Pad.1:Bottom/r1", 3, -240.2448, -556.7138},
    {"the feet of a block with a sharp corner, and of a boss that touches them", R"(
start Sketch "XY line 40 40 70 30 line 70 30 70 50 line 70 50 40 40"
start Pad "Sketch.2 30"
start Sketch "XY circle 60 25 5"
start Pad "Sketch.3 30"
)",
     "Pad.1:Top/Pad.2:r1 Pad.1:Top/Pad.2:r2 Pad.1:Top/Pad.2:r3 Pad.1:Top/Pad.3:r1", 2, 105.1693, 251.8857},
    {"the feet of a wall and of a block whose round corner just touches it", R"(
start Sketch "XY rectangle 5 4 56 36"
start Pocket "Sketch.2 20 -2"
start Sketch "XY line 9 16 20 16 arc 20 18 2 270 360 line 22 18 22 34 arc 20 34 2 0 90 line 20 36 9 36 arc 9 34 2 90 180 line 7 34 7 18 arc 9 18 2 180 270"
start Pad "Sketch.3 10"
)",
     "Pocket.1:Bottom/Pocket.1:r3 Pocket.1:Bottom/Pad.2:r4", 3, 173.3638, 393.9624}};

struct Rounded : Scenario {
  void TestBody() override {}

  // What this fillet adds to a plate of 120 × 80 × 10 with these shapes.
  double Added(const std::string& shapes, const std::string& fillet) {
    EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 120 80\"\nstart Pad \"Sketch.1 10\"" + shapes), "");
    const double before = Volume();
    EXPECT_EQ(Play("start Fillet \"" + fillet + "\"\nexpect panel"), "");
    return Volume() - before;
  }
};
}  // namespace

TEST(Roundings, TakeOrAddWhatTheEdgesSay) {
  for (auto& [what, shapes, edges, size, rounded, cut] : situations) {
    SCOPED_TRACE(what);
    Rounded part;
    EXPECT_EQ(part.Play("start Sketch \"XY rectangle 0 0 120 80\"\nstart Pad \"Sketch.1 10\"" + std::string(shapes)),
              "");
    const double before = part.Volume();
    for (auto& [startUp, change] : {std::pair("Fillet", rounded), std::pair("Chamfer", cut)}) {
      std::ostringstream line;
      line << "start " << startUp << " \"" << edges << " " << size << "\"\nexpect panel";
      EXPECT_EQ(part.Play(line.str()), "");
      EXPECT_NEAR((part.Volume() - before) / change, 1, 1e-3) << startUp;
      EXPECT_EQ(part.Play("undo"), "");
    }
  }
}

// The edge of the plate goes on over the foot of a wall with a round corner, which fades out there. What stays is all
// that a ball reaches from within.
TEST(Roundings, GoOnOverFeetThatFadeOut) {
  EXPECT_NEAR(Rounded().Added(R"(
start Sketch "XY rectangle 0 0 100 80"
start Pad "Sketch.2 30"
start Fillet "Pad.2:r1/r2 10"
)",
                              "Pad.1:Top/Pad.2:r2 Pad.1:Top/r1 1"),
              12.583, 0.01);
}

// The feet of a wall lead the edges of the plate smoothly into those that run up the wall.
TEST(Roundings, StayAtWhatIsSelected) {
  EXPECT_NEAR(Rounded().Added(R"(
start Sketch "XY rectangle 0 30 120 40"
start Pad "Sketch.2 30"
)",
                              "Pad.1:Top/Pad.2:r1 Pad.1:Top/Pad.2:r3 Pad.1:Top/r1 Pad.1:Top/r2 Pad.1:Top/r3 "
                              "Pad.1:Top/r4 1"),
              -29.65, 0.5);
}

// The kernel would merge the parts of such a cutter for ever.
TEST(Roundings, EndWhereCutsJustTouch) {
  EXPECT_NEAR(Rounded().Added(R"(
start Sketch "XY circle 50 40 6"
start Pad "Sketch.2 30"
start Sketch "XY circle 56 40 6"
start Pad "Sketch.3 30"
)",
                              "Pad.2:Top/r1 Pad.3:Top/r1 3"),
              -89.4, 0.5);
}

// The kernel moves a corner of the body while it searches.
TEST(Roundings, SpoilNothingWhenTakenBack) {
  Rounded part;
  EXPECT_EQ(part.Play(R"(
start Sketch "XY circle 50 40 50"
start Pad "Sketch.1 20"
start Sketch "XY circle 70 30 12"
start Pad "Sketch.2 30"
start Sketch "XY circle 80 40 12"
start Pad "Sketch.3 30"
start Sketch "XY circle 40 30 14"
start Pad "Sketch.4 50"
start Sketch "XY rectangle 0 30 100 35"
start Pad "Sketch.5 40"
)"),
            "");
  const std::string foot = "start Fillet \"Pad.1:Top/Pad.4:r1 5\"\nexpect panel";
  EXPECT_EQ(part.Play(foot), "");
  const double volume = part.Volume();
  EXPECT_EQ(part.Play("undo\nstart Fillet \"Pad.1:Top/Pad.4:r1 Pad.5:Top/Pad.4:r1 4\"\nexpect panel\nundo"), "");
  EXPECT_EQ(part.Play(foot), "");
  EXPECT_NEAR(part.Volume(), volume, 1e-3);
}

// Also where cutters meet, or end at a round wall.
TEST(Roundings, LeaveFacesWhole) {
  constexpr struct {
    const char *what, *shapes, *edges;
    int more;  // faces
  } cases[] = {{"the lower edges of a disc and of a boss that stands out of it", R"(
start Sketch "XY circle 50 50 50"
start Pad "Sketch.1 20"
start Sketch "XY circle 40 0 14"
start Pad "Sketch.2 40"
)",
                "Pad.1:Bottom/r1 Pad.2:Bottom/r1", 2},
               {"an edge that ends at a hub", R"(
start Sketch "XY rectangle 0 0 100 80"
start Pad "Sketch.1 20"
start Sketch "XY circle 100 50 6"
start Pad "Sketch.2 25"
start Sketch "XY circle 100 50 2"
start Pocket "Sketch.3 30"
)",
                "Pad.1:Bottom/r2", 2}};

  for (auto& [what, shapes, edges, more] : cases) {
    SCOPED_TRACE(what);
    Rounded part;
    EXPECT_EQ(part.Play(shapes), "");
    const auto count = [&] { return part.Face()->GetMainToolBody()->cells(2).Size(); };
    const int before = count();
    EXPECT_EQ(part.Play("start Chamfer \"" + std::string(edges) + " 4\"\nexpect panel"), "");
    EXPECT_EQ(count() - before, more);
  }
}

// What is drawn on a cut keeps its place by the plane of that, whatever is cut together with it. Only where a bore lies
// beside the edge is the axis another one, as it was in parts that were saved.
TEST(Roundings, PutFlatCutsInTheirPlanes) {
  const std::string bosses = R"(
start Sketch "XY circle 30 0 8"
start Pad "Sketch.2 30"
start Sketch "XY circle 40 0 5"
start Pad "Sketch.3 30"
)",
                    bore = R"(
start Sketch "XY circle 10 10 9.5"
start Pocket "Sketch.2 30"
)";
  const std::tuple<std::string, std::string, QORMathVector> cases[] = {
      {bosses, "", {1, 0, 0}},
      {bosses, " Pad.2:Bottom/r1 Pad.3:Bottom/r1", {1, 0, 0}},
      {bore, "", {0, -M_SQRT1_2, M_SQRT1_2}}};
  const QORMathVector outwards(0, -1, -1);
  for (auto& [shapes, others, axis] : cases) {
    SCOPED_TRACE(shapes);
    Rounded part;
    EXPECT_EQ(part.Play("start Sketch \"XY rectangle 0 0 100 80\"\nstart Pad \"Sketch.1 20\"\n" + shapes +
                        "\nstart Chamfer \"Pad.1:Bottom/r1" + others + " 1\"\nexpect panel"),
              "");
    int found = 0;
    for (const QORCell_var& face : part.Face()->GetMainToolBody()->cells(2)) {
      const QORPlane_var surface = face->geometry();
      const QORMathPlane plane = surface ? surface->GetMathPlane() : QORMathPlane();
      const double towards = plane.GetNormal() * outwards;
      if (std::abs(towards) < 1.1) continue;
      ++found;
      EXPECT_LT((plane.GetOrigin() - QORMathPoint(0, 0.5, 0.5)).Norm(), 1e-6);
      EXPECT_GT((towards > 0 ? plane.GetFirstDirection() : plane.GetSecondDirection()) * axis, 1 - 1e-6);
    }
    EXPECT_GT(found, 0);
  }
}
