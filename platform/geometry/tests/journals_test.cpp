#include <sstream>

#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPlane.h"
#include "operations.h"

namespace {
// The cells of the first body that the second one holds too, by dimension.
std::array<int, 3> Common(const QORBody_var& first, const QORBody_var& second) {
  std::array<int, 3> common{};
  for (int dimension : {0, 1, 2})
    for (auto& cell : first->cells(dimension))
      for (auto& other : second->cells(dimension)) common[dimension] += cell->GetImpl() == other->GetImpl();
  return common;
}

using Cells = std::array<int, 3>;
using Corners = std::vector<QORMathPoint>;

// A profile of several figures.
class Figures : public Operations {
 protected:
  QORBody_var Draw(const std::vector<Corners>& figures) {
    QORBody_var profile = factory->createBody();
    for (auto& corners : figures) {
      QORDomain_var wire = factory->createDomain(1);
      for (auto& edge : Polygon(corners)->cells(1)) wire->addCell(edge, 1);
      profile->addDomain(wire);
    }
    profile->complete();
    return profile;
  }
};
}  // namespace

TEST_F(Operations, EachEdgeOfAProfileMakesOneSide) {
  QORBody_var profile = Polygon({{0, 0, 0}, {4, 0, 0}, {4, 3, 0}, {0, 3, 0}});
  for (double height : {5., -5.}) {
    journal.items.clear();
    QORBody_var prism = qor::CreatePrism(factory, profile, {0, 0, height}, &journal);
    EXPECT_EQ(MadeFrom({}), "21(1) face, 21(2) face");
    for (auto& item : journal.items) {
      if (!item.before.Size()) continue;
      EXPECT_EQ(MadeFrom(item.before[1]), "21(0) face");
      QORMathBox side = item.before[1]->box();
      side.AddInside(side.GetStartPoint() + QORMathVector(0, 0, height));
      ExpectNear(item.after[1]->box().GetStartPoint(), side.GetStartPoint());
      ExpectNear(item.after[1]->box().GetEndPoint(), side.GetEndPoint());
    }
    ExpectTold(prism, {});
  }
}

TEST_F(Operations, AnOpenProfileMakesASheetWithNamedBorders) {
  QORBody_var profile = Polygon({{0, 0, 0}, {4, 0, 0}, {4, 3, 0}}, false);
  QORBody_var sheet = qor::CreatePrism(factory, profile, {0, 0, 5}, &journal);
  for (auto& edge : profile->cells(1)) EXPECT_EQ(MadeFrom(edge), "21(0) face, 21(1) edge, 21(2) edge");
  int borders = 0;
  for (auto& vertex : profile->cells(0)) borders += MadeFrom(vertex) == "21(0) edge";
  EXPECT_EQ(borders, 2);
  ExpectTold(sheet, {});
}

TEST_F(Figures, WithinOthersAreHoles) {
  auto square = [](double from, double to) {
    return Corners{{from, from, 0}, {to, from, 0}, {to, to, 0}, {from, to, 0}};
  };
  auto draw = [&](const std::vector<Corners>& loops) {
    return qor::CreatePrism(factory, Draw(loops), {0, 0, 1}, &journal);
  };
  QORBody_var prism = draw({square(2, 3), square(0, 10), square(1, 5)});
  EXPECT_EQ(prism->GetNbDomains(), 2);  // the frame and what stands in its hole
  EXPECT_EQ(prism->cells(2).Size(), 16);
  ExpectTold(prism, {});
  ExpectError<QOROperatorError>([&] { draw({square(0, 10), square(9, 12)}); });
  ExpectError<QOROperatorError>([&] { draw({{{0, 0, 0}, {4, 4, 0}, {4, 0, 0}, {0, 4, 0}}}); });
}

TEST_F(Operations, RevolutionsTellTheirFlatSides) {
  QORMathLine axis({0, 0, 0}, QORMathDirection(0, 0, 1));
  QORBody_var ring = Polygon({{2, 0, 0}, {5, 0, 0}, {5, 0, 3}, {2, 0, 3}});
  QORBody_var cone = Polygon({{0, 0, 0}, {5, 0, 0}, {0, 0, 3}});  // one edge lies on the axis

  struct Case {
    QORBody_var profile;
    double angle;
    std::string ends;
    int sides;
  };

  for (auto& [profile, angle, ends, sides] : {Case{ring, QOR2PI, "", 4}, Case{ring, -1, "21(1) face, 21(2) face", 4},
                                              Case{cone, QOR2PI, "", 2}, Case{cone, 1, "21(1) face, 21(2) face", 2}}) {
    journal.items.clear();
    QORBody_var body = qor::CreateRevolution(factory, profile, axis, angle, &journal);
    EXPECT_EQ(MadeFrom({}), ends);
    int found = 0;
    for (auto& edge : profile->cells(1)) found += MadeFrom(edge) == "21(0) face";
    EXPECT_EQ(found, sides);
    EXPECT_EQ(body->cells(2).Size(), sides + (ends.empty() ? 0 : 2));
    ExpectTold(body, {});
  }
}

TEST_F(Figures, ThatTouchAreOne) {
  Corners square{{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {0, 4, 0}};

  struct Case {
    Corners other;
    int faces;
  };

  for (auto& [other, faces] : {Case{{{4, 0, 0}, {8, 0, 0}, {8, 4, 0}, {4, 4, 0}}, 6},     // a longer one
                               Case{{{4, 1, 0}, {8, 1, 0}, {8, 3, 0}, {4, 3, 0}}, 10},    // with a lug
                               Case{{{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}}, 8}}) {  // without a corner
    journal.items.clear();
    QORBody_var prism = qor::CreatePrism(factory, Draw({square, other}), {0, 0, 1}, &journal);
    EXPECT_EQ(prism->cells(2).Size(), faces);
    ExpectTold(prism, {});
  }
}

TEST_F(Figures, OnBothSidesOfAnAxisMakeOneRing) {
  QORBody_var section =
      Draw({{{2, 0, 0}, {5, 0, 0}, {5, 0, 3}, {2, 0, 3}}, {{-2, 0, 0}, {-5, 0, 0}, {-5, 0, 3}, {-2, 0, 3}}});
  for (double angle : {QORPI, QOR2PI}) {
    journal.items.clear();
    QORBody_var ring = qor::CreateRevolution(factory, section, {{0, 0, 0}, QORMathVector(0, 0, 1)}, angle, &journal);
    EXPECT_NEAR(qor::QuickVolumeOf(ring), 63 * QORPI, 1e-6);
    ExpectTold(ring, {});
  }
}

TEST_F(Operations, CuttingLeavesTheRestAlone) {
  QORBody_var block = qor::CreateBox(factory, {0, 0, 0}, {20, 30, 40});
  QORBody_var drill = qor::CreateCylinder(factory, QORMathAxis({10, 10, -5}, QORMathI, QORMathJ, QORMathK), 3, 60);
  QORCell_var untouched = block->cells(2).Next();
  QORBody_var drilled = qor::CombineBodies(factory, qor::Combination::Remove, block, drill, &journal);
  EXPECT_EQ(Common(block, drilled), (Cells{8, 12, 4}));
  EXPECT_TRUE(factory->find(untouched->tag()) == untouched);
  EXPECT_TRUE(drilled->domain(1)->contains(untouched));
  EXPECT_EQ(journal.items.size(), 3u);
  ExpectTold(drilled, {block, drill});

  // Everywhere the way out leads out.
  auto isMaterial = [](const QORMathPoint& p) {
    auto isWithin = [](double x, double high) { return x > 0 && x < high; };
    return isWithin(p.GetX(), 20) && isWithin(p.GetY(), 30) && isWithin(p.GetZ(), 40) &&
           std::hypot(p.GetX() - 10, p.GetY() - 10) > 3;
  };
  for (QORFace_var face : drilled->cells(2)) {
    QORSurface_var surface = face->geometry();
    QORSurParam place;
    ASSERT_TRUE(surface->invert(face->centre(), place));
    QORMathVector out = -face->bounded(drilled)[1].side * 1e-3 * surface->normal(place);
    EXPECT_FALSE(isMaterial(face->centre() + out));
    EXPECT_TRUE(isMaterial(face->centre() - out));
  }
}

// The line from a wall of the drilling to the post touches a hole on its way: the kernel concludes that the wall lies
// beside the plate. Then the result was taken for uncut, and all round faces were made anew.
TEST_F(Operations, DrillingAPostInItsHoleLeavesTheRestAlone) {
  auto upright = [&](double x, double y, double radius, double height) {
    return qor::CreateCylinder(factory, QORMathAxis({x, y, 0}, QORMathI, QORMathJ, QORMathK), radius, height);
  };
  QORBody_var body = qor::CreateBox(factory, {0, 0, 0}, {60, 80, 20});
  for (const QORBody_var& hole : {upright(35, 45, 5, 20), upright(30, 60, 3, 20)})
    body = qor::CombineBodies(factory, qor::Combination::Remove, body, hole);
  for (const QORBody_var& part : {qor::CreateBox(factory, {20, 58, 25}, {40, 62, 30}), upright(30, 60, 2, 25)})
    body = qor::CombineBodies(factory, qor::Combination::Add, body, part);
  QORBody_var drill = qor::CreateCylinder(factory, QORMathAxis({30, -5, 15}, QORMathK, QORMathI, QORMathJ), 1, 90);
  EXPECT_EQ(Common(body, qor::CombineBodies(factory, qor::Combination::Remove, body, drill, &journal)),
            (Cells{19, 34, 12}));
}

TEST_F(Operations, FacesThatContinueEachOtherBecomeOne) {
  QORBody_var block = qor::CreateBox(factory, {0, 0, 0}, {20, 30, 40});
  QORBody_var step = qor::CreateBox(factory, {20, 0, 0}, {30, 30, 10});
  int tag = 0;
  {
    QORZRKJournalList own;
    QORZRKJournalList* before = QORZRKJournalList::SetJournal(&own);
    QORBody_var both = qor::CombineBodies(factory, qor::Combination::Add, block, step);
    QORZRKJournalList::SetJournal(before);
    EXPECT_EQ(both->cells(2).Size(), 8);
    journal.InsertJournal(&own);
    ExpectTold(both, {block, step});
  }
  int merged = 0;
  for (auto& item : journal.items) {
    if (item.before.Size() != 2 || !QORFace_var(item.after[1])) continue;
    ++merged;
    // The faces between the two steps can still be asked.
    for (QORFace_var face : item.before) EXPECT_GE(face->boundary().Size(), 4);
    tag = item.before[1]->tag();
  }
  EXPECT_EQ(merged, 3);
  EXPECT_TRUE(factory->find(tag));
  std::ostringstream text;
  journal.print(text, 2);
  EXPECT_NE(text.str().find("\n  23 modification : " + std::to_string(tag)), std::string::npos) << text.str();
}

// Three decimals leave the corners some ten-thousandths of a millimetre off the slanted line that they were meant for.
TEST_F(Operations, WhatWasMeantToBeFlushIs) {
  auto prism = [&](const QORBody_var& profile) { return qor::CreatePrism(factory, profile, {0, 0, 10}); };
  auto turn = [&](const QORBody_var& profile) {
    return qor::CreateRevolution(factory, profile, {{5.681, 54.824, 0}, QORMathVector(38.638, 10.352, 0)}, QOR2PI);
  };
  QORBody_var plate = prism(Polygon({{0, 0, 0}, {96.593, 25.882, 0}, {96.593, 80, 0}, {0, 80, 0}}));
  QORBody_var lug = Polygon({{48.297, 12.941, 0}, {57.956, 15.529, 0}, {63.132, -3.79, 0}, {53.473, -6.378, 0}});
  QORBody_var notch = Polygon({{28.978, 7.765, 0}, {38.637, 10.353, 0}, {33.461, 29.672, 0}, {23.802, 27.084, 0}});
  QORBody_var socket = Polygon({{5.681, 54.824, 0}, {1.54, 70.279, 0}, {39.402, 83.529, 0}, {44.319, 65.176, 0}});
  QORBody_var bore = Polygon({{5.681, 54.824, 0}, {2.834, 65.449, 0}, {40.825, 78.216, 0}, {44.319, 65.176, 0}});

  struct Case {
    qor::Combination how;
    QORBody_var body, tool;
    int faces;
  };

  for (auto& [how, body, tool, faces] :
       {Case{qor::Combination::Add, plate, prism(lug), 10}, Case{qor::Combination::Remove, plate, prism(notch), 10},
        Case{qor::Combination::Remove, turn(socket), turn(bore), 4}}) {
    journal.items.clear();
    QORBody_var result = qor::CombineBodies(factory, how, body, tool, &journal);
    EXPECT_EQ(result->cells(3).Size(), 1);
    EXPECT_EQ(result->cells(2).Size(), faces);
    ExpectTold(result, {body, tool});
  }
}

// Two decimals leave even more. A gap that runs along a wall was typed, and stays.
TEST_F(Operations, PrismsAreFlushWithTheBodyBesideThem) {
  QORBody_var plate =
      qor::CreatePrism(factory, Polygon({{0, 0, 0}, {96.59, 25.88, 0}, {96.59, 80, 0}, {0, 80, 0}}), {0, 0, 10});

  struct Case {
    std::vector<QORMathPoint> lug;
    int solids, faces;
  };

  for (auto& [corners, solids, faces] :
       {Case{{{22.22, 5.95, 0}, {44.43, 11.91, 0}, {49.61, -7.41, 0}, {27.39, -13.37, 0}}, 1, 10},
        Case{{{20, 80.005, 0}, {30, 80.005, 0}, {30, 90, 0}, {20, 90, 0}}, 2, 12}}) {
    journal.items.clear();
    QORBody_var profile = Polygon(corners),
                lug = qor::CreatePrism(factory, profile, {0, 0, 10}, &journal, nullptr, plate);
    ExpectTold(lug, {profile});
    QORBody_var result = qor::CombineBodies(factory, qor::Combination::Add, plate, lug);
    EXPECT_EQ(result->cells(3).Size(), solids);
    EXPECT_EQ(result->cells(2).Size(), faces);
  }
}

TEST_F(Operations, BodiesThatMissEachOther) {
  QORBody_var away = qor::CreateBox(factory, {10, 0, 0}, {12, 4, 6});
  QORBody_var both = qor::CombineBodies(factory, qor::Combination::Add, box, away, &journal);
  EXPECT_EQ(both->GetNbDomains(), 2);
  ExpectTold(both, {box, away});
  QORBody_var same = qor::CombineBodies(factory, qor::Combination::Remove, box, away, &journal);
  EXPECT_EQ(Common(box, same), (Cells{8, 12, 6}));
  EXPECT_TRUE(journal.items.empty());
  ExpectError<QOROperatorError>([&] { qor::CombineBodies(factory, qor::Combination::Intersect, box, away); });
  ExpectError<QOROperatorError>([&] { qor::CombineBodies(factory, qor::Combination::Remove, box, box); });
}

// In the first two cases the kernel reports success, but answers the body uncut, and solids turned inside out. In the
// third the wall's front meets the line in which the boss touches the plate. In the last both wheel and roll are kept
// whole, though they cross.
TEST_F(Operations, WhatFailsAtASeamIsMadeInQuarters) {
  auto cylinder = [&](QORMathPoint origin, QORMathDirection first, QORMathDirection axis, double radius,
                      double height) {
    return qor::CreateCylinder(factory, QORMathAxis(origin, first, axis ^ first, axis), radius, height);
  };
  auto expect = [&](qor::Combination how, const QORBody_var& body, const QORBody_var& tool, double volume, int faces) {
    journal = {};
    QORBody_var result = qor::CombineBodies(factory, how, body, tool, &journal);
    ExpectTold(result, {body, tool});
    EXPECT_NEAR(QORMassProperties3D(result).volume(), volume, 1e-3);
    EXPECT_EQ(result->cells(2).Size(), faces);
  };
  QORBody_var pipe = cylinder({3, 4, 2}, QORMathI, QORMathK, 2, 3),
              crossing = cylinder({1, 4, 2}, QORMathK, QORMathJ, 2, 6);
  expect(qor::Combination::Remove, pipe, crossing, 33.0531, 5);
  QORBody_var disc = cylinder({6, 6, 4}, -QORMathI, -QORMathK, 3, 2),
              onIt = cylinder({6, 6, 7}, QORMathK, QORMathJ, 3, 4);
  expect(qor::Combination::Add, disc, onIt, 54 * QORPI, 6);
  QORBody_var plate = qor::CreateBox(factory, {0, -20, 0}, {80, 20, 10}),
              boss = cylinder({0, 0, 20}, QORMathJ, QORMathI, 10, 40),
              wall = qor::CreateBox(factory, {0, 0, 0}, {80, 20, 35});
  QORBody_var both = qor::CombineBodies(factory, qor::Combination::Add, plate, boss);
  expect(qor::Combination::Add, both, wall, 72000 + 2000 * QORPI, 10);
  QORBody_var wheel = cylinder({0, 20, 20}, -QORMathJ, QORMathI, 15, 10),
              roll = cylinder({5, 5, 5}, QORMathK, QORMathJ, 5, 30);
  QORBody_var rolling = qor::CombineBodies(factory, qor::Combination::Add, wheel, roll, &(journal = {}));
  ExpectTold(rolling, {wheel, roll});
  EXPECT_NEAR(QORMassProperties3D(rolling).volume(), 8864.0215, 1e-3);
  ExpectError<QORInputError>([&] { qor::CombineBodies(factory, qor::Combination::Add, pipe, nullptr); });
}

// The ball reaches out of the block below the end of the bar. The kernel leaves it out as long as its poles lie on the
// axis of the bar.
TEST_F(Operations, ABallEndsABarThatMeetsAFaceAtASlant) {
  const QORMathVector along(std::sqrt(0.375), std::sqrt(0.375), 0.5), across(-std::sqrt(0.5), std::sqrt(0.5), 0);
  const QORMathAxis end({60, 25, 16.5}, across, along ^ across, along);
  QORBody_var block = qor::CreateBox(factory, {0, 0, 0}, {100, 60, 20}),
              both =
                  qor::CombineBodies(factory, qor::Combination::Add, block, qor::CreateCylinder(factory, end, 7, 35)),
              ball = qor::CreateSphere(factory, end, 7),
              round = qor::CombineBodies(factory, qor::Combination::Add, both, ball, &journal);
  ExpectTold(round, {both, ball});
  EXPECT_NEAR(QORMassProperties3D(round).volume() - QORMassProperties3D(both).volume(), 38.4063, 1e-4);
}

TEST_F(Operations, EdgesAreRoundedAndCut) {
  QORBody_var block = qor::CreateBox(factory, {0, 0, 0}, {20, 30, 40});

  struct Case {
    const char* name;
    decltype(&qor::FilletEdges) dress;
    std::vector<QORMathPoint> edges;
    int fromEdges, fromCorners;
  };

  for (auto& [name, dress, places, fromEdges, fromCorners] :
       {Case{"fillet", qor::FilletEdges, {{0, 0, 20}}, 1, 0}, Case{"chamfer", qor::ChamferEdges, {{0, 0, 20}}, 1, 0},
        Case{"fillet at a corner", qor::FilletEdges, {{0, 0, 20}, {10, 0, 0}, {0, 15, 0}}, 3, 1},
        Case{"chamfer at a corner", qor::ChamferEdges, {{0, 0, 20}, {10, 0, 0}, {0, 15, 0}}, 3, 1}}) {
    SCOPED_TRACE(name);
    journal.items.clear();
    QORBody_var dressed = dress(factory, block, EdgesAt(block, places), 3, &journal, {});
    int edges = 0, corners = 0;
    for (auto& edge : block->cells(1)) edges += MadeFrom(edge) == "21 face";
    for (auto& vertex : block->cells(0)) corners += MadeFrom(vertex) == "21 face";
    EXPECT_EQ(edges, fromEdges);
    EXPECT_EQ(corners, fromCorners);
    ExpectTold(dressed, {block});
  }
  ExpectError<QOROperatorError>([&] { qor::FilletEdges(factory, block, EdgesAt(block, {{0, 0, 20}}), 25); });
  ExpectError<QORInputError>([&] { qor::FilletEdges(factory, block, {}, 3); });
  ExpectError<QORTopObjInternalError>([&] { qor::ChamferEdges(factory, block, EdgesAt(box, {{0, 0, 3}}), 1); });

  const QORMathAxis beside({10, 0, 0}, QORMathI, QORMathJ, QORMathK);
  const QORBody_var notched =
      qor::CombineBodies(factory, qor::Combination::Remove, block, qor::CreateCylinder(factory, beside, 3, 40));
  // By its whole width, the kernel would close the notch.
  ExpectError<QOROperatorError>([&] { qor::ChamferEdges(factory, notched, EdgesAt(notched, {{7, 0, 20}}), 6); });
}

// It leaves the hub at a flat angle, where inexact borders cross before their corners: some widths were refused.
TEST_F(Operations, ASlantedSpokeIsRoundedAtTheHubWhateverItsWidth) {
  QORBody_var hub = qor::CreateCylinder(factory, {{0, 0, 0}, -QORMathI, -QORMathJ, QORMathK}, 22, 32);
  for (double width : {10, 11, 12, 14}) {
    SCOPED_TRACE(width);
    const double side = -width / 2;
    QORBody_var profile = Polygon({{14, side, 6}, {14, side, 26}, {88, side, 17}, {88, side, 11}}),
                spoke = qor::CreatePrism(factory, profile, {0, width, 0}),
                wheel = qor::CombineBodies(factory, qor::Combination::Add, hub, spoke);
    const QORMathPoint top(22, 0, 26 - 9 * 8 / 74.);
    QORBody_var rounded = qor::FilletEdges(factory, wheel, EdgesAt(wheel, {top}), 2);
    EXPECT_EQ(rounded->check(), 0);
    EXPECT_GT(qor::QuickVolumeOf(rounded), qor::QuickVolumeOf(wheel));
  }
}

// The round face begins and ends right at a corner of the edge, which the kernel refused.
TEST_F(Operations, AnEdgeEndsWhereARoundFaceBegins) {
  QORBody_var hub = qor::CreateCylinder(factory, {{0, 0, 0}, QORMathI, QORMathJ, QORMathK}, 12, 20),
              arm = qor::CreateBox(factory, {0, 0, 0}, {60, 6, 12}),
              both = qor::CombineBodies(factory, qor::Combination::Add, hub, arm);
  for (auto& [dress, growth] : {std::pair(&qor::FilletEdges, 8.1658), std::pair(&qor::ChamferEdges, 23.2485)}) {
    journal = {};
    QORBody_var dressed = dress(factory, both, EdgesAt(both, {{12, 0, 6}}), 2, &journal, {});
    ExpectTold(dressed, {both});
    EXPECT_EQ(dressed->cells(2).Size(), both->cells(2).Size() + 1);
    EXPECT_NEAR(QORMassProperties3D(dressed).volume() - QORMassProperties3D(both).volume(), growth, 1e-3);
  }
}

// It begins within the width of what is made there, or above and below an arm, for which it makes no difference.
TEST_F(Operations, AnEdgeEndsBesideWhereARoundFaceBegins) {
  for (auto& [side, low] : {std::pair(-1., 0.), {0.5, 0.}, {0., 4.}}) {
    QORBody_var arm = qor::CreateBox(factory, {0, side, low}, {60, side + 6, 12});
    auto volume = [&](const QORMathPoint& middle, const QORMathVector& begin, decltype(&qor::FilletEdges) dress) {
      QORBody_var hub = qor::CreateCylinder(factory, {{0, 0, 0}, begin, QORMathK ^ begin, QORMathK}, 12, 20),
                  both = qor::CombineBodies(factory, qor::Combination::Add, hub, arm);
      journal = {};
      QORBody_var dressed = dress(factory, both, EdgesAt(both, {middle}), 2, &journal, {});
      ExpectTold(dressed, {both});
      EXPECT_EQ(dressed->cells(2).Size(), both->cells(2).Size() + 1);
      return QORMassProperties3D(dressed).volume();
    };
    const double end = std::sqrt(144 - side * side);
    for (const QORMathPoint& middle : {QORMathPoint(end, side, (low + 12) / 2), QORMathPoint((end + 60) / 2, side, 12)})
      for (auto* dress : {&qor::FilletEdges, &qor::ChamferEdges})
        EXPECT_NEAR(volume(middle, QORMathI, dress), volume(middle, -QORMathI, dress), 1e-3);
  }
}

// Its ends lie in corners narrower than a right angle, which the kernel refused.
TEST_F(Operations, ARingThatOverhangsItsFootIsRoundedAtItsRim) {
  const QORBody_var ring = qor::CreateCylinder(factory, {{0, 0, 0}, QORMathI, QORMathJ, QORMathK}, 25, 20),
                    foot = qor::CreateBox(factory, {-35, -45, 0}, {35, -10, 20}),
                    both = qor::CombineBodies(factory, qor::Combination::Add, foot, ring);
  for (auto& [dress, taken] : {std::pair(&qor::FilletEdges, 1979.7177), std::pair(&qor::ChamferEdges, 4444.9663)}) {
    journal = {};
    const QORBody_var dressed = dress(factory, both, EdgesAt(both, {{0, 25, 20}}), 10, &journal, {});
    ExpectTold(dressed, {both});
    EXPECT_EQ(dressed->cells(2).Size(), both->cells(2).Size() + 1);
    EXPECT_NEAR(QORMassProperties3D(both).volume() - QORMassProperties3D(dressed).volume(), taken, 1e-3);
  }
}

// Where a boss stands partly on a plate, its round face begins right at an end of the rim that they share.
TEST_F(Operations, ABossOverTheBorderIsRoundedAtItsFoot) {
  QORBody_var block = qor::CreateBox(factory, {-60, -60, 0}, {60, 60, 10});
  auto cut = [&](double x, double y) {
    return qor::CombineBodies(factory, qor::Combination::Remove, block,
                              qor::CreateBox(factory, {0, std::min(y, 0.0), 0}, {x, std::max(y, 0.0), 10}));
  };
  const QORBody_var half = qor::CreateBox(factory, {-60, -60, 0}, {60, 0, 10});
  const double diagonal = 10 / std::sqrt(2);
  for (auto& [plate, middle, share] :
       {std::tuple(half, QORMathPoint(0, -10, 10), 0.5),
        {qor::CreateBox(factory, {-60, 0, 0}, {60, 60, 10}), QORMathPoint(0, 10, 10), 0.5},
        {cut(60, 60), QORMathPoint(-diagonal, -diagonal, 10), 0.75},
        {cut(60, -60), QORMathPoint(-diagonal, diagonal, 10), 0.75}}) {
    QORBody_var boss = qor::CreateCylinder(factory, {{0, 0, 0}, QORMathI, QORMathJ, QORMathK}, 10, 30),
                both = qor::CombineBodies(factory, qor::Combination::Add, plate, boss);
    for (auto& [dress, growth] : {std::pair(&qor::FilletEdges, 56.3448), std::pair(&qor::ChamferEdges, 134.0413)}) {
      journal = {};
      QORBody_var dressed = dress(factory, both, EdgesAt(both, {middle}), 2, &journal, {});
      ExpectTold(dressed, {both});
      EXPECT_EQ(dressed->cells(2).Size(), both->cells(2).Size() + 1);
      EXPECT_NEAR(QORMassProperties3D(dressed).volume() - QORMassProperties3D(both).volume(), growth * share, 1e-3);
    }
  }
}

TEST_F(Operations, AFilletRunsOnOverItsNeighbour) {
  QORBody_var block = qor::CreateBox(factory, {0, 0, 0}, {20, 30, 40});
  QORBody_var once = qor::FilletEdges(factory, block, EdgesAt(block, {{0, 0, 20}}), 3);
  // The upper edge goes smoothly from the side over the fillet to the front.
  QORBody_var twice = qor::FilletEdges(factory, once, EdgesAt(once, {{0, 16.5, 40}}), 2, &journal);
  int made = 0;
  for (auto& edge : once->cells(1)) made += MadeFrom(edge) == "21 face";
  EXPECT_EQ(made, 3);
  ExpectTold(twice, {once});
}

TEST_F(Operations, AJournalWithAHoleIsFound) {
  QORBody_var profile = Polygon({{0, 0, 0}, {4, 0, 0}, {4, 3, 0}});
  QORBody_var prism = qor::CreatePrism(factory, profile, {0, 0, 5}, &journal);
  journal.items.back().after = {box->cells(2).Next()};
  QORTopCheckJournal check(&journal, prism);
  EXPECT_GE(check.Check(), 2);  // a face from nowhere, and one that is elsewhere
  check.SetThrowOnError(5);
  ExpectError<QOROperatorError>([&] { check.Check(); });

  journal.forget(profile->cells(-1));
  EXPECT_EQ(MadeFrom(profile->cells(1).Next()), "");
  EXPECT_FALSE(journal.items.empty());
  journal.forget(box->cells(-1));
  for (auto& item : journal.items) EXPECT_TRUE(item.after.Size());
}
