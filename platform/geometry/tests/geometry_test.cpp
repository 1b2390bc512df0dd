#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation1D.h"
#include "geometry/QORBSplineSurface.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCone.h"
#include "geometry/QORCrvEvalLocal.h"
#include "geometry/QORCylinder.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORIBasicBodyFactory.h"
#include "geometry/QORLine.h"
#include "geometry/QORMathSetOfPointsNDTwoTangents.h"
#include "geometry/QORPLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPointOnCurve.h"
#include "geometry/QORRevolutionSurface.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/QORTorus.h"
#include "shapes.h"

namespace {
template <class I>
qor::Var<I> FirstOn(const QORBody_var& body) {
  for (auto& cell : body->cells(-1))
    if (qor::Var<I> geometry = cell->geometry()) return geometry;
  return {};
}
}  // namespace

TEST_F(Geometry, LinesAndCircles) {
  QORLine_var line = factory->createLine({1, 2, 3}, QORMathDirection(0, 0, 5));
  ExpectNear(line->point(4), {1, 2, 7});
  EXPECT_EQ(line->limits().low, -factory->modelSize());
  EXPECT_EQ(Segment({1, 2, 3}, {1, 2, 13})->limits().high, 10);

  QORCircle_var circle = factory->createCircle(QORMathPlane({1, 1, 0}, QORMathJ, QORMathK), 2, {0, QORPIBY2});
  ExpectNear(circle->point(0), {1, 3, 0});
  ExpectNear(circle->point({1, circle->limits()}), {1, 1, 2});
  QORCrvEvalLocal local;
  circle->evaluate(EvalFirstDerivative | EvalSecondDerivative, 0, local);
  ExpectNear(local.firstDerivative, {0, 0, 2});
  ExpectNear(local.secondDerivative, {0, -2, 0});
  EXPECT_FALSE(circle->isClosed());
  EXPECT_TRUE(factory->createCircle(QORMathOIJ, 2)->isClosed());
  ExpectError<QORInputError>([&] { Segment({1, 2, 3}, {1, 2, 3}); });
}

// On a free curve a ratio is a share of the length, a number is a parameter.
TEST_F(Geometry, RatiosMeasureLength) {
  QORCurve_var spline = factory->createSpline({{0, 0, 0}, {10, 0, 0}, {0, 1, 0}});
  QORCrvParam quarter(0.25, spline->limits());
  std::vector<QORMathPoint> points{spline->point(spline->limits().low)};
  std::vector<double> length{0};
  for (int i = 1; i <= 4000; ++i) {
    points.push_back(spline->point(QORCrvParam(i / 4000., spline->limits()).value()));
    length.push_back(length.back() + points[i].DistanceTo(points[i - 1]));
  }
  auto at = std::lower_bound(length.begin(), length.end(), length.back() / 4) - length.begin();
  ExpectNear(spline->point(quarter), points[at], 0.01);
  EXPECT_GT(spline->point(quarter.value()).DistanceTo(points[at]), 0.1);
  ExpectNear(factory->createPointOnCurve(spline, quarter)->GetPoint(), points[at], 0.01);
}

TEST_F(Geometry, SurfacesOfSolids) {
  QORMathAxis axis({1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 0, 0});
  QORCylinder_var cylinder = FirstOn<QORCylinder>(qor::CreateCylinder(factory, axis, 3, 10));
  EXPECT_EQ(cylinder->radius(), 3);
  EXPECT_EQ(cylinder->start(), 0);
  EXPECT_EQ(cylinder->end(), 10);
  ExpectNear(cylinder->GetAxis().GetThirdDirection(), {1, 0, 0});
  ExpectNear(cylinder->GetAxis().GetOrigin(), {1, 0, 0});
  EXPECT_TRUE(cylinder->isA(qor::RunsRoundAxis));
  QORSurParam found;
  EXPECT_GE(cylinder->invert({5, 9, 0}, found), 1);
  ExpectNear(cylinder->point(found), {5, 3, 0});

  QORTorus_var torus = FirstOn<QORTorus>(qor::CreateTorus(factory, axis, 5, 1));
  EXPECT_EQ(torus->radius(), 1);
  EXPECT_EQ(torus->majorRadius(), 5);
  EXPECT_EQ(FirstOn<QORSphere>(qor::CreateSphere(factory, axis, 4))->radius(), 4);

  // Whatever way the kernel describes a cone, its axis begins at the apex and runs into the used half.
  for (auto [low, high] : {std::pair(3., 1.), std::pair(1., 3.), std::pair(3., 0.)}) {
    QORCone_var cone = FirstOn<QORCone>(qor::CreateCone(factory, QORMathOIJK, low, high, 10));
    double apex = low > high ? 10 * low / (low - high) : -10 * low / (high - low);
    ExpectNear(cone->apex(), {0, 0, apex});
    ExpectNear(cone->GetAxis().GetThirdDirection(), {0, 0, low > high ? -1. : 1.});
    EXPECT_NEAR(cone->end() - cone->start(), 10, 1e-9);
    EXPECT_NEAR(cone->GetStartRadius(), std::min(low, high), 1e-9);
    EXPECT_NEAR(cone->semiAngle() + cone->complementAngle(), QORPIBY2, 1e-12);
  }
}

TEST_F(Geometry, SurfacesThatCurvesDraw) {
  QORCurve_var spline = factory->createSpline({{0, 0, 0}, {1, 1, 0}, {2, 0, 0}, {3, 1, 0}});
  QORTabulatedCylinder_var drawn = FirstOn<QORTabulatedCylinder>(qor::CreatePrism(factory, Wire(spline), {0, 0, 5}));
  ASSERT_TRUE(drawn);
  QORMathVector along = drawn->direction();
  EXPECT_TRUE(along.IsParallel(QORMathK));
  ExpectNear(drawn->point({0, 0}), {0, 0, 0});
  EXPECT_FALSE(drawn->isA(qor::RunsRoundAxis));
  QORCurve_var up = drawn->iso(2, 0);
  EXPECT_TRUE(QORLine_var(up));
  ExpectNear(up->point(3), QORMathO + 3 * along);
  ExpectNear(drawn->iso(1, 2)->point(0), QORMathO + 2 * along);
}

// Callers classify geometry by asking one type after the other.
TEST_F(Geometry, NothingAnswersMoreThanIsTrue) {
  QORGeometry_var plane = FirstOn<QORPlane>(box), cylinder = FirstOn<QORCylinder>(Cylinder());
  EXPECT_FALSE(QORElementarySurface_var(plane));
  EXPECT_TRUE(QORElementarySurface_var(cylinder));
  EXPECT_FALSE(QORRevolutionSurface_var(cylinder));
  EXPECT_FALSE(QORPlane_var(cylinder));
  EXPECT_TRUE(QORSurface_var(plane) && !QORCurve_var(plane));
  QORGeometry_var edge = box->cells(1).Next()->geometry();
  EXPECT_TRUE(QORLine_var(edge) && QORCurve_var(edge) && !QORCircle_var(edge) && !QORPoint_var(edge));
  EXPECT_TRUE(QORPoint_var(box->cells(0).Next()->geometry()));
  EXPECT_TRUE(QORGeometry_var(box) && !QORCell_var(box) && !QORSurface_var(box));
}

TEST_F(Geometry, AnEdgeKnowsItsImagesOnTheFacesBeside) {
  QOREdge_var rim = Cylinder()->cells(1).Next();
  QOREdgeCurve_var curve = rim->curve();
  EXPECT_TRUE(QORCircle_var(curve));
  EXPECT_TRUE(rim->vertex(1) == rim->vertex(2));
  auto curves = curve->curves();
  ASSERT_EQ(curves.Size(), 3);
  EXPECT_TRUE(curves[1] == curve);
  for (int i : {2, 3}) {
    QORPCurve_var image = curves[i];
    EXPECT_TRUE(curve->nextPCurve(image->surface(), nullptr) == image);
    EXPECT_FALSE(curve->nextPCurve(image->surface(), image));
    ExpectNear(image->point(1), curve->point(1));
  }
  // Those that were beside it in former bodies are forgotten.
  QORBody_var body = box;
  for (double place : {1, 2, 3}) {
    QORBody_var drill = qor::CreateCylinder(factory, QORMathAxis({1, place, 5}, QORMathI, QORMathJ, QORMathK), 0.1, 3);
    body = qor::CombineBodies(factory, qor::Combination::Remove, body, drill);
  }
  for (QOREdge_var edge : body->cells(1)) EXPECT_EQ(edge->curve()->curves().Size(), 3);
  // A sketched edge has no face yet; the p-curve is computed, but only on a plane that holds it.
  QOREdge_var drawn = factory->createEdge(QORCurve_var(Segment({0, 0, 0}, {3, 4, 0})));
  QORPLine_var on = drawn->curve()->nextPCurve(factory->createPlane(QORMathOIJ), nullptr);
  ASSERT_TRUE(on);
  EXPECT_NEAR(on->pointUV(5).v, 4, 1e-9);
  EXPECT_FALSE(drawn->curve()->nextPCurve(factory->createPlane(QORMathOJK), nullptr));
  QOREdge_var arc = factory->createEdge(QORCurve_var(factory->createCircle(QORMathOIJ, 100, {0.03, 0.03 + QORPI})));
  QORPCurve_var bow = arc->curve()->nextPCurve(factory->createPlane(QORMathOIJ), nullptr);
  EXPECT_NEAR(bow->box().GetEndPoint().GetY(), 100, 1e-6);
}

TEST_F(Geometry, MovedPCurvesKeepTheirPoints) {
  QORSurface_var plane = factory->createPlane(QORMathOIJ), other = factory->createPlane(QORMathOJK);
  QOREdge_var rim = Cylinder()->cells(1).Next();
  QORPCurve_var circle = rim->curve()->nextPCurve(factory->createPlane(QORMathPlane({0, 0, 10}, QORMathK)), nullptr);
  const double turnedAndSkewed[][6] = {{0, 2, -2, 0, 5, 1}, {1, 0, 1, 3, 0, 0}};
  QORMathSetOfPointsNDTwoTangents bend(2);
  bend.points = {{0, 0}, {1, 2}, {4, 0}};
  bend.firstTangent = {0, 1};
  bend.lastTangent = {1, 0};
  for (auto& curve : {QORPCurve_var(factory->createPLine(plane, {0, 0}, {3, 4})), circle,
                      QORPCurve_var(factory->createPSpline(plane, bend))})
    for (auto& by : turnedAndSkewed) {
      QORMathTransformation1D map;
      QORPCurve_var moved = curve->transfer(other, by, map);
      EXPECT_TRUE(moved->surface() == other);
      for (double end : {curve->limits().low, curve->limits().high}) {
        QORSurParam from = curve->pointUV(end), to = moved->pointUV(map.Apply(end));
        EXPECT_NEAR(to.u, by[0] * from.u + by[2] * from.v + by[4], 1e-9);
        EXPECT_NEAR(to.v, by[1] * from.u + by[3] * from.v + by[5], 1e-9);
      }
      moved->remove();
      EXPECT_FALSE(moved);
      EXPECT_TRUE(other);
    }
  QORSurLimits box = circle->box2D(circle->limits());
  EXPECT_NEAR(box.high.u - box.low.u, 6, 1e-6);
}

TEST_F(Geometry, TheBodyOfAPlaneHasNoEnd) {
  QORBody_var skin = qor::CreatePrism(factory, Wire(Segment({1, 2, 3}, {2, 2, 3})), {0, 4, 0});
  QORBody_var body = QORIBasicBodyFactory_var(factory)->createInfinitePlane(5, 11, skin, 0, 1, 0);
  ASSERT_EQ(body->cells(2).Size(), 1);
  QORFace_var face = body->cells(2).Next();
  EXPECT_TRUE(face->geometry() == skin->cells(2).Next()->geometry());
  ExpectNear(face->centre(), {1, 2, 3});
  EXPECT_GE(body->box().GetEndPoint().GetX(), factory->modelSize());
  EXPECT_EQ(body->domain(1)->GetLowDimension(), 2);
}
