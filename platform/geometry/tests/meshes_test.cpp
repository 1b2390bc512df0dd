#include <cmath>
#include <map>
#include <random>

#include "NumKit/QORMathTransformation.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORTransfoManager.h"
#include "geometry/filling.h"
#include "operations.h"

namespace {
using Outlines = std::vector<std::vector<QORMathPoint2D>>;

QORMathVector2D Place(const QORMathPoint2D& point) { return point - QORMathPoint2D(); }

double Cross(const QORMathVector2D& a, const QORMathVector2D& b) { return a.GetX() * b.GetY() - a.GetY() * b.GetX(); }

// Triangles that all turn the same way and have the area of the outlines cover them, each place once.
void ExpectFilled(const Outlines& outlines, int triangles, const std::string& name) {
  double area = 0, filled = 0;
  std::vector<QORMathPoint2D> corners;
  for (auto& outline : outlines)
    for (std::size_t i = 0; i < outline.size(); ++i) {
      area += Cross(Place(outline[i]), Place(outline[(i + 1) % outline.size()]));
      corners.push_back(outline[i]);
    }
  qor::Filling filling = qor::FillOutlines(outlines);
  for (auto& [a, b, c] : filling.triangles) {
    double part = Cross(corners[b] - corners[a], corners[c] - corners[a]);
    EXPECT_GT(part, 0) << name;
    filled += part;
  }
  EXPECT_TRUE(filling.isExact) << name;
  EXPECT_EQ(int(filling.triangles.size()), triangles) << name;
  EXPECT_NEAR(filled, area, 1e-9 * std::abs(area)) << name;
}

// By the divergence theorem: right only when every triangle turns outwards.
double Volume(const QORBodyMesh& mesh) {
  double six = 0;
  for (auto& [cell, figure] : mesh.faces)
    for (auto& [a, b, c] : figure->triangles)
      six += (figure->points[a] - QORMathO) * ((figure->points[b] - QORMathO) ^ (figure->points[c] - QORMathO));
  return six / 6;
}
}  // namespace

TEST_F(Geometry, MeshesKnowTheirCells) {
  auto mesh = GetBodyMesh(box, 0.1, 0.5);
  EXPECT_NEAR(Volume(*mesh), 48, 1e-9);
  ASSERT_EQ(mesh->faces.size(), 6u);
  ASSERT_EQ(mesh->edges.size(), 12u);
  ASSERT_EQ(mesh->vertices.size(), 8u);
  for (auto& [face, figure] : mesh->faces) {
    EXPECT_TRUE(box->domain(1)->contains(face));
    for (auto& point : figure->points) EXPECT_TRUE(face->box().IsContaining(point, 1e-9));
    for (auto& normal : figure->normals) EXPECT_GT(normal * (face->centre() - QORMathPoint(1, 2, 3)), 0);
  }
  for (auto& [edge, figure] : mesh->edges) ExpectNear(figure->points[0], edge->curve()->point(edge->parameter(1)));
  EXPECT_EQ(GetBodyMesh(box, 0.1, 0.5), mesh);
}

TEST_F(Geometry, SagDecidesHowCloseAMeshLies) {
  QORBody_var cylinder = Cylinder(3, 10);
  for (double sag : {0.2, 0.01, 0.2}) {  // back to coarse: no finer triangles are left over
    auto mesh = GetBodyMesh(cylinder, sag, 1);
    double exact = QORPI * 90;
    EXPECT_LT(Volume(*mesh), exact);
    EXPECT_GT(Volume(*mesh), exact * (1 - 2 * sag / 3));
    double gap = 0;
    auto& wall = *mesh->faces[0].figure;
    for (auto& [a, b, c] : wall.triangles)
      for (auto [i, j] : {std::pair(a, b), std::pair(b, c), std::pair(c, a)}) {
        QORMathPoint middle = (wall.points[i] + wall.points[j]) / 2;
        gap = std::max(gap, 3 - std::hypot(middle.GetX(), middle.GetY()));
      }
    EXPECT_LE(gap, sag);
    EXPECT_GE(gap, sag / 10);
  }
  ExpectError<QORInputError>([&] { GetBodyMesh(cylinder, 0, 1); });
}

struct Drawings : Operations {
  QORBody_var BodyOf(const std::vector<QORCell_var>& faces) {
    QORBody_var body = factory->createBody();
    for (auto& face : faces) {
      QORDomain_var domain = factory->createDomain(2, 3);
      body->addDomain(domain);
      domain->addCell(face, 1);
    }
    body->complete();
    return body;
  }

  double AreaOf(const QORCell_var& face) { return QORMassProperties3D(BodyOf({face})).wetArea(); }
};

// Copies in the same place share what is drawn of them, whichever is shown first and however finely.
TEST_F(Drawings, CopiesAreDrawnWhereTheyAre) {
  auto copyOf = [&](const QORBody_var& body, double distance) -> QORBody_var {
    QORTransfoManager copying(QORMathTransformation(QORMathVector(distance, 0, 0)), factory);
    copying.Add(body);
    copying.Run();
    return copying.ReadImage(body);
  };
  QORBody_var source = qor::CombineBodies(factory, qor::Combination::Remove, box, Cylinder(1, 6));
  QORBody_var copy = copyOf(source, 0), moved = copyOf(source, 100), second = copyOf(copy, 0);
  std::map<double, double> volumes;  // by sag
  for (auto& [body, sag] : {std::pair(copy, 0.1), {source, 0.01}, {moved, 0.1}, {source, 0.1}, {second, 0.01}}) {
    auto mesh = GetBodyMesh(body, sag, 1);
    double volume = Volume(*mesh);
    EXPECT_NEAR(volumes.try_emplace(sag, volume).first->second, volume, 1e-6);
    for (auto& [face, figure] : mesh->faces) {
      EXPECT_TRUE(body->domain(1)->contains(face));
      for (auto& point : figure->points) EXPECT_TRUE(face->box().IsContaining(point, 1e-6));
    }
  }
  EXPECT_GT(std::abs(volumes[0.1] - volumes[0.01]), 1e-3);

  QORBody_var both = BodyOf({source->cells(2).Next(), copy->cells(2).Next()});
  auto mesh = GetBodyMesh(both, 0.05, 1);
  ASSERT_EQ(mesh->faces.size(), 2u);
  EXPECT_EQ(mesh->faces[0].figure->triangles.size(), GetBodyMesh(source, 0.05, 1)->faces[0].figure->triangles.size());
  EXPECT_EQ(mesh->faces[0].figure->triangles, mesh->faces[1].figure->triangles);
}

// Round faces with all kinds of borders: those that are filled from their edges must meet the others without a gap.
TEST_F(Operations, MeshesOfRoundFacesAreClosed) {
  auto bar = [&](double x1, double x2, double x3, double x4) {  // from the front of the model to its back
    return qor::CreatePrism(factory, Polygon({{x1, -9, -1}, {x2, -9, -1}, {x3, -9, 11}, {x4, -9, 11}}), {0, 18, 0});
  };
  QORBody_var round = Cylinder(), cone = qor::CreateCone(factory, QORMathOIJK, 4, 2, 10);
  QORBody_var across = qor::CreateCylinder(factory, QORMathAxis({-9, 0, 5}, QORMathJ, QORMathK, QORMathI), 1, 18);
  QORTransfoManager mirror(QORMathTransformation(QORMathPlane(QORMathO, QORMathI, QORMathJ)), factory);
  auto keep = [&](const QORBody_var& body, const QORBody_var& part) {
    return qor::CombineBodies(factory, qor::Combination::Intersect, body, part);
  };
  auto drill = [&](const QORBody_var& body, const QORBody_var& hole) {
    return qor::CombineBodies(factory, qor::Combination::Remove, body, hole);
  };
  QORBody_var slanted = keep(round, bar(-9, 9, 0.5, -9));
  mirror.Add(slanted);
  mirror.Run();

  const struct {
    const char* name;
    QORBody_var body;
  } cases[] = {{"cylinder", round},
               {"cone", cone},
               {"cone with a point", qor::CreateCone(factory, QORMathOIJK, 4, 0, 10)},
               {"a half with a point", keep(qor::CreateCone(factory, QORMathOIJK, 4, 0, 10), bar(-9, 0, 0, -9))},
               {"less than a half", keep(round, bar(1, 9, 9, 1))},
               {"more than a half", keep(cone, bar(-1, 9, 9, -1))},
               {"with a slanted end", slanted},
               {"mirrored", mirror.ReadImage(slanted)},
               {"tube", drill(round, qor::CreateCylinder(factory, QORMathOIJK, 2, 10))},
               {"with a notch", drill(round, bar(-1, 1, 1, -1))},
               {"drilled across", drill(round, across)}};

  for (auto& [name, body] : cases) {
    auto mesh = GetBodyMesh(body, 0.1, 0.3);
    std::map<std::array<long, 6>, int> sides;  // from one point to the other, in micrometres
    for (auto& [face, figure] : mesh->faces)
      for (auto& triangle : figure->triangles)
        for (int i : {0, 1, 2}) {
          const QORMathPoint &a = figure->points[triangle[i]], &b = figure->points[triangle[(i + 1) % 3]];
          auto place = [](double x) { return std::lround(x * 1000); };
          std::array ends{place(a.GetX()), place(a.GetY()), place(a.GetZ()),
                          place(b.GetX()), place(b.GetY()), place(b.GetZ())};
          ++sides[ends];
          std::ranges::rotate(ends, ends.begin() + 3);
          --sides[ends];
        }
    EXPECT_TRUE(std::ranges::all_of(sides, [](auto& side) { return !side.second; })) << name;
    double volume = QORMassProperties3D(body).volume();
    EXPECT_NEAR(Volume(*mesh), volume, 0.03 * volume) << name;
    for (auto& [face, figure] : mesh->faces) {
      auto& [points, normals, triangles] = *figure;
      for (auto& [a, b, c] : triangles)
        for (int corner : {a, b, c})
          EXPECT_GE(((points[b] - points[a]) ^ (points[c] - points[a])) * normals[corner], 0) << name;
    }
  }
}

// Wherever its circle begins: the triangles follow the bends, and are not as short along the ring as across.
TEST_F(Operations, ThinRingsAreDrawnInLongTriangles) {
  for (const QORMathVector& towards : {QORMathI, -QORMathI, QORMathJ}) {
    QORCircle_var circle = factory->createCircle({QORMathO, towards, QORMathK ^ towards}, 20);
    QORBody_var ring = qor::CreateRevolution(factory, QORWireOperator(factory, {QORCurve_var(circle)}).GetResult(),
                                             {{1000, 0, 0}, QORMathJ}, QOR2PI);
    auto mesh = GetBodyMesh(ring, 0.2, 0.3);
    EXPECT_NEAR(Volume(*mesh) / QORMassProperties3D(ring).volume(), 1, 0.01);
    EXPECT_LT(mesh->faces[0].figure->triangles.size(), 30000u);
  }
}

// People type the places of what they draw with three decimals. So what is meant to stand flush with the side of a
// plate, or on its end, reaches a little beyond it, and leaves faces with tips that are thinner than any chord.
TEST_F(Drawings, FlatFacesAreDrawnWhole) {
  std::mt19937 random(7);
  auto below = [&](int end) { return double(random() % unsigned(end)); };
  for (int i = 0; i < 15; ++i) {
    const double angle = below(24) * QORPI / 12, width = 100, depth = 20 + below(60), radius = 4 + below(8);
    auto typed = [&](double x, double y, double z = 0) {
      auto round = [](double value) { return std::round(value * 1000) / 1000; };
      return QORMathPoint(round(x * std::cos(angle) - y * std::sin(angle)),
                          round(x * std::sin(angle) + y * std::cos(angle)), z);
    };
    auto disc = [&](double x, double y, double size, double height) {
      return qor::CreateCylinder(factory, {typed(x, y), QORMathI, QORMathJ, QORMathK}, size, height);
    };
    QORBody_var body = qor::CreatePrism(
        factory, Polygon({typed(0, 0), typed(width, 0), typed(width, depth), typed(0, depth)}), {0, 0, 8});
    for (auto& [pin, operation] : {std::pair(disc(width, depth / 2, depth / 2, 4), qor::Combination::Add),
                                   {disc(radius, radius, radius, 12), qor::Combination::Add},
                                   {disc(30, 0, radius, 4), qor::Combination::Add},
                                   {disc(60, depth - radius, radius, 5), qor::Combination::Remove}})
      body = qor::CombineBodies(factory, operation, body, pin);
    auto mesh = GetBodyMesh(body, 0.01, 0.1);
    for (auto& [cell, figure] : mesh->faces) {
      double drawn = 0;
      for (auto& [a, b, c] : figure->triangles)
        drawn += ((figure->points[b] - figure->points[a]) ^ (figure->points[c] - figure->points[a])) *
                 figure->normals[a] / 2;
      EXPECT_NEAR(drawn, AreaOf(cell), 0.01 * AreaOf(cell) + 0.01) << i;
    }
  }
}

TEST(Outlines, AreFilledAroundTheirHoles) {
  const std::vector<QORMathPoint2D> square{{0, 0}, {4, 0}, {4, 4}, {0, 4}};
  std::vector<QORMathPoint2D> repeating = square;
  repeating.insert(repeating.begin() + 2, 50000, square[1]);

  const struct {
    const char* name;
    Outlines outlines;
    int triangles;
  } cases[] = {{"corners on a straight side", {{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {3, 1}, {0, 1}}}, 4},
               {"hole", {square, {{1, 1}, {1, 2}, {2, 2}, {2, 1}}}, 8},
               {"a corner that is repeated", {repeating}, 2},
               {"hole at a corner", {square, {{0, 0}, {1, 2}, {2, 1}}}, 5},
               {"holes in a chain", {square, {{1, 1}, {1, 2}, {2, 2}}, {{2, 2}, {2, 3}, {3, 3}}}, 10},
               {"outline that leads to its hole and back",
                {{{0, 0}, {4, 0}, {4, 4}, {0, 4}, {0, 0}, {1, 1}, {1, 2}, {2, 2}, {2, 1}, {1, 1}}},
                8}};

  for (auto& one : cases) ExpectFilled(one.outlines, one.triangles, one.name);

  // Stars of any shape, with smaller ones in them.
  std::mt19937 random(5);
  std::uniform_real_distribution<> share(0.3, 1);
  auto star = [&](double x, double y, double radius, int corners, int sense) {
    std::vector<QORMathPoint2D> made;
    for (int i = 0; i < corners; ++i) {
      double angle = sense * 2 * QORPI * i / corners, reach = radius * share(random);
      made.emplace_back(x + reach * std::cos(angle), y + reach * std::sin(angle));
    }
    return made;
  };
  for (int round = 0; round < 100; ++round) {
    Outlines outlines{star(0, 0, 100, 5 + round, 1)};
    int corners = 5 + round;
    for (int x = -20; x <= 20; x += 10)
      for (int y = -10; y <= 10; y += 10) {
        outlines.push_back(star(x / 2., y / 2., 2, 3 + round % 7, -1));
        corners += 3 + round % 7;
      }
    ExpectFilled(outlines, corners + 2 * 15 - 2, std::to_string(round));
  }
}

TEST(Outlines, ThatCrossBoundWhatLiesWithinAll) {
  auto square = [](double x, double y, double size) {
    return std::vector<QORMathPoint2D>{{x, y}, {x + size, y}, {x + size, y + size}, {x, y + size}};
  };
  auto hole = [&](double x, double y, double size) {
    auto corners = square(x, y, size);
    std::ranges::reverse(corners);
    return corners;
  };

  const struct {
    const char* name;
    Outlines outlines;
    double area;
  } cases[] = {{"hole that reaches out", {square(0, 0, 4), hole(3, 1, 2)}, 14},
               {"hole that is larger", {square(0, 0, 4), hole(-1, -1, 6)}, 0},
               {"holes that overlap", {square(0, 0, 4), hole(1, 1, 1), hole(1.5, 1.5, 1)}, 14.25},
               {"holes that touch the outline", {square(0, 0, 4), hole(0, 0, 1), hole(1, 0, 1)}, 14},
               {"tip that is turned inside out", {{{-1, 0}, {4, 0}, {4, 4}, {0, 4}, {0, -1}}}, 16},
               {"nothing", {{}, {{1, 1}}, {{0, 0}, {4, 4}}}, 0}};

  for (auto& [name, outlines, area] : cases) {
    qor::FilledArea filled = qor::FillCrossing(outlines);
    double sum = 0;
    for (auto& [a, b, c] : filled.triangles) {
      double part = Cross(filled.points[b] - filled.points[a], filled.points[c] - filled.points[a]) / 2;
      EXPECT_GE(part, 0) << name;
      sum += part;
    }
    EXPECT_NEAR(sum, area, 1e-9) << name;
  }
}

TEST(Outlines, ThatCrossThemselvesAreFilledToo) {
  qor::Filling bow = qor::FillOutlines({{{0, 0}, {2, 2}, {2, 0}, {0, 2}}});
  EXPECT_FALSE(bow.isExact);
  EXPECT_EQ(bow.triangles.size(), 2u);
  for (auto& none : {Outlines{}, Outlines{{}}, Outlines{{{0, 0}, {1, 1}, {2, 2}}}})
    EXPECT_TRUE(qor::FillOutlines(none).triangles.empty());
}
