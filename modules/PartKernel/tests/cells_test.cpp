// What is asked about the cells of a body.
#include <gtest/gtest.h>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/testing/models.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCell.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORSurface.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/operators/QORGeoToTopOperator.h"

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

TEST_F(Cells, ComeWithAxesCentresAndPlanes) {
  enum { Unlimited, Limited, None };

  QORCurve_var curve = factory->createSpline({{5, 0, 0}, {7, 0, 4}, {5, 0, 9}, {6, 0, 12}});
  QORBody_var wave = QORWireOperator(factory, curve).GetResult();

  const struct {
    const char* what;
    QORBody_var body;  // its first face that is not flat counts
    int axis;
    QORMathPoint origin, start, end;
    bool hasCentre, hasPlane;
    QORMathPoint centre;
  } cases[] = {
      {"box", box, None, {}, {}, {}, false, false, {}},
      {"cylinder", qor::CreateCylinder(factory, QORMathOIJK, 3, 10), Limited, {}, {}, {0, 0, 10}, false, false, {}},
      {"cone",
       qor::CreateCone(factory, QORMathOIJK, 4, 2, 10),
       Limited,
       {0, 0, 20},
       {0, 0, 10},
       {},
       true,
       false,
       {0, 0, 20}},
      {"torus", qor::CreateTorus(factory, QORMathOIJK, 20, 5), Limited, {}, {0, 0, -5}, {0, 0, 5}, true, false, {}},
      {"sphere", qor::CreateSphere(factory, QORMathOIJK, 5), None, {}, {}, {}, true, false, {}},
      {"turned",
       qor::CreateRevolution(factory, wave, {{}, QORMathVector(0, 0, 1)}, 2),
       Unlimited,
       {},
       {},
       {},
       true,
       false,
       {}},
      {"drawn", qor::CreatePrism(factory, wave, {0, 8, 0}), Unlimited, {5, 0, 0}, {}, {}, true, true, {}}};

  for (auto& [what, body, axis, origin, start, end, hasCentre, hasPlane, centre] : cases) {
    SCOPED_TRACE(what);
    QORGeometry_var surface;
    for (const QORCell_var& face : body->cells(2))
      if (!surface || QORPlane_var(surface)) surface = Services::GetCellGeometry(face);
    int limited = 0;
    QORMathPoint foundOrigin, foundStart, foundEnd, foundCentre;
    QORMathDirection direction, unused;
    QORMathPlane plane;
    ASSERT_EQ(Services::GetMathAxis(surface, limited, foundOrigin, direction, foundStart, foundEnd), axis != None);
    EXPECT_EQ(bool(QORLine_var(Services::CreateAxis(factory, surface))), axis != None);
    EXPECT_EQ(limited, axis == Limited);
    EXPECT_LT(foundOrigin.DistanceTo(origin), 1e-6);
    if (limited) {
      // Either end may come first.
      EXPECT_LT(std::min(foundStart.DistanceTo(start), foundStart.DistanceTo(end)), 1e-6);
      EXPECT_NEAR(foundStart.DistanceTo(foundEnd), start.DistanceTo(end), 1e-6);
    }
    EXPECT_EQ(Services::GetMathExtremity(surface, foundCentre, unused), hasCentre);
    if (hasCentre && !hasPlane) {
      EXPECT_LT(foundCentre.DistanceTo(centre), 1e-6);
    }
    EXPECT_EQ(Services::GetMathPlanarSubElem(surface, plane), hasPlane);
    if (hasPlane) {
      EXPECT_NEAR(plane.GetNormal() * direction, 0, 1e-9);
    }
  }
}

TEST_F(Cells, ArePutIntoBodiesOfTheirOwn) {
  Services::Cells faces, edges;
  for (const QORCell_var& face : box->cells(2)) faces.Append(face);
  for (const QORCell_var& edge : QORCell_var(faces[1])->boundary()) edges.Append(edge);
  EXPECT_FALSE(Services::CreateInternalBody(factory, box, {}));

  int labelCode = 7;
  QORBody_var sheet = Services::CreateInternalBody(factory, box, {faces[1], faces[2]}, {}, labelCode);
  EXPECT_EQ(labelCode, 0);
  EXPECT_EQ(sheet->cells(2).Size(), 2);
  EXPECT_TRUE(sheet->cells(2).Next() == faces[1]);
  QORBody_var wire = Services::CreateInternalBody(factory, nullptr, {edges[1], edges[2]}, {-1, 1}, labelCode);
  EXPECT_EQ(wire->domain(1)->orientationOf(edges[1]), -1);
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] {
              Services::CreateInternalBody(factory, box, {edges[1], faces[1]});
            }),
            "initialCell->GetDimension() == dimension");

  QORFace_var top = faces[1];
  QORMathPlane plane = Services::GetPlane(top);
  const QORGeometry_var lone[] = {factory->createPoint({1, 2, 3}),
                                  factory->createLine({0, 0, 0}, QORMathPoint(1, 2, 3)), factory->createPlane(plane)};
  for (int dimension : {0, 1, 2})
    EXPECT_EQ(Services::CreateInternalBody(factory, lone[dimension])->cells(dimension).Size(), 1);
  EXPECT_EQ(TextOfError<QORMfErrAssertFailed>([&] { Services::CreateInternalBody(factory, box); }), "!!body");

  QORMathDirection normal;
  QORMathVector alongU, alongV;
  auto project = [&](double distance) {
    QORMathPoint point = plane.GetOrigin() + QORMathVector(plane.GetNormal()) * distance;
    return Services::GetFaceProjection(top, factory->createPoint(point), box, factory, normal, alongU, alongV);
  };
  EXPECT_EQ(project(2000), 0);
  EXPECT_EQ(project(3), Services::GetFaceOrientation(top, box));
  EXPECT_NEAR(std::fabs(normal * plane.GetNormal()), 1, 1e-9);
}
