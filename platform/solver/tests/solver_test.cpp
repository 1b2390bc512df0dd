#include <gtest/gtest.h>

#include "solver/constraints.h"
#include "solver/descent.h"
#include "solver/tests/trial.h"

using solver::Motion, solver::Point;
using trial::Read, trial::Session, trial::told;

static constexpr double Degree = M_PI / 180;
static const Point X(1, 0, 0), Y(0, 1, 0), Z(0, 0, 1);

struct SolverTest : testing::Test {
  Session session;
  QORSolverSet *ground = session.NewBody(1), *body = session.NewBody();

  Motion MoveOf(QORSolverSet* moved) {
    auto& moves = told.moves[moved->GetKey()];
    EXPECT_LE(moves.size(), 1u) << "told twice";
    return moves.empty() ? Motion() : moves.back();
  }

  Point ShiftOf(QORSolverSet* moved) { return MoveOf(moved).shift; }

  // The body's three lower planes onto those of the ground.
  std::vector<QORSolverConstraint*> Seat(const Point& normal = Z) {
    std::vector<QORSolverConstraint*> ties;
    for (const Point& n : {X, Y, normal}) {
      ties.push_back(session.Tie(QORSolverCoincidence, session.AddPlane(ground, {0, 0, 0}, n),
                                 session.AddPlane(body, {0, 0, 0}, n)));
      ties.back()->SetAlign(1);
    }
    return ties;
  }
};

static testing::AssertionResult Near(const Point& a, const Point& b, double tolerance = 1e-6) {
  if (Length(a - b) <= tolerance) return testing::AssertionSuccess();
  return testing::AssertionFailure() << "(" << a.x << ", " << a.y << ", " << a.z << ") is not (" << b.x << ", " << b.y
                                     << ", " << b.z << ")";
}

// --- What the present position says, without any evaluation ---

TEST_F(SolverTest, ReadsPlanes) {
  auto *floor = session.AddPlane(ground, {0, 0, 0}, Z), *top = session.AddPlane(body, {5, 5, 12}, Z);

  struct {
    const char* name;
    std::optional<double> value;
    int side, align, invalid;
  } cases[] = {
      {"measured", {}, 0, 0, QORSolverConstraint::Valid},         {"met", 12, 1, 1, QORSolverConstraint::Valid},
      {"other value", 10, 1, 1, QORSolverConstraint::OtherValue}, {"below", 12, -1, 0, QORSolverConstraint::OtherSide},
      {"turned over", 12, 1, -1, QORSolverConstraint::OtherSide},
  };

  for (auto& c : cases) {
    auto* distance = session.Tie(QORSolverDistance, floor, top, c.value);
    distance->SetHalfSpace(c.side, 1);
    distance->SetAlign(c.align);
    Read read(distance);
    EXPECT_EQ(read.invalid, c.invalid) << c.name;
    EXPECT_NEAR(read.current, 12, 1e-9) << c.name;
    EXPECT_EQ(read.side, 1) << c.name;
    EXPECT_EQ(read.orientation, 1) << c.name;
  }
  EXPECT_EQ(Read(session.Tie(QORSolverDistance, floor, session.AddPlane(body, {0, 0, 12}, {0, 1, 1}))).invalid,
            QORSolverConstraint::Invalid);
  EXPECT_EQ(Read(session.Tie(QORSolverCoincidence, floor, top)).invalid, QORSolverConstraint::Invalid);
  EXPECT_EQ(Read(session.Tie(QORSolverDistance, top, floor)).side, -1);
}

// --- Distances count from surfaces ---

struct Shape {  // on the x axis; planes look along it, lines and cylinders stand upright
  int type;
  double x, radius = 0;

  QORSolverNode* In(Session& session, QORSolverSet* body) const {
    Point at(x, 0, 0);
    switch (type) {
      case QORSolverTypePoint:
        return session.AddPoint(body, at);
      case QORSolverTypeLine:
        return session.AddLine(body, at, Z);
      case QORSolverTypePlane:
        return session.AddPlane(body, at, X);
      case QORSolverTypeSphere:
        return session.Add<QORSolverSphere>(body, at, {}, radius);
      default:
        return session.Add<QORSolverCylinder>(body, at, Z, radius);
    }
  }
};

TEST(Solver, SurfacesKeepTheirDistance) {
  constexpr int Plane = QORSolverTypePlane, Ball = QORSolverTypeSphere, Tube = QORSolverTypeCylinder,
                Dot = QORSolverTypePoint, Line = QORSolverTypeLine;

  struct {
    const char* name;
    int type;
    Shape fixed, moving;
    double value;
    int side, orientation;
    double ends;
  } cases[] = {
      {"spheres face each other", 0, {Ball, 0, 20}, {Ball, 30, 5}, 4, 1, -1, 29},
      {"one sphere inside the other", 0, {Ball, 0, 20}, {Ball, 30, 5}, 4, -1, 1, 11},
      {"outside, to the far side", 0, {Ball, 0, 20}, {Ball, 30, 5}, 4, 1, 1, 19},
      {"inside, to the far side", 0, {Ball, 0, 20}, {Ball, 30, 5}, 4, -1, -1, 21},
      {"point in a cylinder", 0, {Tube, 0, 20}, {Dot, 30}, 3, -1, 0, 17},
      {"point on a sphere", 1, {Ball, 0, 20}, {Dot, 30}, 0, 0, 0, 20},
      {"line on a cylinder", 0, {Tube, 0, 20}, {Line, 30}, 0, 0, 0, 20},
      {"cylinders", 0, {Tube, 0, 20}, {Tube, 30, 2}, 5, 1, -1, 27},
      {"cylinders touch inside", 5, {Tube, 0, 20}, {Tube, 30, 2}, 0, 0, 1, 18},
      {"cylinder on a plane", 5, {Plane, 0}, {Tube, 30, 2}, 0, 0, -1, 2},
      {"sphere behind a plane", 0, {Plane, 0}, {Ball, 30, 5}, 4, -1, 1, -9},
      {"plane beside a sphere", 0, {Ball, 0, 5}, {Plane, 30}, 4, 1, 1, 9},
      {"points", 0, {Dot, 0}, {Dot, 30}, 7, 0, 0, 7},
      {"a line next to a cylinder leaves it", 0, {Tube, 0, 5}, {Line, 6}, 12, 0, 0, 17},
      {"cylinders that cut each other part", 0, {Tube, 0, 7}, {Tube, 4, 5}, 12, 0, 0, 24},
      {"a sphere leaves the plane that cuts it", 0, {Plane, 0}, {Ball, 1, 7}, 12, 0, 0, 19},
  };

  for (auto& c : cases) {
    Session session;
    auto* moving = c.moving.In(session, session.NewBody());
    auto* tie = session.Tie(c.type, c.fixed.In(session, session.NewBody(1)), moving);
    if (!c.type) tie->SetValue(c.value);
    tie->SetHalfSpace(c.side, 1);
    tie->SetOrientation(c.orientation);
    session.Solve();
    EXPECT_NEAR(moving->GetMath()[0], c.ends, 1e-6) << c.name;
    EXPECT_EQ(Read(tie).invalid, QORSolverConstraint::Valid) << c.name;
    EXPECT_NEAR(Read(tie).current, c.value, 1e-6) << c.name;
  }
}

TEST(Solver, CirclesAndConesMeet) {
  const double half = 30 * Degree;
  Session session;
  auto* ground = session.NewBody(1);
  auto *cone = session.Add<QORSolverCone>(ground, {0, 0, 0}, Z, half),
       *ball = session.Add<QORSolverSphere>(ground, {0, 0, 0}, {}, 5);
  auto meet = [&](int type, QORSolverNode* fixed, auto make, int orientation) {
    auto* moving = make(session.NewBody());
    auto* tie = session.Tie(type, fixed, moving);
    tie->SetOrientation(orientation);
    session.Solve();
    EXPECT_EQ(Read(tie).invalid, QORSolverConstraint::Valid);
    return solver::ElementOf(*moving);
  };
  auto circle = [&](QORSolverSet* body) { return session.Add<QORSolverCircle>(body, {7, 1, 9}, {1, 0, 1}, 4); };
  auto onBall = meet(QORSolverCoincidence, ball, circle, 1);
  EXPECT_TRUE(Near(onBall.point, 3.0 * onBall.direction));
  auto onCone = meet(QORSolverCoincidence, cone, circle, -1);
  EXPECT_TRUE(Near(onCone.point, 4 / std::tan(half) * Z));
  EXPECT_TRUE(Near(onCone.direction, Z));

  for (const Point& start : {Point(7, 1, 9), Point(1, 0, -40)})  // the second one lies far behind the apex
    for (int orientation : {-1, 1}) {
      auto small = [&](QORSolverSet* body) { return session.Add<QORSolverSphere>(body, start, {}, 2); };
      Point c = meet(QORSolverTangency, cone, small, orientation).point;
      double toSurface = std::hypot(c.x, c.y) * std::cos(half) - c.z * std::sin(half);
      EXPECT_NEAR(toSurface, -orientation * 2, 1e-6);
    }
  auto narrow = [&](QORSolverSet* body) { return session.Add<QORSolverCone>(body, {7, 1, 9}, {1, 0, 1}, 20 * Degree); };
  for (int orientation : {-1, 1}) {
    auto other = meet(QORSolverTangency, cone, narrow, orientation);
    EXPECT_NEAR(std::acos(other.direction.z), (30 - orientation * 20) * Degree, 1e-6);
    EXPECT_NEAR(std::abs(solver::Unit(other.point).z), std::cos(half), 1e-6) << "the apex lies on the cone";
  }
  auto equal = [&](QORSolverSet* body) { return session.Add<QORSolverCone>(body, {7, 1, 9}, {1, 0, 1}, half); };
  EXPECT_TRUE(Near(meet(QORSolverCoincidence, cone, equal, 0).point, {}));
}

// --- Bodies ---

TEST_F(SolverTest, SeatsABoxFromAnywhere) {
  Seat();
  for (auto [angle, shift] : {std::pair(40.0, 120.0), {180.0, 0.0}, {170.0, -500.0}}) {
    trial::Throw(body, Motion::Rotation(angle * Degree * solver::Unit({1, 2, 3}), {shift, 0, shift}));
    session.Solve();
    EXPECT_EQ(told.moves.size(), 1u) << "only sets with keys are told";
    MoveOf(body);
    for (QORSolverNode* plane : body->GetChildren()) {
      auto e = solver::ElementOf(*plane);
      EXPECT_NEAR(Dot(e.point, e.direction), 0, 1e-6);
    }
    session.Solve();
    EXPECT_TRUE(told.moves.empty()) << "seated already";
  }
}

// A face that is to touch a wall far away, or to stand before it: whichever of them is named first, its body turns
// where it stands and goes straight there.
TEST(Solver, TurnsWhereItStands) {
  for (double angle : {30.0, 90.0})
    for (int type : {QORSolverCoincidence, QORSolverDistance})
      for (bool wallFirst : {true, false}) {
        Session session;
        auto* plate = session.NewBody();
        QORSolverNode *wall = session.AddPlane(session.NewBody(1), {12, 0, 0}, X),
                      *face = session.AddPlane(plate, {200, 40, 50},
                                               {std::cos(angle * Degree), 0, std::sin(angle * Degree)});
        const Point middle(200, 40, 45);
        plate->SetExtent(&middle.x, 50);
        auto* tie = session.Tie(type, wallFirst ? wall : face, wallFirst ? face : wall);
        if (type == QORSolverDistance) tie->SetValue(20);
        session.Solve();
        Point place(plate->GetExtent()[0], plate->GetExtent()[1], plate->GetExtent()[2]);
        EXPECT_TRUE(Near(place, {place.x, 40, 45})) << angle << " " << type << " " << wallFirst;
        EXPECT_LT(std::abs(place.x - 12), 50);
      }
}

// A wall is turned round, more or less exactly, and back. What lies on it follows where it stands, and upright as
// before; so does what lies on that.
TEST(Solver, TurnsOverAboutItsOwnAxes) {
  for (const Point& axis : {X, Z})
    for (double angle : {179.9, 180.0, 180.1}) {
      Session session;
      auto *ground = session.NewBody(1), *screw = session.NewBody(), *cap = session.NewBody();
      auto lay = [&](QORSolverSet* on, QORSolverSet* body, double y, const Point& middle) {
        const Point face(50, y, 25);
        session.Tie(QORSolverCoincidence, session.AddPlane(on, face, -1.0 * Y), session.AddPlane(body, face, Y))
            ->SetAlign(-1);
        body->SetExtent(&middle.x, 8);
      };
      lay(ground, screw, 0, {50, -3, 25});
      lay(screw, cap, -6, {55, -7, 20});
      auto expect = [&](QORSolverSet* body, const Point& middle, double sense) {
        const double *e = body->GetExtent(), *a = body->GetAxes();
        EXPECT_TRUE(Near({e[0], e[1], e[2]}, middle, 0.3)) << angle << " about " << axis.z;
        EXPECT_TRUE(Near({a[0], a[1], a[2]}, sense * X, 0.01)) << angle << " about " << axis.z;
        EXPECT_TRUE(Near({a[6], a[7], a[8]}, Z, 0.01)) << angle << " about " << axis.z;
      };
      const Motion round = Motion::Rotation(angle * Degree * axis, {100, 30, 25});
      trial::Throw(ground, round);
      session.Solve();
      expect(screw, {50, 63, 25}, -1);
      expect(cap, {55, 67, 20}, -1);
      trial::Throw(ground, round.Back());
      session.Solve();
      expect(screw, {50, -3, 25}, 1);
      expect(cap, {55, -7, 20}, 1);
    }
}

// A flap that is to lie the other way up goes over on its hinge, though the line may also be turned round.
TEST_F(SolverTest, TurnsOverOnItsHinge) {
  session.Tie(QORSolverCoincidence, session.AddLine(ground, {0, 0, 0}, Y), session.AddLine(body, {0, 0, 0}, Y));
  session.Tie(QORSolverParallel, session.AddPlane(ground, {0, 0, 0}, Z), session.AddPlane(body, {0, 0, 10}, Z))
      ->SetAlign(-1);
  session.Solve();
  EXPECT_TRUE(Near(MoveOf(body)({30, 20, 5}), {-30, 20, -5}));
}

// A slider whose rail was turned round does so, too, on its floor: it does not go over its edge. Nor does one that
// hangs.
TEST(Solver, TurnsRoundBesideItsRail) {
  for (double up : {1, -1}) {
    Session session;
    auto *ground = session.NewBody(1), *body = session.NewBody();
    const double axes[] = {1, 0, 0, 0, up, 0, 0, 0, up}, extent[] = {0, 0, 0};
    body->SetExtent(extent, 50);
    body->SetAxes(axes);
    session.Tie(QORSolverCoincidence, session.AddLine(ground, {0, 0, 0}, X), session.AddLine(body, {0, 0, 0}, X));
    session.Tie(QORSolverCoincidence, session.AddPlane(ground, {0, 0, 0}, Y), session.AddPlane(body, {0, 0, 0}, Y))
        ->SetAlign(-1);
    session.Solve();
    EXPECT_NEAR(body->GetAxes()[8], up, 1e-6);
  }
}

// A bar that stands on its end can lie down along another one in two ways that are as long: not on its head.
TEST_F(SolverTest, LiesDownTheRightWayUp) {
  const double axes[] = {0, 0, 1, -1, 0, 0, 0, -1, 0};
  const Point middle(20, 30, 40);
  body->SetExtent(&middle.x, 50);
  body->SetAxes(axes);
  session.Tie(QORSolverCoincidence, session.AddLine(ground, {0, 0, 0}, X), session.AddLine(body, middle, Z));
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {0, 0, 0}, -1.0 * Y), session.AddPlane(body, middle, X))
      ->SetAlign(-1);
  session.Solve();
  EXPECT_NEAR(body->GetAxes()[8], 1, 1e-6);
}

// Faces of which nobody tells whether they look the same way could each time come together by a quarter turn to either
// side. Parts lie outside of each other, also where an edge is to lie on another one: then both are decided together.
TEST(Solver, FacesThatStandSquareComeToFaceEachOther) {
  for (int type : {QORSolverCoincidence, QORSolverDistance})
    for (const Point& normal : {X, Y, -1.0 * X, -1.0 * Y})
      for (bool hasEdge : {false, true})
        for (const Point& edge : {Z, Cross(normal, Z)}) {
          Session session;
          auto *ground = session.NewBody(1), *body = session.NewBody();
          const Point at(30, 20, 10);
          if (hasEdge)
            session.Tie(QORSolverCoincidence, session.AddLine(ground, {0, 0, 0}, X), session.AddLine(body, at, edge));
          session.Tie(type, session.AddPlane(ground, {0, 0, 0}, Z), session.AddPlane(body, at, normal), 0);
          session.Solve();
          const Motion& motion = told.moves[body->GetKey()].back();
          EXPECT_TRUE(Near(motion.Turn(normal), -1.0 * Z)) << type << " " << normal.x << normal.y << hasEdge << edge.z;
        }
}

// A face comes down on another one, with an edge in it or an axis across, of which nobody tells the sense. Of the
// places that are left the body goes to the one for which it has to turn least.
TEST(Solver, TurnsNoFurtherThanItsTiesAsk) {
  std::mt19937 random(3);
  std::uniform_real_distribution<double> number(-1, 1);
  for (int i = 0; i < 100; ++i) {
    const bool across = i % 2;
    const Motion start =
        Motion::Rotation(M_PI * number(random) * Unit(Point(number(random), number(random), number(random))), {});
    Session session;
    auto *ground = session.NewBody(1), *body = session.NewBody();
    const Point at(30, 20, 10), line = across ? Z : X;
    session.Tie(QORSolverCoincidence, session.AddLine(ground, {}, line), session.AddLine(body, at, start.Turn(line)));
    session.Tie(QORSolverCoincidence, session.AddPlane(ground, {}, Z), session.AddPlane(body, at, start.Turn(Z)))
        ->SetAlign(-1);
    session.Solve();
    auto turnTo = [&](const Point& axis) {
      return Length((Motion::Rotation(M_PI * axis, {}) * start.Back()).GetRotation());
    };
    const double least = across ? std::acos(-start.Turn(Z).z) : std::min(turnTo(X), turnTo(Y));
    EXPECT_NEAR(Length(told.moves[body->GetKey()].back().GetRotation()), least, 0.03) << i;
  }
}

TEST_F(SolverTest, FreeBodiesShareTheWay) {
  auto* other = session.NewBody();
  auto *a = session.AddPlane(body, {0, 0, 0}, Z), *b = session.AddPlane(other, {0, 0, 30}, Z);
  session.Tie(QORSolverCoincidence, a, b);
  session.Solve();
  EXPECT_TRUE(Near(ShiftOf(body), {0, 0, 15}));
  EXPECT_TRUE(Near(ShiftOf(other), {0, 0, -15}));
}

// A lever on an axis, 25 above the floor, opened by an angle.
struct LeverTest : SolverTest {
  QORSolverNode *axis = session.AddLine(ground, {0, 0, 0}, Z), *floor = session.AddPlane(ground, {0, 0, 0}, Z),
                *wall = session.AddPlane(ground, {0, 0, 0}, X);
  QORSolverNode *bore = session.AddLine(body, {80, 9, 3}, {0, 1, 4}),
                *foot = session.AddPlane(body, {80, 9, 3}, {0, 1, 4}),
                *side = session.AddPlane(body, {80, 9, 3}, {1, 0, 0});
  std::vector<QORSolverConstraint*> ties = {session.Tie(QORSolverCoincidence, axis, bore),
                                            session.Tie(QORSolverDistance, floor, foot, 25)};

  // With the axis that the angle turns about in a body of its own, as callers load it.
  QORSolverConstraint* Open(double angle) { return Open(angle, wall, side); }

  QORSolverConstraint* Open(double angle, QORSolverNode* from, QORSolverNode* to) {
    auto* hinge = new QORSolverLine(nullptr, std::array{0.0, 0.0, 0.0, 0.0, 0.0, 1.0}.data());
    auto* holder = new QORSolverSet(nullptr);
    session.root->AddNode(holder);
    holder->AddNode(hinge);
    auto* opened = session.Tie(QORSolverAngle, from, to, angle);
    opened->SetHinge(hinge);
    ties.push_back(opened);
    for (auto* arm : {from, to}) ties.push_back(session.Tie(QORSolverPerpendicular, hinge, arm));
    return opened;
  }
};

TEST_F(LeverTest, AnglesReadBackInAllSectors) {
  QORSolverNode *beam = session.AddLine(ground, {0, 0, 0}, X), *arm = session.AddLine(body, {80, 9, 3}, {1, 0, 0});
  for (auto [from, to] : {std::pair(wall, side), {beam, arm}, {beam, side}}) {
    auto* angle = Open(0, from, to);
    for (double degrees : {30.0, 150.0, 210.0, 330.0, 0.0}) {
      angle->SetValue(degrees * Degree);
      session.Solve();
      double off = std::remainder(Read(angle).current / Degree - degrees, 360);
      EXPECT_NEAR(off, 0, 1e-6);
      EXPECT_EQ(Read(angle).invalid, QORSolverConstraint::Valid);
      EXPECT_NEAR(Read(ties[1]).current, 25, 1e-6);
      EXPECT_TRUE(Near(ShiftOf(ground), {}));
    }
    session.root->Activate(angle, 0);
  }
}

TEST_F(SolverTest, ElementsNeedNotBeExact) {
  auto ties = Seat();
  auto* fixed = session.NewBody(1);
  ties.push_back(
      session.Tie(QORSolverCoincidence, session.AddPoint(ground, {40, 0, 0}), session.AddPoint(fixed, {40, 1e-7, 0})));
  ties.push_back(session.Tie(QORSolverCoincidence, session.AddPlane(ground, {9, 9, 50}, Z),
                             session.AddPlane(body, {9, 9, 50 + 1e-7}, Z)));
  EXPECT_EQ(session.Clashes(ties), std::vector<int>());
}

TEST_F(LeverTest, RedundancyIsSilentAndContradictionNamesTheClash) {
  Open(30 * Degree);
  ties.push_back(session.Tie(QORSolverParallel, axis, bore));
  EXPECT_EQ(session.Clashes(ties), std::vector<int>());
  double before = body->GetChildren()[0]->GetMath()[2];

  ties.push_back(session.Tie(QORSolverDistance, floor, foot, 40));
  EXPECT_EQ(session.Clashes(ties), (std::vector<int>{1, int(ties.size()) - 1}));
  EXPECT_EQ(told.reports, 1);
  EXPECT_EQ(told.statuses, (std::vector<int>{QOR_DIM_CONTRADICTS, QOR_DIM_CONTRADICTS}));
  EXPECT_TRUE(told.moves.empty());
  EXPECT_EQ(body->GetChildren()[0]->GetMath()[2], before);

  // Whoever lets the report pass gets the rest solved: the softest goes first.
  SetQORSolverConstraintStatus(nullptr);
  ties[1]->SetPriority(3);
  session.Solve();
  EXPECT_NEAR(Read(ties.back()).current, 40, 1e-6);
}

TEST_F(SolverTest, MirroredCornerNamesAllThreeFaces) {
  auto ties = Seat();
  trial::Throw(body, Motion::Rotation({0.3, 0.2, 0.1}, {9, 9, 9}));
  QORSolverNode* turned = body->GetChildren()[2];
  auto e = solver::ElementOf(*turned);
  turned->SetMath(std::array{e.point.x, e.point.y, e.point.z, -e.direction.x, -e.direction.y, -e.direction.z}.data());
  EXPECT_EQ(session.Clashes(ties), (std::vector<int>{0, 1, 2}));

  auto* impossible = session.Tie(QORSolverCoincidence, session.Add<QORSolverSphere>(ground, {0, 0, 0}, {}, 2),
                                 session.Add<QORSolverCircle>(session.NewBody(), {0, 0, 0}, Z, 3));
  for (auto* tie : ties) session.root->Activate(tie, 0);
  EXPECT_EQ(session.Clashes({impossible}), std::vector<int>{0});
  EXPECT_EQ(told.statuses, std::vector<int>{QOR_DIM_IMPOSSIBLE});
}

TEST_F(SolverTest, WhatCameFirstStays) {
  // A stack, each floor 10 above the one below. Earlier floors hold harder, within a floor the second element gives
  // way.
  std::vector<QORSolverSet*> floors = {ground};
  std::vector<QORSolverConstraint*> gaps;
  for (int i = 1; i <= 20; ++i) {
    floors.push_back(session.NewBody());
    floors.back()->SetFixIfPossible(i / 4);
    gaps.push_back(session.Tie(QORSolverDistance, session.AddPlane(floors[i - 1], {0, 0, 10.0 * (i - 1)}, Z),
                               session.AddPlane(floors[i], {0, 0, 10.0 * i}, Z), 10));
  }
  session.Solve();
  EXPECT_TRUE(told.moves.empty());
  gaps.back()->SetValue(14);
  session.Solve();
  EXPECT_EQ(told.moves.size(), 1u);
  EXPECT_TRUE(Near(ShiftOf(floors[20]), {0, 0, 4}));
  gaps[17]->SetValue(14);  // between two that hold equally
  session.Solve();
  EXPECT_EQ(told.moves.size(), 3u) << "the upper one, and what stands on it";
  EXPECT_EQ(told.moves.count(floors[17]->GetKey()), 0u);
}

// The upper one could share the way, but it need not.
TEST_F(SolverTest, OneGivesWayWhereThatIsEnough) {
  const Point slope = Unit(Point(1, 0, 1));
  QORSolverSet* upper = session.NewBody();
  for (QORSolverSet* set : {body, upper}) set->SetFixIfPossible(0);
  auto* height =
      session.Tie(QORSolverDistance, session.AddPlane(ground, {0, 0, 0}, Z), session.AddPlane(body, {0, 0, 10}, Z), 10);
  session.Tie(QORSolverCoincidence, session.AddPlane(body, {0, 0, 20}, slope),
              session.AddPlane(upper, {0, 0, 20}, slope));
  height->SetValue(14);
  told = {};
  EXPECT_EQ(session.root->Evaluate(QORSolverSet::AllOrNothing), 0);
  EXPECT_EQ(told.moves.size(), 1u);
  EXPECT_TRUE(Near(ShiftOf(body), {-4, 0, 4}));

  told = {};
  session.Tie(QORSolverDistance, session.AddPlane(ground, {0, 0, 0}, Z), session.AddPlane(body, {0, 0, 14}, Z), 20);
  EXPECT_EQ(session.root->Evaluate(QORSolverSet::AllOrNothing), 1);
  EXPECT_TRUE(told.moves.empty());
  EXPECT_EQ(told.reports, 0);
}

// Four bars in a ring stand on a floor by a foot. They could reach it by folding as well.
TEST_F(SolverTest, MechanismRisesWithItsFloor) {
  std::mt19937 random(7);
  auto number = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
  for (int seed = 0; seed < 40; ++seed) {
    Session ring;
    QORSolverSet *ground = ring.NewBody(1), *bars[4];
    for (QORSolverSet*& bar : bars) {
      bar = ring.NewBody();
      bar->SetFixIfPossible(0);
    }
    const Point corners[] = {{0, 0, 0},
                             {number(-60, 60), number(20, 80), 0},
                             {number(60, 160), number(20, 80), 0},
                             {number(40, 120), number(-30, 0), 0}};
    for (int i : {0, 1, 2, 3}) ring.Hinge(bars[i], bars[(i + 1) % 4], corners[i]);
    ring.Tie(QORSolverCoincidence, ring.AddPlane(ground, {}, Z), ring.AddPlane(bars[0], {}, Z));
    const double foot = number(-120, -60), rise = number(-80, 80);
    ring.Tie(QORSolverCoincidence, ring.AddPoint(bars[2 + seed % 2], {number(0, 160), foot, 0}),
             ring.AddPlane(ground, {0, foot + rise, 0}, Y));
    ring.Solve();
    for (QORSolverSet* bar : bars) {
      const Motion way = MoveOf(bar);
      EXPECT_TRUE(Near(way.shift, {0, rise, 0})) << seed;
      EXPECT_NEAR(Length(way.GetRotation()), 0, 1e-6) << seed;
    }
  }
}

// A ring on the neck of a bottle comes down with the shoulder below it. The lever on it still rests on the top of the
// neck, and has to turn for that, but not the ring.
TEST_F(SolverTest, OnlyThoseTurnWhoHaveTo) {
  const Point hinge(18, 4, 50), tip(90, 4, 90);
  QORSolverSet* lever = session.NewBody();
  for (QORSolverSet* set : {body, lever}) set->SetFixIfPossible(0);
  session.Tie(QORSolverCoincidence, session.AddLine(ground, {}, Z), session.AddLine(body, {}, Z));
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {0, 0, -10}, Z), session.AddPlane(body, {}, Z));
  session.Tie(QORSolverCoincidence, session.AddLine(body, hinge, Y), session.AddLine(lever, hinge, Y));
  session.Tie(QORSolverCoincidence, session.AddPlane(body, hinge, Y), session.AddPlane(lever, hinge, Y));
  session.Tie(QORSolverCoincidence, session.AddPoint(lever, tip), session.AddPlane(ground, tip, Z));
  session.Solve();
  EXPECT_TRUE(Near(ShiftOf(body), {0, 0, -10}));
  EXPECT_NEAR(Length(MoveOf(body).GetRotation()), 0, 1e-6);
  EXPECT_GT(Length(MoveOf(lever).GetRotation()), 0.1);
}

// A crank of 25 with two pins drives two pistons by rods of 100. When the rods get shorter than their pins stand beside
// the way of the pistons, the crank turns back. Long again, they lead to the side on which they were.
TEST_F(SolverTest, RodsThatWereTooShortLeadBackToTheirSide) {
  for (auto [angle, length] : {std::pair(80.0, 20.0), {-85.0, 24.0}, {120.0, 15.0}}) {
    trial::Session pump;
    auto *block = pump.NewBody(1), *crank = pump.NewBody();
    auto hinge = [&](QORSolverSet* a, QORSolverSet* b, const Point& at) {
      auto *first = pump.AddLine(a, at, Z), *second = pump.AddLine(b, at, Z);
      pump.Tie(QORSolverCoincidence, first, second);
      pump.Tie(QORSolverCoincidence, pump.AddPlane(block, {}, Z), pump.AddPlane(b, {}, Z));
      return first;
    };
    hinge(block, crank, {});
    QORSolverNode *pins[2], *ends[2], *pistons[2];
    for (int i : {0, 1}) {
      Point pin = (i ? -25 : 25) * Point(std::cos(angle * Degree), std::sin(angle * Degree), 0);
      Point end(pin.x + std::sqrt(1e4 - pin.y * pin.y), 0, 0);
      auto *rod = pump.NewBody(), *piston = pump.NewBody();
      pins[i] = hinge(crank, rod, pin);
      ends[i] = hinge(rod, piston, end);
      pistons[i] = pump.AddLine(piston, end, X);
      pump.Tie(QORSolverCoincidence, pump.AddLine(block, {}, X), pistons[i]);
    }
    for (double now : {length, 100.0}) {
      for (int i : {0, 1}) {
        Point pin = solver::ElementOf(*pins[i]).point, end = solver::ElementOf(*ends[i]).point;
        end = pin + now * solver::Unit(end - pin);
        ends[i]->SetMath(std::array{end.x, end.y, end.z, 0.0, 0.0, 1.0}.data());
      }
      ASSERT_NO_THROW(pump.Solve()) << angle << " " << now;
      for (int i : {0, 1}) {
        Point pin = solver::ElementOf(*pins[i]).point, piston = solver::ElementOf(*pistons[i]).point;
        EXPECT_NEAR(Length(piston - pin), now, 1e-4);
        EXPECT_GT(piston.x, pin.x) << angle << " " << now;
      }
    }
  }
}

// A rib and a strut join a tube to the runner on it, which is to stand higher than they let it. It could do so the
// other way round, but stays as it is.
TEST_F(SolverTest, NobodyTurnsRoundForAValueThatCannotHold) {
  QORSolverSet *rib = session.NewBody(), *strut = session.NewBody();
  for (QORSolverSet* set : {body, rib, strut}) set->SetFixIfPossible(0);
  auto hinge = [&](QORSolverSet* a, QORSolverSet* b, const Point& at) {
    session.Tie(QORSolverCoincidence, session.AddLine(a, at, Y), session.AddLine(b, at, Y));
  };
  session.Tie(QORSolverCoincidence, session.AddLine(ground, {}, Z), session.AddLine(body, {}, Z));
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {0, 0, 220}, Z), session.AddPlane(body, {}, Z))
      ->SetAlign(1);
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {}, Y), session.AddPlane(rib, {}, Y));
  hinge(ground, rib, {30, 0, 400});
  hinge(rib, strut, {90, 0, 320});
  hinge(body, strut, {30, 0, 176});
  EXPECT_THROW(session.Solve(), trial::Refused);
}

// A linkage that is set to another angle in one go goes the way there, and stays on its side: straight over to it, by a
// quarter or half a turn, or the other way round where the crank cannot pass. It also leaves the end of that way, where
// the bars are stretched, as it came.
TEST(Solver, LinkageStaysOnItsSide) {
  struct Bars {
    double base, crank, coupler, rocker, side;
    std::vector<double> angles;
  };

  const double end = std::acos(5.0 / 6) / Degree;
  for (const Bars& bars : {Bars{80, 50, 120, 100, 1, {44, -61, 140, -26, 154, -26}},
                           {120, 80, 100, 60, -1, {95, 5.5, 95}},
                           {100, 60, 130, 70, 1, {60, -60, -end, end, 90}}}) {
    Session ring;
    QORSolverSet* sets[] = {ring.NewBody(1), ring.NewBody(), ring.NewBody(), ring.NewBody()};
    const auto directionAt = [](double angle) { return Point(std::cos(angle * Degree), std::sin(angle * Degree), 0); };
    const Point pivot(bars.base, 0, 0), pin = bars.crank * directionAt(bars.angles[0]), gap = pivot - pin;
    const double square = Dot(gap, gap), along = (bars.coupler * bars.coupler - bars.rocker * bars.rocker + square) / 2;
    const double across = bars.side * std::sqrt(bars.coupler * bars.coupler * square - along * along);
    const Point corners[] = {{}, pin, pin + 1 / square * (along * gap + across * Cross(Z, gap)), pivot};
    for (int i : {0, 1, 2, 3}) ring.Hinge(sets[i], sets[(i + 1) % 4], corners[i]);
    for (int i : {1, 2, 3}) sets[i]->SetFixIfPossible(0);
    auto *angle = ring.AddPlane(sets[0], {}, Cross(Z, pin)), *start = ring.AddPoint(sets[1], pin),
         *end = ring.AddPoint(sets[3], corners[2]);
    ring.Tie(QORSolverCoincidence, angle, ring.AddPlane(sets[1], {}, Cross(Z, pin)))->SetAlign(1);
    for (double wanted : bars.angles) {
      const Point normal = Cross(Z, directionAt(wanted));
      angle->SetMath(std::array{0.0, 0.0, 0.0, normal.x, normal.y, normal.z}.data());
      ring.Solve();
      const Point from = solver::ElementOf(*start).point, to = solver::ElementOf(*end).point;
      EXPECT_TRUE(Near(from, bars.crank * directionAt(wanted), 1e-4));
      EXPECT_GT(bars.side * Cross(pivot - from, to - from).z, 0) << wanted;
    }
  }
}

// A lid on a strut that gets longer: the lug of that goes elsewhere on the box. The lid came later than one half of the
// strut, and stays all the same.
TEST_F(SolverTest, LidStaysWhereItsStrutReaches) {
  const Point tip(80, 90, 0), way = solver::Unit(tip - Point(30, -60, 0));
  QORSolverSet *lid = session.NewBody(), *rod = session.NewBody();
  for (QORSolverSet* set : {body, lid, rod}) set->SetFixIfPossible(0);
  auto* lug = session.AddLine(ground, {30, -60, 0}, Z);
  session.Tie(QORSolverCoincidence, lug, session.AddLine(body, {30, -60, 0}, Z));
  session.Tie(QORSolverCoincidence, session.AddLine(body, tip, way), session.AddLine(rod, tip, way));
  session.Hinge(ground, lid, {});
  session.Hinge(lid, rod, tip);
  lug->SetMath(std::array{45.0, -60.0, 0.0, 0.0, 0.0, 1.0}.data());
  session.Solve();
  EXPECT_EQ(told.moves.size(), 2u);
  EXPECT_EQ(told.moves.count(lid->GetKey()), 0u);
}

// Two crosses of a scissor lift. When it gets longer, it would be enough that three of its bars move, if those of the
// first cross fell onto each other.
TEST_F(SolverTest, CrossesOpenAlike) {
  QORSolverSet* bars[] = {body, session.NewBody(), session.NewBody(), session.NewBody()};
  for (QORSolverSet* bar : bars) bar->SetFixIfPossible(0);
  session.Hinge(ground, bars[0], {});
  session.Hinge(bars[0], bars[1], {40, 30, 0});
  session.Hinge(bars[0], bars[3], {80, 60, 0});
  session.Hinge(bars[1], bars[2], {80, 0, 0});
  session.Hinge(bars[2], bars[3], {120, 30, 0});
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {}, X), session.AddLine(bars[1], {0, 60, 0}, Z));
  auto *end = session.AddPlane(ground, {160, 0, 0}, X), *middle = session.AddPoint(bars[2], {120, 30, 0});
  session.Tie(QORSolverCoincidence, end, session.AddLine(bars[2], {160, 60, 0}, Z));
  end->SetMath(std::array{166.0, 0.0, 0.0, 1.0, 0.0, 0.0}.data());
  session.Solve();
  EXPECT_TRUE(Near(solver::ElementOf(*middle).point, {124.5, std::sqrt(2500 - 41.5 * 41.5), 0}, 1e-4));
}

// --- Dragging ---

static void DragBy(const Motion& m) {
  QORSolverSession::SetDragMatrix(std::array{m.x.x, m.x.y, m.x.z, m.shift.x, m.y.x, m.y.y, m.y.z, m.shift.y, m.z.x,
                                             m.z.y, m.z.z, m.shift.z, 0.0, 0.0, 0.0, 1.0}
                                      .data());
}

static void DragBy(double x, double y, double z) {
  Motion shift;
  shift.shift = {x, y, z};
  DragBy(shift);
}

TEST_F(SolverTest, DraggedBodyComesBackOntoItsSupport) {
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {0, 0, 0}, Z), session.AddPlane(body, {0, 0, 0}, Z));
  auto *stranger = session.NewBody(), *other = session.NewBody();  // not seated, not concerned
  session.Tie(QORSolverCoincidence, session.AddPoint(stranger, {0, 0, 0}), session.AddPoint(other, {5, 5, 5}));
  QORSolverNode* node = body;
  QORSolverSession::SetDragOn(session.root, &node, 1);
  Motion tilt = Motion::Rotation(20 * Degree * X, {});
  tilt.shift = {30, 0, 8};
  DragBy(tilt);
  told = {};
  session.root->Evaluate(QORSolverSet::DragStep);
  EXPECT_EQ(told.moves.size(), 1u);
  auto plane = solver::ElementOf(*body->GetChildren()[0]);
  EXPECT_NEAR(plane.point.z, 0, 1e-6);
  EXPECT_NEAR(plane.point.x, 30, 1e-3);
  EXPECT_TRUE(Near(plane.direction, Z));
}

TEST_F(SolverTest, CarrierFollowsWhatIsDragged) {
  auto* carrier = session.NewBody();
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {0, 0, 0}, Z), session.AddPlane(carrier, {0, 0, 0}, Z));
  session.Tie(QORSolverCoincidence, session.AddLine(carrier, {10, 0, 0}, Z), session.AddLine(body, {10, 0, 0}, Z));
  session.Tie(QORSolverCoincidence, session.AddPoint(carrier, {10, 0, 0}), session.AddPoint(body, {10, 0, 0}));
  QORSolverNode* node = body;
  QORSolverSession::SetDragOn(session.root, &node, 1);
  DragBy(15.0, 10.0, 8.0);
  told = {};
  session.root->Evaluate(QORSolverSet::DragStep);
  EXPECT_TRUE(Near(solver::ElementOf(*body->GetChildren()[1]).point, {25, 10, 0}, 1e-4));
  EXPECT_EQ(told.moves.size(), 2u);
}

TEST_F(SolverTest, DraggedDoorTurnsOnItsHinge) {
  session.Tie(QORSolverCoincidence, session.AddLine(ground, {0, 0, 0}, Z), session.AddLine(body, {0, 0, 0}, Z));
  QORSolverNode *handle = session.AddPoint(body, {100, 0, 0}), *node = body;
  QORSolverSession::SetDragOn(session.root, &node, 1);
  DragBy(0.0, 10.0, 0.0);
  session.root->Evaluate(QORSolverSet::DragStep);
  EXPECT_GT(solver::ElementOf(*handle).point.y, 5);
}

// A carriage slides on a round post, with a lever on its pin. The lever comes along as it lies, also where the post
// could move.
TEST(Solver, DraggedCarriageTakesItsLeverAlong) {
  for (bool isFixed : {true, false}) {
    Session session;
    auto *post = session.NewBody(isFixed), *carriage = session.NewBody(), *lever = session.NewBody();
    const Point pin(0, 20, 0);
    session.Tie(QORSolverCoincidence, session.AddLine(post, {}, Z), session.AddLine(carriage, {}, Z));
    session.Tie(QORSolverCoincidence, session.AddLine(carriage, pin, X), session.AddLine(lever, pin, X));
    session.Tie(QORSolverCoincidence, session.AddPlane(carriage, pin, X), session.AddPlane(lever, pin, X));
    QORSolverNode *tip = session.AddPoint(lever, {0, 200, 0}), *node = carriage;
    QORSolverSession::SetDragOn(session.root, &node, 1);
    DragBy(0.0, 0.0, -100.0);
    session.root->Evaluate(QORSolverSet::DragStep);
    EXPECT_TRUE(Near(solver::ElementOf(*tip).point, {0, 200, -100})) << isFixed;
    if (!isFixed) continue;
    DragBy(Motion::Rotation(M_PI * Z, {}));
    session.root->Evaluate(QORSolverSet::DragStep);
    EXPECT_TRUE(Near(solver::ElementOf(*tip).point, {0, -200, -100}));
  }
}

// One carriage can only rise, one only go aside. Each takes its own lever along, whether a plane joins them or not.
TEST(Solver, CarriagesDraggedTogetherKeepTheirLevers) {
  for (bool areJoined : {true, false}) {
    Session session;
    QORSolverSet *ground = session.NewBody(1), *carriages[] = {session.NewBody(), session.NewBody()};
    QORSolverNode *pins[2], *ends[2];
    for (int i : {0, 1}) {
      auto *carriage = carriages[i], *lever = session.NewBody();
      for (const Point& normal : {X, i ? Z : Y})
        session.Tie(QORSolverCoincidence, session.AddPlane(ground, {}, normal), session.AddPlane(carriage, {}, normal));
      session.Tie(QORSolverCoincidence, session.AddLine(carriage, {}, X), session.AddLine(lever, {}, X));
      pins[i] = session.AddPoint(carriage, {});
      ends[i] = session.AddPoint(lever, {});
    }
    if (areJoined)
      session.Tie(QORSolverCoincidence, session.AddPlane(carriages[0], {}, X), session.AddPlane(carriages[1], {}, X));
    QORSolverNode* dragged[] = {carriages[0], carriages[1]};
    QORSolverSession::SetDragOn(session.root, dragged, 2);
    DragBy(0.0, 30.0, 50.0);
    session.root->Evaluate(QORSolverSet::DragStep);
    const Point pin[] = {solver::ElementOf(*pins[0]).point, solver::ElementOf(*pins[1]).point};
    EXPECT_GT(pin[0].z, 20);
    EXPECT_GT(pin[1].y, 10);
    for (int i : {0, 1}) EXPECT_TRUE(Near(solver::ElementOf(*ends[i]).point, pin[i])) << i << areJoined;
  }
}

// People hold one spot of a body. A lever turns about its pin, also about one in its middle; a plate slides, and a rod
// in its bore does not whirl about its own axis.
TEST(Solver, HeldSpotGoesAsFarAsItCan) {
  struct Case {
    const char* name;
    Point pin, axis;  // of the body, which reaches 100 to both sides along X
    bool isOnAxis, isOnPlane;
    Point spot, mouse, end;
  };

  const Case cases[] = {
      {"lever", {}, Z, true, true, {90, 0, 0}, {0, 90, 0}, {0, 90, 0}},
      {"lever, beside its circle", {}, Z, true, true, {90, 0, 0}, {60, 160, 0}, 90 * solver::Unit({60, 160, 0})},
      {"plate", {}, Z, false, true, {90, 0, 0}, {60, 70, 20}, {60, 70, 0}},
      {"rod", {}, X, true, false, {50, 0, 4}, {60, 3, 4}, {60, 0, 4}},
  };
  for (const Case& one : cases) {
    Session session;
    auto *ground = session.NewBody(1), *body = session.NewBody();
    body->SetExtent(&one.pin.x, 100);
    if (one.isOnAxis)
      session.Tie(QORSolverCoincidence, session.AddLine(ground, one.pin, one.axis),
                  session.AddLine(body, one.pin, one.axis));
    if (one.isOnPlane)
      session.Tie(QORSolverCoincidence, session.AddPlane(ground, one.pin, one.axis),
                  session.AddPlane(body, one.pin, one.axis));
    QORSolverNode *spot = session.AddPoint(body, one.spot), *side = session.AddLine(body, {}, Y), *node = body;
    QORSolverSession::SetDragOn(session.root, &node, 1);
    QORSolverSession::SetDragGrip(&one.spot.x);
    const Point way = one.mouse - one.spot;
    DragBy(way.x, way.y, way.z);
    session.root->Evaluate(QORSolverSet::DragStep);
    EXPECT_TRUE(Near(solver::ElementOf(*spot).point, one.end, 0.01)) << one.name;
    if (!one.isOnAxis || !one.isOnPlane) {
      EXPECT_TRUE(Near(solver::ElementOf(*side).direction, Y)) << one.name;
    }
  }
}

// Six links of 40 are drawn taut: out of reach, their end still swings to the side to which it is drawn.
TEST_F(SolverTest, DraggedArmSwingsWhereItCannotReach) {
  auto* last = ground;
  for (double x = 0; x < 240; x += 40) {
    auto* next = x < 200 ? session.NewBody() : body;
    session.Tie(QORSolverCoincidence, session.AddLine(last, {x, 0, 0}, Z), session.AddLine(next, {x, 0, 0}, Z));
    session.Tie(QORSolverCoincidence, session.AddPlane(last, {x, 0, 0}, Z), session.AddPlane(next, {x, 0, 0}, Z));
    last = next;
  }
  QORSolverNode *end = session.AddPoint(body, {240, 0, 0}), *node = body;
  QORSolverSession::SetDragOn(session.root, &node, 1);
  DragBy(30.0, 10.0, 0.0);
  session.root->Evaluate(QORSolverSet::DragStep);
  EXPECT_NEAR(solver::ElementOf(*end).point.y, 9, 1.5);
}

// However far the mouse jumps at once: the end of a chain follows it to wherever that reaches.
TEST(Solver, DraggedChainFollowsAFarJump) {
  std::mt19937 random(5);
  std::uniform_real_distribution<double> angle(-M_PI, M_PI);
  for (int i = 0; i < 5; ++i) {
    Session session;
    QORSolverSet *last = session.NewBody(1), *link = nullptr;
    auto beside = [&](double length) {
      const double way = angle(random);
      return length * Point(std::cos(way), std::sin(way), 0);
    };
    session.AddPoint(last, {900, 900, 0});  // its post stands on a large floor
    Point end;
    for (int number = 0; number < 5; ++number, last = link) {
      link = session.NewBody();
      session.Hinge(last, link, end);
      const Point next = end + beside(100), middle = 0.5 * (end + next);
      link->SetExtent(&middle.x, 55);
      end = next;
    }
    QORSolverNode *tip = session.AddPoint(link, end), *node = link;
    QORSolverSession::SetDragOn(session.root, &node, 1);
    QORSolverSession::SetDragGrip(&end.x);
    const Point goal = -450 * Unit(end), way = goal - end;
    DragBy(way.x, way.y, way.z);
    session.root->Evaluate(QORSolverSet::DragStep);
    EXPECT_TRUE(Near(Point(tip->GetMath()[0], tip->GetMath()[1], tip->GetMath()[2]), goal, 1e-3)) << i;
  }
}

// A crank of 100 and a rod of 250 are stretched when the drag begins.
TEST_F(SolverTest, DraggedSliderGoesAsFarAsItsCrankLets) {
  auto *crank = session.NewBody(), *rod = session.NewBody();
  std::pair<QORSolverSet*, QORSolverSet*> pairs[] = {{ground, crank}, {crank, rod}, {rod, body}};
  for (double x : {0.0, 100.0, 350.0}) {
    auto [first, second] = pairs[x > 0 ? x > 100 ? 2 : 1 : 0];
    session.Tie(QORSolverCoincidence, session.AddLine(first, {x, 0, 0}, Z), session.AddLine(second, {x, 0, 0}, Z));
    session.Tie(QORSolverCoincidence, session.AddPlane(first, {x, 0, 0}, Z), session.AddPlane(second, {x, 0, 0}, Z));
  }
  QORSolverNode *rail = session.AddLine(ground, {0, 0, 0}, X), *slider = session.AddLine(body, {350, 0, 0}, X),
                *end = session.AddPoint(body, {350, 0, 0}), *node = body;
  session.Tie(QORSolverCoincidence, rail, slider);
  QORSolverSet* bystander = session.NewBody();
  QORSolverNode *left = session.AddPoint(bystander, {0, 700, 0}), *right = session.AddPoint(bystander, {90, 700, 0});
  QORSolverSession::SetDragOn(session.root, &node, 1);
  for (auto [step, place] : {std::pair(20.0, 350.0), {-30.0, 320.0}, {900.0, 350.0}}) {
    DragBy(step, 0.0, 0.0);
    session.root->Evaluate(QORSolverSet::DragStep);
    EXPECT_TRUE(Near(solver::ElementOf(*end).point, {place, 0, 0}, 0.01)) << step;
  }
  EXPECT_TRUE(Near(solver::ElementOf(*left).point, {0, 700, 0}, 1e-9));
  EXPECT_TRUE(Near(solver::ElementOf(*right).point, {90, 700, 0}, 1e-9));
}

// Two bars of a lamp hold its head level, all the way round. Twice they lie in one line with it, from where it could
// turn over as well. So it is when they are let go after each step, and when they are drawn about a point beside their
// hinge, where they can't follow all the way.
TEST_F(SolverTest, DraggedBarsStayParallel) {
  struct Way {
    double step;
    bool letsGo;
    Point pivot;
  };

  for (auto [step, letsGo, pivot] : {Way{-7, false, {}},
                                     {-15, false, {}},
                                     {4, false, {}},
                                     {0.7, false, {}},
                                     {-45, false, {}},
                                     {-15, true, {}},
                                     {9, true, {}},
                                     {5, false, {-14, 9, 0}},
                                     {-8, false, {10, 17, 0}}}) {
    trial::Session arm;
    auto *base = arm.NewBody(1), *upper = arm.NewBody(), *lower = arm.NewBody(), *head = arm.NewBody();
    arm.Hinge(base, upper, {0, 0, 0});
    arm.Hinge(base, lower, {60, 0, 0});
    arm.Hinge(upper, head, {0, 200, 0});
    arm.Hinge(lower, head, {60, 200, 0});
    QORSolverNode *level = arm.AddLine(head, {0, 200, 0}, X), *node = upper;
    QORSolverSession::SetDragOn(arm.root, &node, 1);
    Motion turn = Motion::Rotation(step * Degree * Z, pivot);
    for (double angle = 90 + step; std::abs(angle - 90) <= 360; angle += step) {
      DragBy(turn);
      arm.root->Evaluate(QORSolverSet::DragStep);
      auto end = solver::ElementOf(*level);
      Point place{200 * std::cos(angle * Degree), 200 * std::sin(angle * Degree), 0};
      bool isThere = Length(pivot) > 0 || Near(end.point, place, 0.01);
      ASSERT_TRUE(isThere && Near(end.direction, X, 1e-4)) << step << " " << angle;
      if (letsGo) QORSolverSession::SetDragOn(arm.root, &node, 1);
    }
  }
}

// Two cranks of equal length turn alike, or against each other if they were mounted crossed. Which of both it is can
// hardly be seen where all bars lie in one line. Let go there and dragged on, either way, they stay as they are.
TEST(Solver, DraggedCranksRememberHowTheyCameToTheirLine) {
  for (bool crossed : {false, true})
    for (double halt : {0.0, 4e-5, -4e-5, 3e-6, -2e-7})
      for (double end : {-0.8, 0.9}) {
        const Point pivot(300, 0, 0);
        auto pinAt = [](double angle) { return Point(60 * std::cos(angle), 60 * std::sin(angle), 0); };
        auto jointAt = [&](double angle) {
          const Point pin = pinAt(angle), across = solver::Unit(Cross(pivot - pin, Z));
          return pin + pivot - (crossed ? 2 * Dot(pivot, across) : 0) * across;
        };
        Session session;
        auto *ground = session.NewBody(1), *crank = session.NewBody(), *link = session.NewBody(),
             *other = session.NewBody();
        session.Hinge(ground, crank, {});
        session.Hinge(crank, link, pinAt(0.7));
        session.Hinge(link, other, jointAt(0.7));
        session.Hinge(other, ground, pivot);
        QORSolverNode *held = session.AddPoint(crank, pinAt(0.7)), *joint = session.AddPoint(link, jointAt(0.7)),
                      *node = crank;
        for (double angle : {halt, end}) {
          QORSolverSession::SetDragOn(session.root, &node, 1);
          const Point now = solver::ElementOf(*held).point;
          DragBy(Motion::Rotation((angle - std::atan2(now.y, now.x)) * Z, {}));
          session.root->Evaluate(QORSolverSet::DragStep);
          EXPECT_TRUE(Near(solver::ElementOf(*held).point, pinAt(angle), 0.02)) << crossed << halt << end;
        }
        EXPECT_TRUE(Near(solver::ElementOf(*joint).point, jointAt(end), 0.01)) << crossed << " " << halt << " " << end;
      }
}

// Wheels of a locomotive, coupled by rods and put together with all pins in one line: whichever is turned, all turn
// alike.
TEST(Solver, CoupledWheelsLeaveTheirLineTogether) {
  for (int count : {3, 5})
    for (int dragged = 0; dragged < count; ++dragged) {
      Session session;
      auto* ground = session.NewBody(1);
      std::vector<QORSolverNode*> wheels, pins;
      QORSolverSet* rod = nullptr;
      for (int i = 0; i < count; ++i) {
        const Point axle(200 * i, 0, 0), pin = axle + Point(60, 0, 0);
        auto* wheel = session.NewBody();
        session.Hinge(ground, wheel, axle);
        if (rod) session.Hinge(wheel, rod, pin);
        if (i + 1 < count) session.Hinge(wheel, rod = session.NewBody(), pin);
        wheels.push_back(wheel);
        pins.push_back(session.AddPoint(wheel, pin));
      }
      QORSolverSession::SetDragOn(session.root, &wheels[dragged], 1);
      DragBy(Motion::Rotation(30 * Degree * Z, {200.0 * dragged, 0, 0}));
      session.root->Evaluate(QORSolverSet::DragStep);
      for (int i = 0; i < count; ++i)
        EXPECT_TRUE(Near(solver::ElementOf(*pins[i]).point, {200 * i + 51.9615, 30, 0}, 0.01)) << dragged << " " << i;
    }
}

// A slide drives a link by a rod, which never lies in one line with it: in one go or step by step, it comes to lie on
// the same side, though it could be mounted on the other one as well.
TEST_F(SolverTest, DraggedAtOnceItsLinkStaysOnItsSide) {
  auto *link = session.NewBody(), *rod = session.NewBody();
  const Point pivot(20, 0, 0), pin(5, 34, 0), joint(35.7229, 19.4361, 0);
  session.Hinge(ground, link, pivot);
  session.Hinge(link, rod, joint);
  session.Hinge(rod, body, pin);
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, pin, X), session.AddPlane(body, pin, X));
  QORSolverNode *end = session.AddPoint(link, joint), *node = body;
  QORSolverSession::SetDragOn(session.root, &node, 1);
  for (auto [step, place] : {std::pair(-70.0, Point(-4.7633, -3.4320, 0)), {70.0, joint}}) {
    DragBy(0.0, step, 0.0);
    session.root->Evaluate(QORSolverSet::DragStep);
    EXPECT_TRUE(Near(solver::ElementOf(*end).point, place, 0.01)) << step;
  }
}

// A rod that is too short lets its crank turn only so far to both sides. Drawn once round by the mouse, the crank waits
// where it can't go on, and in the end it is where it was, with its slide on the same side.
TEST(Solver, DraggedOnceRoundACrankComesBack) {
  std::mt19937 random(3);
  auto between = [&](double least, double most) { return std::uniform_real_distribution(least, most)(random); };
  for (int run = 0; run < 20; ++run) {
    const double rod = between(40, 95), start = between(-0.8, 0.8) * std::asin(rod / 100);
    const int steps = int(between(8, 200));
    const Point pin(100 * std::cos(start), 100 * std::sin(start), 0);
    const Point end(pin.x + std::sqrt(rod * rod - pin.y * pin.y), 0, 0);
    Session session;
    auto *ground = session.NewBody(1), *crank = session.NewBody(), *link = session.NewBody(),
         *slide = session.NewBody(), *sign = session.NewBody(), *box = session.NewBody();
    session.Hinge(ground, crank, {});
    session.Hinge(crank, link, pin);
    session.Hinge(link, slide, end);
    session.Hinge(crank, sign, 0.5 * pin);
    for (const Point& normal : {X, Y, Z})
      session.Tie(QORSolverCoincidence, session.AddPlane(link, end, normal), session.AddPlane(box, end, normal));
    session.Tie(QORSolverCoincidence, session.AddLine(ground, {}, X), session.AddLine(slide, end, X));
    QORSolverNode *held = session.AddPoint(crank, pin), *carried = session.AddPoint(slide, end), *node = crank;
    const Point low = 0.5 * pin - 30.0 * Y, top = end + 20.0 * Y;
    QORSolverNode *hanging = session.AddPoint(sign, low), *seated = session.AddPoint(box, top);
    QORSolverSession::SetDragOn(session.root, &node, 1);
    for (int i = 1; i <= steps; ++i) {
      const Point now = solver::ElementOf(*held).point;
      const double asked = start + (run % 2 ? 2 : -2) * M_PI * i / steps;
      DragBy(Motion::Rotation(std::remainder(asked - std::atan2(now.y, now.x), 2 * M_PI) * Z, {}));
      session.root->Evaluate(QORSolverSet::DragStep);
    }
    EXPECT_TRUE(Near(solver::ElementOf(*held).point, pin, 0.01)) << run;
    EXPECT_TRUE(Near(solver::ElementOf(*carried).point, end, 0.01)) << run;
    EXPECT_TRUE(Near(solver::ElementOf(*hanging).point, low, 0.01)) << run;
    EXPECT_TRUE(Near(solver::ElementOf(*seated).point, top, 0.01)) << run;
  }
}

// The jaws of a bolt cutter. One is drawn round by its tip, to where the link between the handle and the other jaw has
// to lie flat on that on the way. It follows all the way, and on the way back the link opens to the side on which it
// was.
TEST(Solver, DraggedJawGoesRoundTheLimitOfItsLink) {
  Session session;
  auto *ground = session.NewBody(1), *handle = session.NewBody(), *link = session.NewBody(), *other = session.NewBody(),
       *jaw = session.NewBody();
  const Point pin(40, -30, 0), joint(103.71028, 15, 0), grip = pin + 1.475 * (joint - pin), mouse(-1, 107, 0);
  session.Hinge(ground, handle, {});
  session.Hinge(ground, link, {40, 30, 0});
  session.Hinge(link, other, {40, 60, 0});
  session.Hinge(handle, jaw, pin);
  session.Hinge(other, jaw, joint);
  QORSolverNode *tip = session.AddPoint(jaw, grip), *side = session.AddLine(link, {40, 30, 0}, Y), *node = jaw;
  QORSolverSession::SetDragOn(session.root, &node, 1);
  for (const auto& [from, to] : {std::pair(grip, mouse), {mouse, grip}}) {
    for (int i = 1; i <= 10; ++i) {
      const Point now = solver::ElementOf(*tip).point, way = from + i / 10.0 * (to - from) - now;
      QORSolverSession::SetDragGrip(&now.x);
      DragBy(way.x, way.y, way.z);
      session.root->Evaluate(QORSolverSet::DragStep);
    }
    EXPECT_TRUE(Near(solver::ElementOf(*tip).point, to, 0.01));
  }
  EXPECT_TRUE(Near(solver::ElementOf(*side).direction, Y, 0.01));
}

// Rings are drawn by any spot of a crank, or of one of four to six bars between two others, mostly further than that
// reaches, and back. They come back as they were, however often the mouse is heard. Of those with more than four bars,
// few stay folded in another way.
TEST(Solver, DraggedRingComesBackOnItsSide) {
  std::mt19937 random(1);
  auto between = [&](double least, double most) { return std::uniform_real_distribution(least, most)(random); };
  auto beside = [&](double least, double most) {
    return between(least, most) * Motion::Rotation(between(-M_PI, M_PI) * Z, {}).Turn(X);
  };
  int folded = 0;
  for (int run = 0; run < 36; ++run) {
    const int count = (run < 24 ? 3 : 5) + run % 2, held = count == 3 ? 0 : 1 + run / 2 % 2;
    std::vector<Point> joints = {{}};
    for (int i = 0; i < count; ++i) joints.push_back(joints.back() + beside(50, 150));
    Session session;
    auto* ground = session.NewBody(1);
    std::vector<QORSolverSet*> bars;
    std::vector<QORSolverNode*> middles;
    for (int i = 0; i < count; ++i) {
      const Point middle = 0.5 * (joints[i] + joints[i + 1]);
      bars.push_back(session.NewBody());
      bars.back()->SetExtent(&middle.x, Length(joints[i + 1] - middle) + 8);
      session.Hinge(i ? bars[i - 1] : ground, bars[i], joints[i]);
      middles.push_back(session.AddPoint(bars[i], middle));
    }
    session.Hinge(bars.back(), ground, joints.back());
    const Point grip = joints[held] + between(0, 1) * (joints[held + 1] - joints[held]), way = beside(10, 300);
    QORSolverNode *spot = session.AddPoint(bars[held], grip), *node = bars[held];
    QORSolverSession::SetDragOn(session.root, &node, 1);
    const int steps = run % 3 ? 20 : 5;
    for (int i = 1; i <= 2 * steps; ++i) {
      const Point now = solver::ElementOf(*spot).point;
      const Point left = grip + double(std::min(i, 2 * steps - i)) / steps * way - now;
      QORSolverSession::SetDragGrip(&now.x);
      DragBy(left.x, left.y, left.z);
      session.root->Evaluate(QORSolverSet::DragStep);
    }
    double off = 0;
    for (int i = 0; i < count; ++i)
      off = std::max(off, Length(solver::ElementOf(*middles[i]).point - 0.5 * (joints[i] + joints[i + 1])));
    if (count > 4)
      folded += off > 1;
    else
      EXPECT_LT(off, 1) << run;
  }
  EXPECT_LE(folded, 2);
}

// A folding rule that nothing holds. Its second and third blade both lie on the first one, which makes a ring of them.
// Drawn aside, the first one takes them along as they are.
TEST(Solver, DraggedRingThatNothingHoldsGoesAlong) {
  Session session;
  std::vector<QORSolverSet*> blades;
  std::vector<QORSolverNode*> ends;
  for (int i = 0; i < 3; ++i) {
    const Point middle(50 + 100 * i, 0, i ? 7.5 : 2.5);
    blades.push_back(session.NewBody());
    blades.back()->SetExtent(&middle.x, 61);
    ends.push_back(session.AddPoint(blades.back(), {100.0 * i, 0, 5}));
    if (!i) continue;
    const Point joint(100 * i, 0, 5);
    session.Tie(QORSolverCoincidence, session.AddLine(blades[i - 1], joint, Z), session.AddLine(blades[i], joint, Z));
    session.Tie(QORSolverCoincidence, session.AddPlane(blades[0], joint, Z), session.AddPlane(blades[i], joint, Z));
  }
  QORSolverNode* node = blades[0];
  QORSolverSession::SetDragOn(session.root, &node, 1);
  const Point grip(50, 0, 5);
  QORSolverSession::SetDragGrip(&grip.x);
  DragBy(-10.0, 40.0, 0.0);
  session.root->Evaluate(QORSolverSet::DragStep);
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(Near(solver::ElementOf(*ends[i]).point, {100.0 * i - 10, 40, 5}, 1e-6)) << i;
}

// A pantograph is drawn by a pin of its own, taken beside its axis, farther than the bars reach, and back again. The
// bars come back the way they went, to the same side.
TEST_F(SolverTest, PinTakenBesideItsAxisLeavesNoSide) {
  const Point top(125, 216.5, 0), along(191.5, -160.7, 0), low = 0.4 * top, across = 0.4 * along, tracer = low + across;
  auto bar = [&](const Point& from, const Point& to) {
    auto* one = session.NewBody();
    const Point middle = 0.5 * (from + to);
    one->SetExtent(&middle.x, 0.5 * Length(to - from) + 14);
    return one;
  };
  auto *first = bar({}, top), *second = bar(top, top + along), *third = bar(low, tracer),
       *fourth = bar(top + across, tracer);
  const Point middle = tracer + 12.5 * Z;
  body->SetExtent(&middle.x, 13);
  session.Hinge(ground, first, {});
  session.Hinge(first, second, top);
  session.Hinge(first, third, low);
  session.Hinge(second, fourth, top + across);
  for (auto* other : {fourth, body})
    session.Tie(QORSolverCoincidence, session.AddLine(third, tracer, Z), session.AddLine(other, tracer, Z));
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {}, Z), session.AddPlane(body, {}, Z));
  QORSolverNode *spot = session.AddPoint(body, tracer + Point(-3, 1, 0)), *node = body;
  std::vector<QORSolverNode*> lines;
  for (auto* one : {first, second, third}) lines.push_back(session.AddLine(one, tracer, one == first ? top : along));
  for (const Point& to : {Point(600, 400, 0), Point(100, 50, 0)}) {
    QORSolverSession::SetDragOn(session.root, &node, 1);
    const Point from = solver::ElementOf(*spot).point;
    for (int i = 1; i <= 5; ++i) {
      const Point now = solver::ElementOf(*spot).point, way = from + i / 5.0 * (to - from) - now;
      QORSolverSession::SetDragGrip(&now.x);
      DragBy(way.x, way.y, way.z);
      session.root->Evaluate(QORSolverSet::DragStep);
    }
  }
  auto direction = [&](int i) { return Unit(solver::ElementOf(*lines[i]).direction); };
  EXPECT_TRUE(Near(direction(1), direction(2), 1e-6));
  EXPECT_LT(Cross(direction(0), direction(1)).z, -0.5);
  EXPECT_TRUE(Near(solver::ElementOf(*spot).point, {100, 50, 0}, 1e-3));
}

// A rod on two balls joins two levers. Drawn beside its way by its upper side, it does not roll over.
TEST_F(SolverTest, DraggedRodDoesNotRoll) {
  auto *crank = session.NewBody(), *rocker = session.NewBody();
  const Point from(0, 60, 0), to(250, 90, 0), middle = 0.5 * (from + to), grip = middle + 6.0 * Z;
  body->SetExtent(&middle.x, 135);
  session.Hinge(ground, crank, {});
  session.Hinge(ground, rocker, {250, 0, 0});
  session.Tie(QORSolverCoincidence, session.AddPoint(crank, from), session.AddPoint(body, from));
  session.Tie(QORSolverCoincidence, session.AddPoint(rocker, to), session.AddPoint(body, to));
  QORSolverNode *end = session.AddPoint(crank, from), *up = session.AddLine(body, middle, Z), *node = body;
  QORSolverSession::SetDragOn(session.root, &node, 1);
  QORSolverSession::SetDragGrip(&grip.x);
  DragBy(30.0, 20.0, 0.0);
  session.root->Evaluate(QORSolverSet::DragStep);
  EXPECT_GT(solver::ElementOf(*end).point.x, 10);
  EXPECT_TRUE(Near(solver::ElementOf(*up).direction, Z, 0.2));
}

// --- Sessions ---

TEST(SolverSession, NestsAndGivesEverythingBack) {
  std::vector<std::unique_ptr<trial::Key>> keys;
  {
    Session drag;
    auto *ground = drag.NewBody(1), *body = drag.NewBody();
    auto* point = drag.AddPoint(body, {5, 0, 0});
    auto* tie = drag.Tie(QORSolverCoincidence, drag.AddPoint(ground, {0, 0, 0}), point);
    void* key = point->GetKey();
    int count = 0;
    EXPECT_EQ(QORSolverSession::AlreadyKnowsAsAPoint(key), point);
    EXPECT_EQ(QORSolverSession::AlreadyKnowsAsALine(key), nullptr);
    EXPECT_EQ(QORSolverSession::AlreadyKnowsAsANode(body->GetKey()), body);
    EXPECT_EQ(QORSolverSession::AlreadyKnowsAsAConstraint(tie->GetKey(), count)[0], tie);
    EXPECT_EQ(count, 1);
    QORSolverNode* node = body;
    QORSolverSession::SetDragOn(drag.root, &node, 1);
    {
      Session measuring;
      SetQORSolverTransform(nullptr);
      EXPECT_FALSE(QORSolverSession::DragIsActivated());
      EXPECT_EQ(QORSolverSession::AlreadyKnowsAsAPoint(key), nullptr);
    }
    EXPECT_TRUE(QORSolverSession::DragIsActivated());
    EXPECT_EQ(QORSolverSession::AlreadyKnowsAsAPoint(key), point);
    told = {};
    drag.root->Evaluate(QORSolverSet::DragStep);
    EXPECT_EQ(told.moves.size(), 1u) << "the functions of the drag are back";
    QORSolverSession::SetDragOff();
    QORSolverSession::Release();  // the end of the session does so once more, which does no harm
    for (auto& one : drag.keys) EXPECT_EQ(one->references, 0);
  }
  int count = 1;
  EXPECT_EQ(QORSolverSession::AlreadyKnowsAsAConstraint(&count, count), nullptr);
  EXPECT_EQ(count, 0);
}

TEST(SolverSession, KnowsWhatMovesOnlyWhileItRuns) {
  Session session;
  static void* key;
  auto *ground = session.NewBody(1), *body = session.NewBody(),
       *inner = new QORSolverSet(trial::Hold(session.NewKey()));
  key = body->GetKey();
  body->AddNode(inner);
  inner->AddNode(session.AddPoint(session.NewBody(), {5, 0, 0}));
  session.Tie(QORSolverCoincidence, session.AddPoint(ground, {0, 0, 0}), inner->GetChildren()[0]);
  SetQORSolverTransform([](const double(*m)[4], void* moved) {
    EXPECT_FALSE(QORSolverSession::IsAlreadyCurrentlyTransformed(moved));
    QORSolverSession::IsCurrentlyTransformed(moved);
    EXPECT_TRUE(QORSolverSession::IsAlreadyCurrentlyTransformed(moved));
    trial::HearMove(m, moved);
  });
  session.Solve();
  EXPECT_EQ(told.moves.size(), 1u) << "not again for the set inside";
  EXPECT_EQ(told.moves.count(key), 1u);
  EXPECT_FALSE(QORSolverSession::IsAlreadyCurrentlyTransformed(key));
}

TEST(SolverSession, BodiesThatNobodyCanMoveStay) {
  Session session;
  auto *ground = session.NewBody(1), *keyless = new QORSolverSet(nullptr);
  session.root->AddNode(keyless);
  auto* tie =
      session.Tie(QORSolverCoincidence, session.AddPoint(ground, {0, 0, 0}), session.AddPoint(keyless, {5, 0, 0}));
  EXPECT_EQ(session.Clashes({tie}), std::vector<int>{0});

  auto* merged = session.NewBody();
  merged->Absorb(keyless);
  EXPECT_EQ(keyless->GetFather(), nullptr);
  EXPECT_EQ(merged->GetChildren().size(), 1u);
  EXPECT_EQ(session.Clashes({tie}), std::vector<int>());
}

TEST(SolverSession, AsksForWhatWasLeftOpen) {
  Session session;
  auto *ground = session.NewBody(1), *body = session.NewBody();
  auto *floor = session.AddPlane(ground, {0, 0, 0}, Z), *top = session.AddPlane(body, {0, 0, 3}, Z);
  auto* distance = session.Tie(QORSolverDistance, floor, top, 10);
  SetQORSolverConstraintAlignment([](void*) { return QOR_ALIGNED_OPPOSITE; });
  SetQORSolverHalfSpace([](void*, void*) { return QOR_HALF_SPACE_NEGATIVE; });
  session.Solve();
  EXPECT_NEAR(top->GetMath()[2], -10, 1e-6);
  EXPECT_NEAR(top->GetMath()[5], -1, 1e-9);
  distance->SetAlign(0);
  distance->SetHalfSpace(0, 1);
  distance->SetValue(12);
  session.Solve();
  EXPECT_NEAR(top->GetMath()[2], -12, 1e-6) << "told that it is open: the nearest side";
}

TEST(Solver, SolvesNearlyAllRandomSystems) {
#ifdef __SANITIZE_ADDRESS__
  constexpr int count = 60;  // of which each takes a hundred times as long
#else
  constexpr int count = 1000;
#endif
  int solved = 0;
  for (int seed = 0; seed < count; ++seed) {
    double degrees = std::array{10, 90, 170}[seed % 3];  // how far the bodies are turned
    solved += trial::Puzzle(seed, 1 + seed % 4, degrees * Degree, 60).IsSolved();
  }
  EXPECT_GE(solved, 0.98 * count);
  RecordProperty("solved", solved);
}

// Slopes lead nowhere from where these bodies were thrown, unless they are placed one after the other.
TEST(Solver, PlacesBodiesInTurn) {
  for (unsigned seed : {1500u, 1632u}) EXPECT_TRUE(trial::Puzzle(seed, int(2 + seed % 5), 3, 5).IsSolved()) << seed;
}

// The same bodies up to ten metres away: each goes as far, and in the same direction.
TEST(Solver, MovesAlikeWhereverBodiesStand) {
  std::mt19937 random(3);
  int different = 0;
  for (int seed = 0; seed < 500; ++seed) {
    auto movesOf = [&](const Point& away) {
      trial::Puzzle puzzle(seed, 1 + seed % 4, 40 * Degree, 30);
      std::vector<Point> middles, moves;
      for (QORSolverNode* node : puzzle.session.root->GetChildren()) {
        auto* body = static_cast<QORSolverSet*>(node);
        Motion carried;
        carried.shift = away;
        trial::Throw(body, carried);
        Point middle = away + Point(10.0 * double(middles.size()), 5, -8);
        body->SetExtent(&middle.x, 40);
        middles.push_back(middle);
      }
      if (!puzzle.IsSolved()) return moves;
      for (size_t i = 0; i < middles.size(); ++i) {
        auto told = trial::told.moves.find(puzzle.session.root->GetChildren()[i]->GetKey());
        moves.push_back(told == trial::told.moves.end() ? Point() : told->second[0](middles[i]) - middles[i]);
      }
      return moves;
    };
    auto number = [&] { return double(random() % 20000) - 10000; };
    auto here = movesOf({0, 0, 0}), there = movesOf({number(), number(), number()});
    double most = 0, off = 0;
    for (size_t i = 0; i < std::min(here.size(), there.size()); ++i) {
      most = std::max(most, Length(here[i]));
      off = std::max(off, Length(there[i] - here[i]));
    }
    different += off > 0.01 * most + 1e-6;
  }
  EXPECT_LE(different, 2);  // on the edge between two ways, rounding decides
}

// Two feet on a floor that is bent by a hair: a shift alone would find both planes only a kilometre away.
TEST_F(SolverTest, DoesNotGoFarToKeepADirection) {
  double bend = 1e-5;
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {0, 0, 0}, Z), session.AddPoint(body, {0, 0, 10}));
  session.Tie(QORSolverCoincidence, session.AddPlane(ground, {100, 0, 0}, {std::sin(bend), 0, std::cos(bend)}),
              session.AddPoint(body, {100, 0, 0}));
  session.Solve();
  Motion move = MoveOf(body);
  EXPECT_LT(Length(move(Point(50, 0, 5)) - Point(50, 0, 5)), 10);
  EXPECT_NEAR(move(Point(0, 0, 10)).z, 0, 1e-6);
}

// Two bars on upright pins come to lie in one line, whichever elements were picked first. They meet halfway up.
TEST(Solver, JoinedBarsStayNearOnTheirPins) {
  for (int picked = 0; picked < 8; ++picked) {
    Session session;
    auto* ground = session.NewBody(1);
    auto join = [&](QORSolverNode* a, QORSolverNode* b, int number) {
      const bool second = picked >> number & 1;
      session.Tie(QORSolverCoincidence, second ? b : a, second ? a : b);
    };
    QORSolverNode* bars[2];
    for (int i : {0, 1}) {
      auto* body = session.NewBody();
      const Point pin = i ? Point(-20, 200, 0) : Point(), foot = pin + (i ? 120.0 : 20.0) * Z;
      const Point middle = foot + Point(70, 0, 8);
      body->SetExtent(&middle.x, 81);
      join(session.AddLine(ground, pin, Z), session.AddLine(body, foot, Z), i);
      bars[i] = session.AddLine(body, foot, X);
    }
    join(bars[0], bars[1], 2);
    session.Solve();
    for (auto* bar : bars) EXPECT_NEAR(solver::ElementOf(*bar).point.z, 70, 1e-3) << picked;
  }
}

// Many unknowns go another way through the core. One more without influence must not change the result.
TEST(Solver, MovesAlikeWithManyBodies) {
  struct Beads : solver::System {  // on a thread: neighbours are to be 10 apart

    explicit Beads(int more) : places(48), kept(48) {
      for (size_t i = 0; i < places.size(); ++i) places[i] = i % 2 ? std::sin(double(i)) : 7.0 * double(i / 2);
      unknowns = int(places.size()) + more;
      size = 100;
    }

    double Apart(size_t i, int k) const { return places[2 * i + 2 + size_t(k)] - places[2 * i + size_t(k)]; }

    std::vector<double> Errors() override {
      std::vector<double> errors;
      for (size_t i = 0; i + 1 < places.size() / 2; ++i) errors.push_back(std::hypot(Apart(i, 0), Apart(i, 1)) - 10);
      return errors;
    }

    std::vector<solver::Slope> Slopes() override {
      std::vector<solver::Slope> slopes;
      for (int i = 0; i + 1 < int(places.size()) / 2; ++i)
        for (int k : {0, 1}) {
          double slope = Apart(size_t(i), k) / std::hypot(Apart(size_t(i), 0), Apart(size_t(i), 1));
          slopes.push_back({i, 2 * i + k, -slope});
          slopes.push_back({i, 2 * i + 2 + k, slope});
        }
      return slopes;
    }

    void Keep() override { kept = places; }

    void Step(const std::vector<double>& step) override {
      for (size_t i = 0; i < places.size(); ++i) places[i] = kept[i] + step[i];
    }

    std::vector<double> places, kept;
  } few(0), many(1);

  EXPECT_LE(solver::Descend(few), 1e-9);
  EXPECT_LE(solver::Descend(many), 1e-9);
  for (size_t i = 0; i < few.places.size(); ++i) EXPECT_NEAR(few.places[i], many.places[i], 1e-7);
}
