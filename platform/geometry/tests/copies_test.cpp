#include "NumKit/QORMathTransformation.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/documents/QORDocument.h"
#include "geometry/QORBodyTransformation.h"
#include "geometry/QORINewDuplicate.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPointOnCurve.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/QORTransfoManager.h"
#include "operations.h"

TEST_F(Operations, WhatCopiesShareIsCopiedOnce) {
  QORBody_var drilled = qor::CombineBodies(factory, qor::Combination::Remove, box, Cylinder(1, 6));
  for (auto& move : {QORMathTransformation(), QORMathTransformation(QORMathVector(1, 2, 3)),
                     QORMathTransformation(1., QORMathLine({1, 2, 3}, QORMathDirection(1, 1, 0))),
                     QORMathTransformation(QORMathPlane()), QORMathTransformation(QORMathPoint(1, 0, 0), 2)}) {
    QORTransfoManager manager(move, factory, QORCloneManager::AlwaysNew);
    manager.Add(drilled);
    manager.Add(box);
    for (auto& geometry : drilled->geometries()) manager.Add(geometry);
    manager.Run();
    QORBody_var image = manager.ReadImage(drilled), other = manager.ReadImage(box);
    EXPECT_EQ(image->check(), 0);
    QORCellTable expected = image->cells(-1);
    for (QORCell_var cell : drilled->cells(-1)) {
      QORCell_var copy = manager.ReadImage(cell);
      EXPECT_TRUE(copy == expected.Next());
      EXPECT_FALSE(copy == cell);
      EXPECT_TRUE(manager.ReadImage(cell->geometry()) == copy->geometry());
      if (QORFace_var face = cell) ExpectNear(QORFace_var(copy)->centre(), move * face->centre());
      EXPECT_EQ(other->domain(1)->contains(copy), box->domain(1)->contains(cell));
    }
    manager.WriteReport(&journal, JournalCreation);
    EXPECT_FALSE(manager.ReadImage(Cylinder()));
  }
}

TEST_F(Operations, OnlyAMoveMakesNewObjectsWhenOldOnesWillDo) {
  QORPlane_var plane = factory->createPlane(QORMathPlane());
  auto move = [&](double distance, int type, const QORGeometry_var& object) {
    QORTransfoManager manager(QORMathTransformation(QORMathVector(0, 0, distance)), factory, type);
    manager.Add(object);
    manager.Run();
    return manager.ReadImage(object);
  };
  EXPECT_TRUE(move(0, QORCloneManager::NewWhenChanged, plane) == plane);
  EXPECT_FALSE(move(0, 0, plane) == plane);
  QORPlane_var moved = move(1, QORCloneManager::NewWhenChanged, plane);
  EXPECT_FALSE(moved == plane);
  ExpectNear(moved->GetMathPlane().GetOrigin(), {0, 0, 1});
  EXPECT_TRUE(move(0, QORCloneManager::NewWhenChanged, box) == box);
}

TEST_F(Operations, LoneGeometryIsCopiedWithWhatItStandsOn) {
  QORCurve_var line = Segment({0, 0, 0}, {3, 0, 0});
  QORPointOnCurve_var point = factory->createPointOnCurve(line, 2);
  QORTransfoManager manager(QORMathTransformation(QORMathO, 2), factory);
  manager.Add(point);
  manager.Run();
  QORPointOnCurve_var copy = manager.ReadImage(point);
  ExpectNear(copy->GetPoint(), {4, 0, 0});
  EXPECT_TRUE(copy->curve() == manager.ReadImage(line));
  EXPECT_EQ(copy->curve()->limits().high, 6);

  QORPlane_var plane = factory->createPlane(QORMathPlane()), ready = factory->createPlane(QORMathPlane());
  QORBody_var skin = QORSkinOperator(factory, plane).GetResult();
  QORCloneManager cloning(factory);
  cloning.Add(plane, ready);
  cloning.Add(skin);
  cloning.Run();
  EXPECT_TRUE(QORBody_var(cloning.ReadImage(skin))->cells(2).Next()->geometry() == ready);
}

TEST_F(Operations, MovesAndDuplicatesAreJournaledWhole) {
  QORBody_var sheet = qor::CreatePrism(factory, Polygon({{0, 0, 0}, {4, 0, 0}, {4, 3, 0}}, false), {0, 0, 5});
  std::unique_ptr<QORBodyTransformation> moving(QORDynCreateTransformation(factory, sheet, &journal));
  moving->setTransformation(QORMathTransformation(QORMathVector(0, 0, 1)));
  QORBody_var moved = moving->GetResult();
  EXPECT_EQ(MadeFrom(sheet->cells(2).Next()), "23 face");
  ExpectTold(moved, {sheet});

  journal.items.clear();
  QORGeoFactory_var elsewhere = qor::CreateGeoFactory();
  QORZRKJournalList::SetJournal(&journal);
  std::unique_ptr<QORListValQORBaseUnknown_var> copies(QORINewDuplicate_var(sheet)->Duplicate(elsewhere));
  QORZRKJournalList::SetJournal(nullptr);
  QORBody_var copy = (*copies)[1];
  EXPECT_TRUE(copy->factory() == elsewhere);
  EXPECT_EQ(MadeFrom(sheet->cells(2).Next()), "21 face");
  ExpectTold(copy, {sheet});

  // Any container of a document leads to its geometry.
  QORDocument_var document = QORDocument::Create("copies.TestGeometry");
  QORBaseUnknown_var containers = document->GetCompoundContainer();
  QORIFactoryOfContainers_var(containers)->CreateContainer("ZRKGeom", "QORGeoFactory", "");
  copies.reset(QORINewDuplicate_var(box)->Duplicate(containers));
  EXPECT_EQ(QORDocument::Of(QORBody_var((*copies)[1])->factory()), document);
  document->Close();
}
