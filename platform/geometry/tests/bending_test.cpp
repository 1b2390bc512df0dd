#include "NumKit/QORMathTransformation1D.h"
#include "NumKit/plane/QORMathTransformation2D.h"
#include "features/QORIStream.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORMathNonLinearTransformation.h"
#include "geometry/QORNonLinearTransfoPCurve.h"
#include "geometry/QORNonLinearTransfoSurface.h"
#include "geometry/QORPLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORTransfoManager.h"
#include "operations.h"

namespace {
struct Bending : Operations {
  QORBody_var Image(const QORMathNonLinearTransformation& map, const QORBody_var& body) {
    QORTransfoManager manager(map, factory);
    manager.Add(body);
    manager.Run();
    for (QORCell_var cell : body->cells(-1)) EXPECT_TRUE(manager.ReadImage(cell)) << cell->GetDimension();
    return manager.ReadImage(body);
  }

  void ExpectSize(const QORBody_var& body, double volume, double area) {
    std::unique_ptr<QORMassProperties3D> size(QORDynCreateMassProperties3D(body));
    EXPECT_NEAR(size->volume(), volume, 1e-6 * volume);
    EXPECT_NEAR(size->wetArea(), area, 1e-6 * area);
    EXPECT_EQ(body->check(), 0);
  }

  QORBody_var plate = qor::CreateBox(factory, {10, 0, 0}, {12, 5 * QORPI, 20});
  QORMathCylindricDeformationUnfolded bend{0.1};  // a quarter turn
  QORMathCylindricDeformationFolded straighten{10};
};
}  // namespace

TEST_F(Bending, WhatIsBentCanBeStraightenedAgain) {
  QORBody_var wall = Image(bend, plate);
  ExpectSize(wall, 220 * QORPI, 242 * QORPI + 80);
  QORBody_var flat = Image(straighten, wall);
  ExpectSize(flat, 200 * QORPI, 2 * (2 * 5 * QORPI + 2 * 20 + 5 * QORPI * 20));
  for (QOREdge_var edge : flat->cells(1)) EXPECT_TRUE(QORLine_var(edge->curve()));
  ExpectNear(flat->box().GetStartPoint(), {10, 0, 0}, 1e-5);
  ExpectNear(flat->box().GetEndPoint(), {12, 5 * QORPI, 20}, 1e-5);
}

TEST_F(Bending, BentBodiesAreBodiesLikeOthers) {
  QORMathAxis across({0, 8, 10}, QORMathVector(0, 1, 0), QORMathVector(0, 0, 1), QORMathVector(1, 0, 0));
  QORBody_var drilled =
      qor::CombineBodies(factory, qor::Combination::Remove, plate, qor::CreateCylinder(factory, across, 2, 20));
  QORBody_var wall = Image(bend, drilled);
  EXPECT_EQ(wall->cells(2).Size(), 7);
  // The hole grows with the distance from the axis.
  std::unique_ptr<QORMassProperties3D> size(QORDynCreateMassProperties3D(wall));
  EXPECT_NEAR(size->volume(), 211.2 * QORPI, 1e-3);
  EXPECT_EQ(wall->check(), 0);
  EXPECT_GT(GetBodyMesh(wall, 0.1, 0.3)->faces.size(), 6u);
  QORBody_var low =
      qor::CombineBodies(factory, qor::Combination::Remove, wall, qor::CreateBox(factory, {-1, -1, 5}, {20, 20, 30}));
  ExpectSize(low, 55 * QORPI, 77 * QORPI + 20);
}

TEST_F(Bending, BentGeometryIsSavedWithWhatItWasMadeOf) {
  QORBody_var wall = Image(bend, plate);
  QORNonLinearTransfoSurface_var surface = wall->cells(2).Next()->geometry();
  ASSERT_TRUE(surface);
  QORPlane_var plane = surface->baseSurface();
  QORPLine_var line = factory->createPLine(plane, {0, 0}, {3, 4});
  QORNonLinearTransfoPCurve_var curve = factory->createNonLinearTransfoPCurve(
      line, 0, 0, QORMathCylindricDeformationUnFolded2D(0.1, QORPI), factory->createPlane(QORMathPlane()));

  QORStreamArea* area = nullptr;
  ASSERT_EQ(QORIStream_var(factory)->Stream(area), S_OK);
  QORGeoFactory_var other = qor::CreateGeoFactory();
  ASSERT_EQ(QORIStream_var(other)->UnStream(area), S_OK);
  delete area;
  QORNonLinearTransfoSurface_var readSurface = other->find(surface->tag());
  EXPECT_EQ(readSurface->baseSurface()->tag(), plane->tag());
  ExpectNear(readSurface->point({1, 1}), surface->point({1, 1}));
  EXPECT_TRUE(QORBody_var(other->find(wall->tag()))->cells(2).Next()->geometry() == readSurface);
  QORNonLinearTransfoPCurve_var readCurve = other->find(curve->tag());
  ExpectNear(readCurve->point(2.5), {1.5 * std::cos(0.2), 1.5 * std::sin(0.2), 0}, 1e-8);
  EXPECT_TRUE(QORPLine_var(readCurve->basePCurve()));
}

// The inner side of the plate is laid on the cylinder of a wall that was there before.
TEST_F(Bending, GivenImagesAreUsed) {
  QORCylinder_var ready;
  for (QORCell_var face : Cylinder(10, 20)->cells(2))
    if (!ready) ready = face->geometry();
  for (bool isRight : {true, false}) {
    QORTransfoManager manager(bend, factory);
    QORFace_var inner;
    for (QORFace_var face : plate->cells(2))
      if (std::abs(face->centre().GetX() - 10) < 1e-9) inner = face;
    manager.Add(inner->geometry(), ready);
    // Wrong parameters are not believed.
    QORPlane_var plane = inner->geometry();
    auto place = [&](const QORSurParam& from) {
      QORSurParam at;
      ready->invert(bend.Eval(plane->point(from)), at);
      if (at.u > QORPI) at.u -= QOR2PI;
      return at;
    };
    const QORSurParam at[] = {place({0, 0}), place({1, 0}), place({0, 1})};
    double from[] = {0, 0, 1, 0, 0, 1}, to[] = {at[0].u, at[0].v, at[1].u, at[1].v, at[2].u, at[2].v + !isRight};
    manager.SetTransfoUV(plane, QORMathTransformation2D(from, to));
    manager.Add(plate);
    manager.Run();
    QORBody_var wall = manager.ReadImage(plate);
    EXPECT_TRUE(QORCell_var(manager.ReadImage(inner))->geometry() == ready);
    ExpectSize(wall, 220 * QORPI, 242 * QORPI + 80);
  }
}
