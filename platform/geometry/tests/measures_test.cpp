#include "geometry/QORCircle.h"
#include "geometry/QORDistanceMinTopo.h"
#include "geometry/QORMassProperties1D.h"
#include "geometry/QORPlane.h"
#include "geometry/QORProjection.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/QORTopTools.h"
#include "geometry/QORTopologicalOperator.h"
#include "geometry/operators/QORCurveToCanonic.h"
#include "geometry/operators/StaticGlobalRatio.h"
#include "operations.h"

TEST_F(Operations, ShortestWays) {
  QORCircle_var circle = factory->createCircle(QORMathPlane(), 5);
  QORPoint_var point = factory->createPoint({6, 8, 0});
  std::unique_ptr<QORDistanceMin> way(QORDynCreateDistanceMin(factory, point, circle, 1));
  EXPECT_NEAR(way->distance(), 5, 1e-9);
  ExpectNear(way->point(2), {3, 4, 0});
  EXPECT_NEAR(way->curveParameter(2), std::atan2(4, 3), 1e-9);
  way.reset(QORDynCreateDistanceMin(factory, point, circle, 1));
  way->setLimits(2, {0, 0.5});
  EXPECT_NEAR(way->curveParameter(2), 0.5, 1e-9);

  QORBody_var cylinder = Cylinder(10, 30);
  QORSurface_var lateral = cylinder->cells(2).Next()->geometry();
  way.reset(CreateDistanceMin(factory, factory->createPoint({3, 4, 2}), lateral, 1, 0));
  EXPECT_NEAR(way->distance(), 5, 1e-9);
  ExpectNear(lateral->point(way->surfaceParameter(2)), {6, 8, 2});
  EXPECT_EQ(CreateDistanceMin(factory, point, nullptr), nullptr);

  // From a corner of the box to the cylinder, right where the kernel closes it with a seam.
  QORBody_var other = qor::CreateBox(factory, {13, -8, 5}, {20, 0, 10});
  std::unique_ptr<QORDistanceMinTopo> cells(CreateDistanceMinTopo(factory, cylinder, other));
  EXPECT_NEAR(cells->distance(), 3, 1e-9);
  EXPECT_TRUE(cells->cell(1) == cylinder->cells(2).Next());
  EXPECT_TRUE(other->domain(1)->contains(cells->cell(2)));
}

TEST_F(Operations, ProjectionsComeNearestFirst) {
  QORSurface_var lateral = Cylinder(10, 30)->cells(2).Next()->geometry();
  QORPoint_var point = factory->createPoint({3, 4, 2});
  std::unique_ptr<QORProjection> feet(QORDynCreateProjection(factory, point, lateral));
  ASSERT_EQ(feet->solutions().Size(), 2);
  ExpectNear(feet->solutions()[1].point, {6, 8, 2});
  EXPECT_NEAR(feet->solutions()[2].distance, 15, 1e-9);
  feet.reset(QORDynCreateProjection(factory, point, lateral, &QORMathI));
  ASSERT_EQ(feet->solutions().Size(), 2);
  ExpectNear(feet->solutions()[1].point, {std::sqrt(84), 4, 2});
  feet.reset(QORDynCreateProjection(factory, point, lateral, &QORMathK));
  ExpectError<QOROperatorError>([&] { feet->solutions(); });
}

TEST_F(Operations, CurvesAreRecognised) {
  auto spline = [&](auto&& place) {
    QORListVal<QORMathPoint> points;
    for (int i = 0; i <= 40; ++i) points.Append(place(i / 40.));
    return factory->createSpline(points);
  };
  auto recognise = [&](const QORCurve_var& curve) {
    auto end = [&](double t) { return factory->createPoint(curve->point(t)); };
    std::unique_ptr<QORCurveToCanonic> operation(
        CreateCurveToCanonic(factory, curve, end(curve->limits().low), end(curve->limits().high), nullptr, 0));
    return operation->GetResult();
  };
  EXPECT_STREQ(recognise(spline([](double t) { return QORMathPoint(t, 2 * t, t * 5); }))->mathClass(), "QORMathLine");
  QORCircle_var circle =
      recognise(spline([](double t) { return QORMathPoint(5 * std::cos(3 * t), 0, 5 * std::sin(3 * t)); }));
  ASSERT_TRUE(circle);
  EXPECT_NEAR(circle->radius(), 5, 1e-4);
  ExpectNear(circle->point(circle->endAngle()), {5 * std::cos(3), 0, 5 * std::sin(3)}, 1e-4);
  EXPECT_FALSE(recognise(spline([](double t) { return QORMathPoint(t, t * t, 0); })));
}

// A quarter of a circle of length 2π, then a line of length 2π, drawn against its own sense.
TEST_F(Operations, PlacesOnWiresAreSharesOfLength) {
  QORCurve_var arc = factory->createCircle(QORMathPlane(), 4, {0, QORPIBY2});
  QORCurve_var line = Segment({-QOR2PI, 4, 0}, {0, 4, 0});
  QORBody_var wire = QORWireOperator(factory, QORListValQORCurve_var{arc, line}, {}, {1, -1}).GetResult();
  ExpectNear(StaticGlobalRatio::QORMathPointFromGR(wire, 0.25), {std::sqrt(8), std::sqrt(8), 0});
  ExpectNear(StaticGlobalRatio::QORMathPointFromGR(wire, 0.75), {-QORPI, 4, 0});
  for (double ratio : {0., 0.1, 0.6, 1.})
    EXPECT_NEAR(StaticGlobalRatio::QORGRFromMathPoint(wire, StaticGlobalRatio::QORMathPointFromGR(wire, ratio)), ratio,
                1e-9);
  QOREdge_var edge;
  double local = 0;
  StaticGlobalRatio::QORLocaleFromGR(wire, 0.6, edge, local);
  EXPECT_TRUE(edge->curve()->mathClass() == std::string("QORMathLine"));
  EXPECT_NEAR(local, 0.8, 1e-9);

  QORBody_var ring = QORWireOperator(factory, factory->createCircle(QORMathPlane(), 4)).GetResult();
  for (double ratio : {0., 0.4})
    EXPECT_NEAR(StaticGlobalRatio::QORGRFromMathPoint(ring, StaticGlobalRatio::QORMathPointFromGR(ring, ratio)), ratio,
                1e-9);

  ExpectError<QORBasicTopInputError>([&] { StaticGlobalRatio::QORMathPointFromGR(box, 0.5); });

  QORMassProperties1D length(arc);
  EXPECT_NEAR(length.GetLengthFromParams(QORPIBY2, 0), QOR2PI, 1e-9);
  EXPECT_NEAR(length.GetParamFromLength(-4, 1.5), 0.5, 1e-9);
}

TEST_F(Operations, BodiesOnGivenCells) {
  // All faces of the box but one, with no orientation given: neighbours agree, so their signs are those of the box or
  // all of them are opposite.
  QORListPtrQORCell cells;
  for (auto& cell : box->cells(2))
    if (cells.Size() < 5) cells.Append(cell);
  QORBody_var open;
  QORTopBodyTools::BuildBody(factory, cells, {}, open);
  ASSERT_EQ(open->GetNbDomains(), 1);
  int agree = 0;
  for (auto* cell : cells) agree += open->domain(1)->orientationOf(cell) * cell->bounded(box)[1].side;
  EXPECT_EQ(std::abs(agree), 5);
  EXPECT_EQ(QORTopBodyTools::GetDomainBoundingCells(open, 1).Size(), 4);
  EXPECT_EQ(QORTopBodyTools::GetDomainBoundingCells(open, 0).Size(), 0);
  EXPECT_EQ(QORTopBodyTools::GetDomainBoundingCells(box, 1).Size(), 0);

  QORFace_var face = cells[1];
  QORListValQOREdge_var edges = QORTopTools::GetAllEdges(face);
  EXPECT_EQ(edges.Size(), 4);
  for (auto& edge : edges) EXPECT_TRUE(QORTopTools::GetBnddFacesOnShell(edge, open->domain(1)).Locate(face));
  QORSurLimits limits = face->limits();
  EXPECT_EQ(QORTopologicalOperator::CalculatePosition({0.5, 0.5, limits}, face), 1);
  EXPECT_EQ(QORTopologicalOperator::CalculatePosition({0.5, 1, limits}, face), 0);
  EXPECT_EQ(QORTopologicalOperator::CalculatePosition({0.5, 1.1, limits}, face), -1);
}

TEST_F(Operations, VerticesAreMergedBeforeABodyHoldsThem) {
  QOREdge_var arc = factory->createEdge(QORCurve_var(factory->createCircle(QORMathPlane(), 1, {0, QORPI})));
  QOREdge_var chord = factory->createEdge(QORCurve_var(Segment({-1, 0, 0}, {1, 0, 0})));
  QORVertex_var gone = chord->vertex(1);
  QORTopologicalOperator::MergeVertices(arc->vertex(2), gone);
  QORTopologicalOperator::MergeVertices(arc->vertex(1), chord->vertex(2));
  EXPECT_FALSE(gone);
  EXPECT_TRUE(chord->vertex(1) == arc->vertex(2));

  QORDomain_var wire = factory->createDomain(1);
  for (auto& edge : {arc, chord}) wire->addCell(edge, 1);
  QORBody_var loop = factory->createBody();
  loop->addDomain(wire);
  loop->complete();
  EXPECT_EQ(loop->cells(0).Size(), 2);
  EXPECT_EQ(qor::CreatePrism(factory, loop, {0, 0, 1})->cells(3).Size(), 1);
  QOREdge_var other = factory->createEdge(QORCurve_var(Segment({1, 0, 0}, {2, 0, 0})));
  ExpectError<QORInputError>([&] { QORTopologicalOperator::MergeVertices(other->vertex(1), arc->vertex(1)); });
  ExpectError<QOROperatorError>([&] { QORTopologicalOperator::MergeVertices(arc->vertex(1), other->vertex(2)); });
  loop->remove();
  EXPECT_FALSE(arc);
}
