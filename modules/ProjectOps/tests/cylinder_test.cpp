#include <gtest/gtest.h>

#include <random>
#include <set>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "ProjectOps/cylinder/QORMapOperCyl.h"
#include "features/QORINamingContext.h"
#include "features/QORIStream.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORBodyTransformation.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORDomain.h"
#include "geometry/QORLine.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPlane.h"

#include "geometry/QORPointOnSurface.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORVertex.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "system/errors.h"

namespace {
struct CylinderMapping : testing::Test {
  static constexpr double pi = QORPI, length = 5 * QORPI;  // that of a quarter turn at radius 10

  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORZRKJournalList journal;
  QORMathAxis cylinder, plane;

  // Between two radii, from z = 0, open from the first direction on.
  QORBody_var Wall(double inner, double outer, double height, double angle = pi / 2) {
    QORBody_var around = qor::CreateCylinder(factory, QORMathOIJK, outer, height);
    QORBody_var core = qor::CreateCylinder(factory, QORMathOIJK, inner, height);
    QORBody_var ring = qor::CombineBodies(factory, qor::Combination::Remove, around, core);
    QORBody_var sector = qor::CreateBox(factory, {0, 0, 0}, {2 * outer, 2 * outer, height});
    if (angle > pi / 2) sector = qor::CreateBox(factory, {-2 * outer, 0, 0}, {2 * outer, 2 * outer, height});
    return qor::CombineBodies(factory, qor::Combination::Intersect, ring, sector);
  }

  QORBody_var Plate(double from = 10, double to = 12, double height = 20) {
    return qor::CreateBox(factory, {from, 0, 0}, {to, length, height});
  }

  QORBody_var Map(const QORBody_var& body, int mode, double angle = pi / 2, double unfolded = length) {
    journal.items.clear();
    QORMapOperCyl* mapping = CreateQORMapOperCyl(factory, body, mode, cylinder, plane, angle, unfolded, &journal);
    EXPECT_FALSE(mapping->GetResult());
    mapping->Run();
    QORBody_var result = mapping->GetResult();
    Remove(mapping);
    EXPECT_FALSE(mapping);
    EXPECT_EQ(result->check(), 0);
    QORCellTable faces = body->cells(2);
    EXPECT_EQ(journal.items.size(), std::size_t(faces.Size()));
    std::set<int> images;
    for (auto& item : journal.items) {
      EXPECT_EQ(item.type, JournalModification);
      EXPECT_TRUE(item.before == QORListValQORGeometry_var{faces.Next()});
      images.insert(item.after[1]->tag());
    }
    std::set<int> made;
    for (auto& face : result->cells(2)) made.insert(face->tag());
    EXPECT_EQ(images, made);
    return result;
  }

  static void ExpectSize(const QORBody_var& body, double volume, double area = 0) {
    std::unique_ptr<QORMassProperties3D> size(QORDynCreateMassProperties3D(body));
    EXPECT_NEAR(size->volume(), volume, 1e-5 * volume);
    if (area) {
      EXPECT_NEAR(size->wetArea(), area, 1e-5 * area);
    }
  }

  static int Planes(const QORBody_var& body) {
    int count = 0;
    for (QORCell_var face : body->cells(2)) count += !!QORPlane_var(face->geometry());
    return count;
  }

  static void ExpectBox(const QORBody_var& body, const QORMathPoint& low, const QORMathPoint& high) {
    EXPECT_LT(body->box().GetStartPoint().DistanceTo(low), 1e-4) << body->box();
    EXPECT_LT(body->box().GetEndPoint().DistanceTo(high), 1e-4) << body->box();
  }

  template <class Work>
  static void ExpectRefused(Work&& work) {
    QORError* error = qor::Guard(work);
    ASSERT_TRUE(error);
    EXPECT_TRUE(error->IsAKindOf("QORInputError"));
    Flush(error);
  }
};
}  // namespace

TEST_F(CylinderMapping, AWallUnfoldsIntoABox) {
  QORBody_var wall = Wall(10, 12, 20);
  QORBody_var flat = Map(wall, QORMapOperCyl::Unfold);
  ExpectSize(flat, 200 * pi);
  ExpectBox(flat, {10, 0, 0}, {12, length, 20});
  EXPECT_EQ(Planes(flat), 6);

  // With the result goes all that was made for it.
  QORINamingContext_var container = factory;
  int with = container->CountConnectors();
  flat->remove();
  int without = container->CountConnectors();
  Map(wall, QORMapOperCyl::Unfold)->remove();
  EXPECT_EQ(container->CountConnectors(), without);
  EXPECT_LT(without, with);

  // Both frames moved and turned.
  QORMathTransformation move = QORMathTransformation(QORMathVector(30, -5, 7)) *
                               QORMathTransformation(1., QORMathLine({1, 2, 3}, QORMathDirection(1, 1, 0)));
  std::unique_ptr<QORBodyTransformation> moving(QORDynCreateTransformation(factory, wall));
  moving->setTransformation(move);
  cylinder = move * QORMathOIJK;
  plane = {{1, 2, 3}, QORMathVector(0, 1, 0), QORMathVector(0, 0, 1), QORMathVector(1, 0, 0)};
  flat = Map(moving->GetResult(), QORMapOperCyl::Unfold);
  ExpectSize(flat, 200 * pi);
  ExpectBox(flat, {1, 12, 3}, {21, 14, 3 + length});
  EXPECT_EQ(Planes(flat), 6);
}

TEST_F(CylinderMapping, ABoxFoldsIntoAWallAndBack) {
  QORBody_var wall = Map(Plate(), QORMapOperCyl::Fold);
  ExpectSize(wall, 220 * pi, 242 * pi + 80);

  QORStreamArea* area = nullptr;
  ASSERT_EQ(QORIStream_var(factory)->Stream(area), S_OK);
  QORGeoFactory_var opened = qor::CreateGeoFactory();
  ASSERT_EQ(QORIStream_var(opened)->UnStream(area), S_OK);
  delete area;
  factory = opened;
  wall = opened->find(wall->tag());
  std::unique_ptr<QORBodyTransformation> moving(QORDynCreateTransformation(factory, wall));
  QORMathTransformation move(1., QORMathLine({1, 2, 3}, QORMathDirection(1, 1, 0)));
  moving->setTransformation(move);
  QORBody_var moved = moving->GetResult(), flat = Map(wall, QORMapOperCyl::Unfold);
  cylinder = move * cylinder;
  EXPECT_EQ(Planes(Map(moved, QORMapOperCyl::Unfold)), 6);
  EXPECT_EQ(Planes(flat), 6);
  ExpectSize(flat, 200 * pi);
  ExpectBox(flat, {10, 0, 0}, {12, length, 20});
}

TEST_F(CylinderMapping, HolesAreCarriedOver) {
  QORMathAxis across({0, length / 2, 10}, QORMathVector(0, 1, 0), QORMathVector(0, 0, 1), QORMathVector(1, 0, 0));
  QORBody_var drilled =
      qor::CombineBodies(factory, qor::Combination::Remove, Plate(), qor::CreateCylinder(factory, across, 2, 20));
  QORBody_var wall = Map(drilled, QORMapOperCyl::Fold);
  ExpectSize(wall, 211.2 * pi);
  EXPECT_EQ(GetBodyMesh(wall, 0.1, 0.3)->faces.size(), 7u);
  QORBody_var half =
      qor::CombineBodies(factory, qor::Combination::Remove, wall, qor::CreateBox(factory, {-1, -1, 10}, {20, 20, 30}));
  ExpectSize(half, 105.6 * pi);

  double middle = 11 * std::sqrt(0.5);
  QORMathAxis along({middle, middle, 0}, QORMathVector(1, 0, 0), QORMathVector(0, 1, 0), QORMathVector(0, 0, 1));
  QORBody_var bored = qor::CombineBodies(factory, qor::Combination::Remove, Wall(10, 12, 20),
                                         qor::CreateCylinder(factory, along, 0.5, 20));
  QORBody_var flat = Map(bored, QORMapOperCyl::Unfold);
  ExpectSize(flat, 614.0349);
  EXPECT_EQ(flat->cells(2).Size(), 7);
  EXPECT_EQ(Planes(flat), 6);

  // A bolt hole in sheet: the kernel's rim of it is a spline of many pieces.
  const double slant = std::sqrt(0.5);
  QORMathAxis outwards({40 * slant, 40 * slant, 15}, QORMathVector(-slant, slant, 0), QORMathVector(0, 0, 1),
                       QORMathVector(slant, slant, 0));
  bored = qor::CombineBodies(factory, qor::Combination::Remove, Wall(50, 53, 30),
                             qor::CreateCylinder(factory, outwards, 4, 20));
  ExpectSize(Map(bored, QORMapOperCyl::Unfold, pi / 2, 51.5 * pi / 2), 7129.6877);
}

// Start and end lie in one plane, and so do their images apart from each other.
TEST_F(CylinderMapping, HalfATurnUnfoldsToo) {
  QORBody_var flat = Map(Wall(10, 12, 20, pi), QORMapOperCyl::Unfold, pi, 10 * pi);
  ExpectSize(flat, 400 * pi);
  ExpectBox(flat, {10, 0, 0}, {12, 10 * pi, 20});
}

// Far beyond half a turn, from a profile that is turned about the axis.
TEST_F(CylinderMapping, AlmostAWholeTurnUnfolds) {
  const double angle = 1.85 * pi;
  QORListValQORCurve_var sides;
  const QORMathPoint corners[] = {{10, 0, 0}, {12, 0, 0}, {12, 0, 20}, {10, 0, 20}};
  for (int i = 0; i < 4; ++i) sides.Append(QORCurve_var(factory->createLine(corners[i], corners[(i + 1) % 4])));
  QORBody_var profile = QORWireOperator(factory, sides).GetResult();
  QORBody_var ring = qor::CreateRevolution(factory, profile, QORMathLine({0, 0, 0}, QORMathDirection(0, 0, 1)), angle);
  QORBody_var flat = Map(ring, QORMapOperCyl::Unfold, angle, 10 * angle);
  ExpectSize(flat, 400 * angle);
  ExpectBox(flat, {10, 0, 0}, {12, 10 * angle, 20});
  EXPECT_EQ(Planes(flat), 6);
  QORBody_var again = Map(flat, QORMapOperCyl::Fold, angle, 10 * angle);
  ExpectSize(again, 440 * angle);
}

TEST_F(CylinderMapping, FacesMayBeLaidOnGivenSurfaces) {
  QORBody_var wall = Wall(10, 12, 20);
  QORListPtrQORFace faces;
  QORListPtrQORSurface surfaces;
  QORFace_var inner;
  for (QORFace_var face : wall->cells(2)) {
    QORCylinder_var cylinder = face->geometry();
    if (cylinder && cylinder->radius() == 10) inner = face;
  }
  QORPlane_var chosen = factory->createPlane(QORMathPlane({10, 3, 3}, QORMathVector(0, 0, 1), QORMathVector(0, 1, 0)));
  faces.Append(inner);
  surfaces.Append(chosen);
  QORMapOperCyl* mapping = CreateQORMapOperCyl(factory, wall, QORMapOperCyl::Unfold, cylinder, plane, pi / 2, length,
                                               &journal, nullptr, nullptr, &faces, &surfaces);
  mapping->Run();
  QORBody_var flat = mapping->GetResult();
  EXPECT_EQ(flat->check(), 0);
  ExpectSize(flat, 200 * pi);
  for (auto& item : journal.items) EXPECT_EQ(QORCell_var(item.after[1])->geometry() == chosen, item.before[1] == inner);
  mapping->Run();  // once more, with nothing left of the first time
  ExpectSize(mapping->GetResult(), 200 * pi);
  Remove(mapping);
}

TEST_F(CylinderMapping, WiresAndPointsAreCarriedToo) {
  QORBody_var wire =
      QORWireOperator(factory, QORCurve_var(factory->createLine(QORMathPoint(10, 0, 0), QORMathPoint(10, length, 5))))
          .GetResult();
  QOREdge_var helix = Map(wire, QORMapOperCyl::Fold)->cells(1).Next();
  double middle = (helix->parameter(1) + helix->parameter(2)) / 2;
  EXPECT_LT(helix->curve()->point(middle).DistanceTo({10 * std::sqrt(0.5), 10 * std::sqrt(0.5), 2.5}), 1e-5);

  // The point on the plane does not go along.
  QORPlane_var flat = factory->createPlane(QORMathPlane({10, 0, 0}, QORMathVector(0, 1, 0), QORMathVector(0, 0, 1)));
  QORPointOnSurface_var point = factory->createPointOnSurface(flat, {length, 3});
  QORBody_var source = QORVertexOperator(factory, point).GetResult();
  QORVertex_var vertex = Map(source, QORMapOperCyl::Fold)->cells(0).Next();
  EXPECT_FALSE(point);
  EXPECT_FALSE(QORVertex_var(source->cells(0).Next())->nextPoint(nullptr));
  EXPECT_LT(QORPoint_var(vertex->geometry())->GetPoint().DistanceTo({0, 10, 3}), 1e-9);
}

// Folded about another radius than it is unfolded from, so the old surfaces are no images.
TEST_F(CylinderMapping, OnlyTheInverseBringsOldSurfacesBack) {
  QORBody_var wall = Map(Plate(), QORMapOperCyl::Fold);
  QORBody_var flat = Map(wall, QORMapOperCyl::Unfold, pi / 2, 2 * length);
  ExpectSize(flat, 400 * pi);
  ExpectBox(flat, {10, 0, 0}, {12, 2 * length, 20});
}

// Plates with slanted holes and balls cut out, wherever their frames lie.
TEST_F(CylinderMapping, FoldingAndUnfoldingGiveTheSameBody) {
  std::mt19937 random(3);
  auto between = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
  auto direction = [&] { return QORMathVector(between(-1, 1), between(-1, 1), between(-1, 1)); };
  for (int round = 0; round < 6; ++round) {
    SCOPED_TRACE(round);
    const double angle = between(0.5, 5.8), inner = between(5, 200), height = between(5, 50);
    const double around = between(0.5, 1.5) * inner * angle, thickness = between(1, 4);
    QORBody_var plate = qor::CreateBox(factory, {inner, 0, 0}, {inner + thickness, around, height});
    for (int i = 0; i < 4; ++i) {
      QORMathPoint place(inner + thickness / 2, between(0.1, 0.9) * around, between(0.1, 0.9) * height);
      QORMathPlane across(place, QORMathVector(1, between(-0.4, 0.4), between(-0.4, 0.4)));
      QORMathVector along = across.GetNormal();
      QORMathAxis axis(place + -3 * thickness * along, across.GetFirstDirection(), across.GetSecondDirection(), along);
      double size = between(0.2, 0.05 * height + 0.2);
      QORBody_var tool;
      QORError* error = qor::Guard([&] {
        tool = i == 3   ? qor::CreateSphere(factory, QORMathAxis(place, QORMathI, QORMathJ, QORMathK), size)
               : i == 2 ? qor::CreateCone(factory, axis, size, 2 * size, 6 * thickness)
                        : qor::CreateCylinder(factory, axis, size, 6 * thickness);
        plate = qor::CombineBodies(factory, qor::Combination::Remove, plate, tool);
      });
      Flush(error);  // tools may just touch each other
    }
    QORMathTransformation move = QORMathTransformation(direction() * 50) *
                                 QORMathTransformation(between(-3, 3), QORMathLine({0, 0, 0}, direction()));
    std::unique_ptr<QORBodyTransformation> moving(QORDynCreateTransformation(factory, plate));
    moving->setTransformation(move);
    plane = move * QORMathOIJK;
    cylinder = QORMathTransformation(between(-3, 3), QORMathLine({5, 2, 0}, direction())) * QORMathOIJK;
    if (round % 3 == 0)  // a left-handed frame
      cylinder = {cylinder.GetOrigin(), cylinder.GetFirstDirection(), cylinder.GetSecondDirection(),
                  -QORMathVector(cylinder.GetThirdDirection())};
    std::unique_ptr<QORMassProperties3D> size(QORDynCreateMassProperties3D(plate));
    QORBody_var wall = Map(moving->GetResult(), QORMapOperCyl::Fold, angle, around);
    QORBody_var flat = Map(wall, QORMapOperCyl::Unfold, angle, around);
    ExpectSize(flat, size->volume(), size->wetArea());
  }
}

TEST_F(CylinderMapping, WhatCannotBeCarriedOverIsRefused) {
  EXPECT_FALSE(CreateQORMapOperCyl(nullptr, Plate(), 0, cylinder, plane, 1, 1));
  ExpectRefused([&] { CreateQORMapOperCyl(factory, Plate(), 2, cylinder, plane, 1, 1); });
  ExpectRefused([&] { CreateQORMapOperCyl(factory, Plate(), 0, cylinder, plane, 0, 1); });
  ExpectRefused([&] { CreateQORMapOperCyl(factory, Plate(), 1, cylinder, plane, 1, 0); });

  struct {
    const char* what;
    QORBody_var body;
    int mode;
  } const cases[] = {
      {"no body", {}, 0},
      {"on the axis", qor::CreateBox(factory, {0, 0, 0}, {5, 5, 5}), 0},
      {"all round", qor::CreateTorus(factory, QORMathOIJK, 10, 2), 0},
      {"across the bound", qor::CreateBox(factory, {10, -5, 0}, {12, 5, 5}), 0},
      {"flat, on the axis", qor::CreateBox(factory, {-1, 0, 0}, {2, 5, 5}), 1},
      {"flat, longer than a turn", qor::CreateBox(factory, {10, 0, 0}, {12, 4.1 * length, 5}), 1},
  };

  for (auto& one : cases) {
    SCOPED_TRACE(one.what);
    QORMapOperCyl* mapping = CreateQORMapOperCyl(factory, one.body, one.mode, cylinder, plane, pi / 2, length);
    ExpectRefused([&] { mapping->Run(); });
    EXPECT_FALSE(mapping->GetResult());
    Remove(mapping);
  }
}
