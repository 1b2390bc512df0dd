// Freedoms as engineers count them by hand: what a mechanism has in general, wherever it stands.
#include "neighbours/kinematics/freedoms.h"

#include <gtest/gtest.h>

using kinematics::CountFreedoms, kinematics::Freedoms, kinematics::JointFrame;

static constexpr int Ground = -1;

static JointFrame Pin(int first, int second, double x, double y) {
  return {QORSiKiRevolute, first, second, {x, y, 0, 0, 0, 1}, {}};
}

static JointFrame Slide(int first, int second, double x, double y) {
  return {QORSiKiPrismatic, first, second, {x, y, 0, 1, 0, 0}, {}};
}

static JointFrame Driven(JointFrame joint) {
  joint.commands = {joint.type == QORSiKiPrismatic ? QORSiKiLength : QORSiKiAngle};
  return joint;
}

static JointFrame Axle(int first, int second, double x, double y, double z, bool alongX) {
  return {QORSiKiRevolute, first, second, {x, y, z, alongX ? 1.0 : 0.0, alongX ? 0.0 : 1.0, 0}, {}};
}

TEST(Freedoms, CountAsInGeneral) {
  struct Case {
    const char* name;
    int bodies;
    std::vector<JointFrame> joints;
    int open, openWithCommands, redundant;
  };

  const Case cases[] = {
      {"four bars",
       3,
       {Driven(Pin(Ground, 0, 0, 0)), Pin(0, 1, 20, 80), Pin(1, 2, 110, 90), Pin(2, Ground, 100, 0)},
       1,
       0,
       3},
      {"parallel bars, folded flat",
       3,
       {Driven(Pin(Ground, 0, 0, 0)), Pin(0, 1, 80, 0), Pin(1, 2, 180, 0), Pin(2, Ground, 100, 0)},
       1,
       0,
       3},
      {"kite, folded flat",
       3,
       {Driven(Pin(Ground, 0, 0, 0)), Pin(0, 1, 100, 0), Pin(1, 2, 20, 0), Pin(2, Ground, 100, 0)},
       1,
       0,
       3},
      {"stretched crank, driven by its slide",
       3,
       {Pin(Ground, 0, 0, 0), Pin(0, 1, 100, 0), Pin(1, 2, 350, 0), Driven(Slide(2, Ground, 350, 0))},
       1,
       0,
       3},
      {"ring of six bars in one line",
       5,
       {Driven(Pin(Ground, 0, 0, 0)), Driven(Pin(0, 1, 100, 0)), Pin(1, 2, 180, 0), Pin(2, 3, 300, 0),
        Pin(3, 4, 200, 0), Pin(4, Ground, 100, 0)},
       3,
       1,
       3},
      {"wheels on a rod, which only equal cranks let turn",
       4,
       {Driven(Pin(Ground, 0, 0, 0)), Pin(Ground, 1, 200, 0), Pin(Ground, 2, 400, 0), Pin(0, 3, 36, 48),
        Pin(1, 3, 236, 48), Pin(2, 3, 436, 48)},
       1,
       0,
       7},
      {"the same, all pins in one line",
       4,
       {Driven(Pin(Ground, 0, 0, 0)), Pin(Ground, 1, 200, 0), Pin(Ground, 2, 400, 0), Pin(0, 3, 60, 0),
        Pin(1, 3, 260, 0), Pin(2, 3, 460, 0)},
       1,
       0,
       7},
      {"wheels on a rod, one crank longer",
       4,
       {Pin(Ground, 0, 0, 0), Pin(Ground, 1, 200, 0), Pin(Ground, 2, 400, 0), Pin(0, 3, 36, 48), Pin(1, 3, 236, 48),
        Pin(2, 3, 400, 60)},
       0,
       0,
       6},
      {"two bars between fixed pins, in one line",
       2,
       {Pin(Ground, 0, 0, 0), Pin(0, 1, 50, 0), Pin(1, Ground, 120, 0)},
       0,
       0,
       3},
      {"such bars on both sides of a machine",
       4,
       {Pin(Ground, 0, 0, 0), Pin(0, 1, 50, 0), Pin(1, Ground, 120, 0), Pin(Ground, 2, 0, 90), Pin(2, 3, 50, 90),
        Pin(3, Ground, 120, 90)},
       0,
       0,
       6},
      {"two kites, folded flat",
       6,
       {Driven(Pin(Ground, 0, 0, 0)), Pin(0, 1, 100, 0), Pin(1, 2, 20, 0), Pin(2, Ground, 100, 0),
        Driven(Pin(Ground, 3, 0, 500)), Pin(3, 4, 100, 500), Pin(4, 5, 20, 500), Pin(5, Ground, 100, 500)},
       2,
       0,
       6},
      {"plate on two pairs of hinged flaps, stretched",
       5,
       {Driven(Axle(Ground, 0, 0, 0, 0, false)), Axle(0, 1, 0, 0, 50, false), Axle(1, 4, 0, 0, 100, false),
        Axle(Ground, 2, 100, 100, 0, true), Axle(2, 3, 100, 100, 50, true), Axle(3, 4, 100, 100, 100, true)},
       1,
       0,
       1},
  };
  for (const Case& one : cases) {
    const Freedoms free = CountFreedoms(one.bodies, one.joints, false),
                   driven = CountFreedoms(one.bodies, one.joints, true);
    EXPECT_EQ(free.open, one.open) << one.name;
    EXPECT_EQ(driven.open, one.openWithCommands) << one.name;
    EXPECT_EQ(free.redundant, one.redundant) << one.name;
    EXPECT_EQ(driven.redundant, one.redundant) << one.name;
  }
}
