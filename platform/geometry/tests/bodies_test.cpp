#include <csignal>
#include <map>

#include "NumKit/QORMathPlane.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPlane.h"
#include "geometry/kernel/patience.h"
#include "operations.h"

namespace {
// How many cells of the dimension bound how many others in the body.
std::map<int, int> Uses(const QORBody_var& body, int dimension) {
  std::map<int, int> counts;
  for (auto& cell : body->cells(dimension)) ++counts[cell->bounded(body).Size()];
  return counts;
}

using Counts = std::map<int, int>;
}  // namespace

TEST_F(Geometry, SolidsHaveNoSeamsAndNoBorderEdges) {
  struct Case {
    const char* name;
    QORBody_var body;
    int faces;
    Counts edgesByFaces, verticesByEdges;
  };

  QORMathAxis axis({5, 6, 7}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0});
  for (auto& [name, body, faces, edges, vertices] : {
           Case{"box", box, 6, {{2, 12}}, {{3, 8}}},
           Case{"cylinder", qor::CreateCylinder(factory, axis, 3, 10), 3, {{2, 2}}, {}},
           Case{"pointed cone", qor::CreateCone(factory, axis, 3, 0, 10), 2, {{2, 1}}, {}},
           Case{"sphere", qor::CreateSphere(factory, axis, 3), 1, {}, {}},
           Case{"torus", qor::CreateTorus(factory, axis, 5, 1), 1, {}, {}},
       }) {
    SCOPED_TRACE(name);
    EXPECT_EQ(body->cells(2).Size(), faces);
    EXPECT_EQ(Uses(body, 1), edges);
    EXPECT_EQ(Uses(body, 0), vertices);
    EXPECT_EQ(Uses(body, 2), (Counts{{1, faces}}));
    ASSERT_EQ(body->GetNbDomains(), 1);
    EXPECT_EQ(body->domain(1)->GetLowDimension(), 3);
    EXPECT_EQ(body->domain(1)->cellCount(), 1);
    EXPECT_EQ(body->check(), 0);
  }
}

TEST_F(Geometry, ACellIsOneObjectFromEverywhere) {
  QORFace_var face = box->cells(2).Next();
  QORCell_var edge = face->boundary()[1];
  auto beside = edge->bounded(box);
  EXPECT_TRUE(beside[1].cell == face || beside[2].cell == face);
  EXPECT_TRUE(box->domain(1)->contains(face));
  EXPECT_TRUE(box->domain(1)->cells(2).Next() == face);
  EXPECT_TRUE(factory->find(face->tag()) == face);
  EXPECT_EQ(face->GetImpl(), factory->find(face->tag())->GetImpl());
  EXPECT_FALSE(qor::CreateBox(factory, {0, 0, 0}, {2, 4, 6})->cells(2).Next() == face);
}

// Imports number their cells by the order of the body.
TEST_F(Geometry, RebuildingRepeatsTheOrder) {
  auto places = [](const QORBody_var& body) {
    std::vector<std::pair<int, QORMathPoint>> found;
    for (auto& cell : body->cells(-1))
      found.emplace_back(cell->GetDimension(), (cell->box().GetStartPoint() + cell->box().GetEndPoint()) / 2);
    return found;
  };
  EXPECT_EQ(places(box), places(qor::CreateBox(factory, {0, 0, 0}, {2, 4, 6})));
  EXPECT_EQ(places(Cylinder()), places(Cylinder()));
}

TEST_F(Geometry, SidesLeadOutOfTheMaterial) {
  // These bodies are convex: the way out leads away from their centre.
  for (auto& body : {box, Cylinder(), qor::CreateSphere(factory, QORMathOIJK, 5)}) {
    QORMathBox bounds = body->box();
    QORMathPoint centre = (bounds.GetStartPoint() + bounds.GetEndPoint()) / 2;
    for (auto& cell : body->cells(2)) {
      QORFace_var face = cell;
      QORSurface_var surface = face->geometry();
      QORSurParam middle(0.5, 0.5, face->limits());
      int outwards = -face->orientation() * face->bounded(body)[1].side;
      EXPECT_GT(outwards * surface->normal(middle) * (surface->point(middle) - centre), 0) << face->tag();
    }
  }
}

TEST_F(Geometry, AFaceRunsAroundItsMaterial) {
  for (auto& cell : box->cells(2)) {
    QORFace_var face = cell;
    QORPlane_var plane = face->geometry();
    QORMathVector around;  // twice the area, along the normal, when the loop turns counterclockwise
    auto borders = face->borders();
    ASSERT_EQ(borders.Size(), 4);
    for (auto& border : borders) {
      EXPECT_EQ(border.loop, 1);
      QORMathPoint from = border.curve->point(border.start), to = border.curve->point(border.end);
      ExpectNear(from, border.edge->curve()->point(border.edge->parameter(1)));
      if (border.orientation < 0) std::swap(from, to);
      around = around + ((from - face->centre()) ^ (to - face->centre()));
    }
    EXPECT_GT(around * plane->GetMathPlane().GetNormal(), 0);
  }
  // Without its seam the lateral face of a cylinder has two loops.
  QORFace_var lateral = Cylinder()->cells(2).Next();
  EXPECT_EQ(lateral->borders()[2].loop, 2);
  EXPECT_EQ(lateral->boundingDomains().Size(), 2);
}

TEST_F(Geometry, PropagationStopsAtBends) {
  // A line that runs smoothly into a quarter of a circle, then a corner: drawn along Z, two of three faces go together.
  QOREdge_var line = factory->createEdge(QORCurve_var(Segment({-5, 1, 0}, {0, 1, 0})));
  QORMathPlane plane(QORMathO, QORMathJ, QORMathI);
  QOREdge_var arc = factory->createEdge(QORCurve_var(factory->createCircle(plane, 1, {0, QORPIBY2})), line->vertex(2));
  QOREdge_var corner = factory->createEdge(QORCurve_var(Segment({1, 0, 0}, {5, 0, 0})), arc->vertex(2));
  QORDomain_var wire = factory->createDomain(1);
  for (auto& edge : {line, arc, corner}) wire->addCell(edge, 1);
  QORBody_var profile = factory->createBody();
  profile->addDomain(wire);
  profile->complete();
  EXPECT_EQ(Uses(profile, 0), (Counts{{1, 2}, {2, 2}}));
  QORListValQORCell_var chain = profile->propagateCells({arc});
  ASSERT_EQ(chain.Size(), 2);
  EXPECT_TRUE(chain[1] == arc && chain[2] == line);

  QORBody_var sheet = qor::CreatePrism(factory, profile, {0, 0, 3});
  EXPECT_EQ(sheet->domain(1)->GetLowDimension(), 2);
  EXPECT_EQ(Uses(sheet, 1), (Counts{{1, 8}, {2, 2}}));
  QORCellTable faces = sheet->cells(2);
  int neighbours = 0;
  for (auto& face : faces) neighbours += sheet->propagateFaces({QORFace_var(face)}).Size();
  EXPECT_EQ(neighbours, 2);
}

TEST_F(Geometry, AForeignCellIsAnError) {
  QORBody_var other = Cylinder();
  QORCell_var face = box->cells(2).Next();
  ExpectError<QORTopObjInternalError>([&] { face->bounded(other); });
  ExpectError<QORInputError>([&] { face->bounded(QORBody_var()); });
  EXPECT_FALSE(other->domain(1)->contains(face));
}

// The kernel crashes on two solids that touch along the edge. Only there a crash is an error.
TEST_F(Operations, CrashesOfTheKernelAreErrors) {
  QORBody_var other = qor::CreateBox(factory, {2, 4, 0}, {4, 8, 6}),
              both = qor::CombineBodies(factory, qor::Combination::Add, box, other);
  ExpectError<QOROperatorError>([&] { qor::ChamferEdges(factory, both, EdgesAt(both, {{2, 4, 3}}), 0.5); });
  EXPECT_DEATH(std::raise(SIGSEGV), "");
}

// A spoke runs into the rim of a wheel and leaves it a hair's breadth above the top. There the kernel loses a piece of
// the line in which they cross, and joins or cuts nothing.
TEST_F(Operations, WhatOnlyJustCrossesIsRightOrAnError) {
  auto ring = [&](double radius) { return qor::CreateCylinder(factory, QORMathOIJK, radius, 8); };
  QORBody_var rim = qor::CombineBodies(factory, qor::Combination::Remove, ring(55), ring(45));
  for (auto [middle, isRight] : {std::pair{4.0, true}, {4.001, false}, {4.01, true}})
    for (auto how : {qor::Combination::Add, qor::Combination::Remove}) {
      SCOPED_TRACE(middle);
      QORMathAxis along({12, 0, middle}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0});
      auto combine = [&] { return qor::CombineBodies(factory, how, rim, qor::CreateCylinder(factory, along, 4, 38)); };
      if (isRight)
        EXPECT_EQ(combine()->domain(1)->cellCount(), 1);
      else
        ExpectError<QOROperatorError>(combine);
    }
}

// From either side, a port goes to the middle of the thin web between two bores. The kernel warns, though all is right.
TEST_F(Operations, PortsMeetInAThinWeb) {
  QORBody_var block = qor::CreateBox(factory, {-60, -34, 0}, {60, 34, 40});
  auto drill = [&](const QORMathPoint& from, const QORMathDirection& first, const QORMathDirection& into,
                   double radius) {
    QORBody_var hole = qor::CreateCylinder(factory, QORMathAxis(from, first, into ^ first, into), radius, 34);
    block = qor::CombineBodies(factory, qor::Combination::Remove, block, hole);
    return std::unique_ptr<QORMassProperties3D>(QORDynCreateMassProperties3D(block))->volume();
  };
  drill({-18.15, 0, 10}, QORMathI, QORMathK, 18);
  double whole = drill({18.15, 0, 10}, QORMathI, QORMathK, 18);
  double half = drill({0, -34, 25}, QORMathK, QORMathJ, 6), rest = drill({0, 34, 25}, QORMathK, -QORMathJ, 6);
  EXPECT_NEAR(whole - half, half - rest, 1e-3);
}

// Here it has no time for what it can do well.
TEST_F(Operations, TheKernelEndsWhenItTakesTooLong) {
  QORBody_var plate = qor::CreateBox(factory, {0, 0, 0}, {100, 100, 10}), pegs;
  std::vector<QORMathPoint> rims;
  for (double x = 5; x < 100; x += 20)
    for (double y = 5; y < 100; y += 20) {
      QORBody_var peg = qor::CreateBox(factory, {x, y, -5}, {x + 3, y + 3, 15});
      rims.insert(rims.end(), {{x + 1.5, y, 10}, {x + 1.5, y + 3, 10}});
      pegs = pegs ? qor::CombineBodies(factory, qor::Combination::Add, pegs, peg) : peg;
    }
  // Rims enough to be interrupted in the middle, also on a busy machine.
  QORBody_var sieve = qor::CombineBodies(factory, qor::Combination::Remove, plate, pegs);
  auto round = [&] { return qor::FilletEdges(factory, sieve, EdgesAt(sieve, rims), 0.5); };
  {
    qor::kernel::LessPatience little(0.001);
    ExpectError<QOROperatorError>([&] { qor::CombineBodies(factory, qor::Combination::Remove, plate, pegs); });
    // The maker of roundings would go on without an answer.
    QORError* error = qor::Guard([&] { round(); });
    ASSERT_TRUE(error);
    EXPECT_TRUE(error->GetNLSMessage().ToUtf8().ends_with("in time"));
    Flush(error);
  }
  EXPECT_EQ(qor::CombineBodies(factory, qor::Combination::Remove, plate, pegs)->cells(2).Size(), 106);
}

// The kernel widens the tolerances of what it is given, and people go on with that once they have undone the rounding.
TEST_F(Operations, ARoundingLeavesTheBodyAsItWas) {
  const QORMathAxis above({0, 0, 5}, QORMathI, QORMathJ, QORMathK);
  QORBody_var hub = qor::CombineBodies(factory, qor::Combination::Add, qor::CreateCylinder(factory, QORMathOIJK, 30, 5),
                                       qor::CreateCylinder(factory, above, 12, 10));
  for (double y : {-15, 15})
    hub = qor::CombineBodies(factory, qor::Combination::Remove, hub,
                             qor::CreateCylinder(factory, {{0, y, 0}, QORMathI, QORMathJ, QORMathK}, 3, 5));
  const double side = 12 * std::sqrt(0.5);
  const auto foot = EdgesAt(hub, {{-12, 0, 5}, {side, -side, 5}, {side, side, 5}}), rim = EdgesAt(hub, {{-30, 0, 5}});
  for (double radius : {1, 4}) EXPECT_TRUE(qor::FilletEdges(factory, hub, foot, radius));
  EXPECT_NEAR(qor::QuickVolumeOf(hub) - qor::QuickVolumeOf(qor::FilletEdges(factory, hub, rim, 1)), 40.1503, 1e-3);
}
