#include <cmath>

#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPlane.h"
#include "operations.h"

namespace {
// Integrals over a flat region: of 1, x, y, x², y² and xy.
struct Region {
  double area, x, y, xx, yy, xy;

  // The rectangle from the origin; the triangle in its corner with equal legs; what a circle that touches both axes
  // leaves of that corner.
  static Region Rectangle(double a, double b) {
    return {a * b, a * a * b / 2, a * b * b / 2, a * a * a * b / 3, a * b * b * b / 3, a * a * b * b / 4};
  }

  static Region Triangle(double a) {
    double a3 = a * a * a / 6, a4 = a * a * a * a;
    return {a * a / 2, a3, a3, a4 / 12, a4 / 12, a4 / 24};
  }

  static Region Corner(double r) {
    double area = QORPI * r * r / 4, first = r * area - r * r * r / 3, r4 = r * r * r * r;
    double second = r * r * area - 2 * r4 / 3 + QORPI * r4 / 16, mixed = r * r * area - 2 * r4 / 3 + r4 / 8;
    return Rectangle(r, r) - Region{area, first, first, second, second, mixed};
  }

  static Region Disc(double r) {
    double area = QORPI * r * r;
    return {area, 0, 0, area * r * r / 4, area * r * r / 4, 0};
  }

  Region operator-(const Region& o) const { return {area - o.area, x - o.x, y - o.y, xx - o.xx, yy - o.yy, xy - o.xy}; }

  Region Moved(double dx, double dy) const {
    return {area,
            x + dx * area,
            y + dy * area,
            xx + 2 * dx * x + dx * dx * area,
            yy + 2 * dy * y + dy * dy * area,
            xy + dx * y + dy * x + dx * dy * area};
  }
};

// The same over solids that stand on such regions.
struct Solid {
  double volume = 0, first[3] = {}, second[3][3] = {};

  Solid& Add(const Region& r, double low, double high, int sign = 1) {
    double h = sign * (high - low), hz = sign * (high * high - low * low) / 2;
    double hzz = sign * (high * high * high - low * low * low) / 3;
    volume += r.area * h;
    const double firsts[] = {r.x * h, r.y * h, r.area * hz};
    const double seconds[3][3] = {
        {r.xx * h, r.xy * h, r.x * hz}, {r.xy * h, r.yy * h, r.y * hz}, {r.x * hz, r.y * hz, r.area * hzz}};
    for (int i = 0; i < 3; ++i) {
      first[i] += firsts[i];
      for (int j = 0; j < 3; ++j) second[i][j] += seconds[i][j];
    }
    return *this;
  }

  double Inertia(int i, int j) const {  // about the centre
    auto central = [&](int a, int b) { return second[a][b] - first[a] * first[b] / volume; };
    double trace = central(0, 0) + central(1, 1) + central(2, 2);
    return (i == j ? trace : 0) - central(i, j);
  }
};

void ExpectMass(const QORBody_var& body, const Solid& solid, double area) {
  std::unique_ptr<QORMassProperties3D> mass(QORDynCreateMassProperties3D(body));
  EXPECT_NEAR(mass->volume() / solid.volume, 1, 1e-9);
  EXPECT_NEAR(mass->wetArea() / area, 1, 1e-9);
  ExpectNear(mass->centreOfGravity(), QORMathPoint(solid.first[0], solid.first[1], solid.first[2]) / solid.volume);
  double c[3][3];
  mass->inertia().GetCoef(c[0][0], c[0][1], c[0][2], c[1][0], c[1][1], c[1][2], c[2][0], c[2][1], c[2][2]);
  for (int i = 0; i < 3; ++i)
    for (int j = 0; j < 3; ++j)
      EXPECT_NEAR(c[i][j] / solid.Inertia(2, 2), solid.Inertia(i, j) / solid.Inertia(2, 2), 1e-9);
}
}  // namespace

TEST_F(Operations, MassesAgreeWithClosedForms) {
  Region base = Region::Rectangle(20, 30);
  QORBody_var block = qor::CreateBox(factory, {0, 0, 0}, {20, 30, 40});
  auto corner = EdgesAt(block, {{0, 0, 20}});
  QORBody_var prism = qor::CreatePrism(factory, Polygon({{0, 0, 0}, {0, 30, 0}, {20, 30, 0}, {20, 0, 0}}), {0, 0, 40});
  QORBody_var tool = qor::CreateCylinder(factory, QORMathAxis({8, 9, 30}, QORMathI, QORMathJ, QORMathK), 5, 20);

  struct Case {
    const char* name;
    QORBody_var body;
    Solid solid;
    double area;
  };

  for (auto& [name, body, solid, area] :
       {Case{"cube", qor::CreateBox(factory, {0, 0, 0}, {10, 10, 10}), Solid().Add(Region::Rectangle(10, 10), 0, 10),
             600},
        Case{"box", block, Solid().Add(base, 0, 40), 5200},
        Case{"cylinder", Cylinder(3, 10), Solid().Add(Region::Disc(3), 0, 10), 78 * QORPI},
        Case{"prism with a pocket", qor::CombineBodies(factory, qor::Combination::Remove, prism, tool),
             Solid().Add(base, 0, 40).Add(Region::Disc(5).Moved(8, 9), 30, 40, -1), 5200 + 100 * QORPI},
        Case{"chamfered box", qor::ChamferEdges(factory, block, corner, 3),
             Solid().Add(base - Region::Triangle(3), 0, 40), 5200 - 9 + 40 * (std::sqrt(18) - 6)},
        Case{"filleted box", qor::FilletEdges(factory, block, corner, 3), Solid().Add(base - Region::Corner(3), 0, 40),
             5200 - 2 * (9 - QORPI * 9 / 4) + 40 * (QORPI * 1.5 - 6)}}) {
    SCOPED_TRACE(name);
    ExpectMass(body, solid, area);
  }
}

// A rod with a hole across it, nearly as wide as the rod. The figures are summed up over thin slices.
TEST_F(Operations, MassesAreRightWhereRoundWallsMeet) {
  for (double away : {0.0, 1e4}) {
    QORBody_var rod = qor::CreateCylinder(factory, QORMathAxis({away, 0, -30}, QORMathI, QORMathJ, QORMathK), 18, 60);
    QORBody_var drill =
        qor::CreateCylinder(factory, QORMathAxis({away - 36, 0, 0}, QORMathJ, QORMathK, QORMathI), 17, 72);
    QORBody_var drilled = qor::CombineBodies(factory, qor::Combination::Remove, rod, drill);
    std::unique_ptr<QORMassProperties3D> mass(QORDynCreateMassProperties3D(drilled));
    EXPECT_NEAR(mass->volume() / 32644.666794, 1, 1e-6);
    EXPECT_NEAR(mass->wetArea() / 9373.280903, 1, 1e-6);
    ExpectNear(mass->centreOfGravity(), {away, 0, 0}, 1e-6);
    double c[3][3];
    mass->inertia().GetCoef(c[0][0], c[0][1], c[0][2], c[1][0], c[1][1], c[1][2], c[2][0], c[2][1], c[2][2]);
    const double inertia[] = {19385162.0226, 18604809.3539, 5678612.3550};
    for (int i = 0; i < 3; ++i)
      for (int j = 0; j < 3; ++j) EXPECT_NEAR(c[i][j] / inertia[2], i == j ? inertia[i] / inertia[2] : 0, 1e-6);
  }
}

// The border of a round end passes a pole of the ball closely. Where the seam lies must not matter.
TEST_F(Operations, MassesOfBallsAreRightHoweverTheyAreTurned) {
  const QORMathVector axis(std::cos(0.02), 0, std::sin(0.02)), across = axis ^ QORMathJ;
  for (double turn : {0, 2, 3}) {
    const QORMathVector seam = std::cos(turn) * across + std::sin(turn) * QORMathVector(0, 1, 0);
    QORBody_var ball = qor::CreateSphere(factory, QORMathAxis({0, 0, 10}, seam, axis ^ seam, axis), 3);
    QORBody_var bar = qor::CombineBodies(factory, qor::Combination::Add, Cylinder(3, 10), ball);
    std::unique_ptr<QORMassProperties3D> mass(QORDynCreateMassProperties3D(bar));
    EXPECT_NEAR(mass->volume() / (108 * QORPI), 1, 1e-8);
    EXPECT_NEAR(mass->wetArea() / (87 * QORPI), 1, 1e-8);
  }
}

TEST_F(Operations, MassOfBodiesWithoutVolume) {
  QORBody_var sheet = qor::CreatePrism(factory, Wire(Segment({0, 0, 0}, {4, 0, 0})), {0, 6, 0});
  std::unique_ptr<QORMassProperties3D> mass(QORDynCreateMassProperties3D(sheet));
  EXPECT_EQ(mass->volume(), 0);
  EXPECT_NEAR(mass->wetArea(), 24, 1e-9);
  ExpectNear(mass->centreOfGravity(), {2, 3, 0});
  ExpectError<QOROperatorError>([&] { QORMassProperties3D(Wire(Segment({0, 0, 0}, {4, 0, 0}))).volume(); });
  EXPECT_EQ(QORDynCreateMassProperties3D(nullptr), nullptr);

  QORBody_var plane = QORSkinOperator(factory, factory->createPlane(QORMathPlane())).GetResult();
  ExpectNear(QORFace_var(plane->cells(2).Next())->centre(), {0, 0, 0});
}
