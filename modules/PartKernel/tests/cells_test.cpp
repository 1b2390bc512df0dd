// What is asked about the cells of a body.
#include <gtest/gtest.h>

#include "NumKit/QORMathAxis.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/tests/fixtures.h"
#include "geometry/QORCell.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORSurface.h"
#include "geometry/QORTopBodyTools.h"

using Services = QORMfTopoServices;

struct Cells : testing::Test {
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBody_var box = qor::CreateBox(factory, {0, 0, 0}, {2, 4, 6});
  QORBody_var Part(int dimension, int count) {
    QORCellTable cells = box->cells(dimension);
    QORListPtrQORCell taken;
    for (int i = 0; i < count; ++i) taken.Append(cells.Next());
    QORBody_var body;
    QORTopBodyTools::BuildBody(factory, taken, QORRawCollint(), body);
    return body;
  }
};

TEST_F(Cells, AreCountedByKind) {
  struct {
    QORBody_var body;
    QORRawCollint counts;  // faces, border edges, wire edges, border vertices, inner edges, inner and wire vertices
    short dimension;
  } cases[] = {{box, {6, 0, 0, 0, 12, 8, 0}, 3},
               {Part(2, 1), {1, 4, 0, 0, 0, 4, 0}, 2},
               {Part(1, 1), {0, 0, 1, 2, 0, 0, 0}, 1},
               {qor::CreateSphere(factory, QORMathOIJK, 1), {1, 0, 0, 0, 0, 0, 0}, 3}};
  for (auto& [body, expected, dimension] : cases) {
    Services::Cells cells;
    QORRawCollint types, counts, isNamed;
    int named = 0, all = 0;
    int listed = Services::GetBodyGNCells(body, 2, cells, types, counts, isNamed, named);
    for (int count : expected) all += count;
    EXPECT_EQ(counts, expected);
    EXPECT_EQ(listed, all);
    EXPECT_EQ(named, expected[1] + expected[2] + expected[3] + expected[4]);
    EXPECT_EQ(Services::GetLowDimension(body), dimension);
  }
  Services::Cells cells;
  QORRawCollint ignored;
  int named = 0;
  EXPECT_EQ(TextOfError<QORMfErrInternalError>(
                [&] { Services::GetBodyGNCells(box, 3, cells, ignored, ignored, ignored, named); }),
            "inlavlid mode");
}

TEST_F(Cells, KnowTheirNeighbours) {
  QORFace_var face = box->cells(2).Next();
  QOREdge_var edge = face->boundary()[1];
  Services::Cells beside = Services::GetBoundedCells({edge}, box);
  ASSERT_EQ(beside.Size(), 2);
  EXPECT_TRUE(Services::GetCommonEdge(beside[1], beside[2], nullptr) == edge);
  EXPECT_EQ(Services::GetBoundaryCells(beside).Size(), 7);
  EXPECT_EQ(Services::GetSharpness(edge, box), 1);
  EXPECT_EQ(Services::GetSharpness(edge, Part(2, 1)), 2);
  for (QORFace_var side : box->cells(2)) {
    QORMathVector outwards = side->centre() - QORMathPoint(1, 2, 3);
    double along = outwards * QORMathVector(QORSurface_var(side->geometry())->normal({}));
    EXPECT_EQ(Services::GetFaceOrientation(side, box), along > 0 ? 1 : -1);
  }
  EXPECT_EQ(Services::GetFaceOrientation(face, Part(2, 1)), 0);

  QORListPtrQORCell faces;
  for (QORFace_var around : beside) faces.Append(around);
  QORListPtrQORCell common = Services::GetCommonNeighbors(faces);
  ASSERT_EQ(common.Size(), 1);
  EXPECT_TRUE(edge == common[1]);
  common[1]->Release();
}
