#include "geometry/hybrid_operators.h"

#include "geometry/QORCircle.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORMassProperties1D.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORMathSetOfPointsNDTwoTangents.h"
#include "geometry/QORPointOnSurface.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/curve_sampling.h"
#include "operations.h"

namespace {
struct HybridOperators : Operations {
  QORBody_var Arc(double radius, double height = 0, double from = 0, double to = QORPIBY2) {
    QORMathPlane plane({0, 0, height}, QORMathI, QORMathJ);
    return QORWireOperator(factory, QORCurve_var(factory->createCircle(plane, radius, {from, to}))).GetResult();
  }

  // The round face of a cylinder, without its ends.
  QORBody_var Tube(double radius, double height) {
    QORListPtrQORCell round;
    for (QORCell_var face : Cylinder(radius, height)->cells(2))
      if (QORCylinder_var surface = face->geometry()) round.Append(face);
    QORBody_var tube;
    QORTopBodyTools::BuildBody(factory, round, {}, tube);
    return tube;
  }

  static double LengthOf(const QORBody_var& wires) {
    double length = 0;
    for (QOREdge_var edge : wires->cells(1))
      length += QORMassProperties1D(edge->curve()).GetLengthFromParams(edge->parameter(1), edge->parameter(2));
    return length;
  }

  static double AreaOf(const QORBody_var& sheet) { return QORMassProperties3D(sheet).wetArea(); }
};
}  // namespace

TEST_F(HybridOperators, SweepsKeepTheParametersOfBothCurves) {
  QORBody_var profile = Polygon({{50, 0, 0}, {50, 0, 20}}, false), arc = Arc(50);
  QORBody_var tangent = Polygon({{50, 0, 0}, {50, 30, 0}}, false);
  QORBody_var guide = qor::ResultOf(CreateHybWireAssembly(factory, {arc, tangent}));
  ASSERT_EQ(guide->GetNbDomains(), 1);
  QORBody_var walls = qor::ResultOf(CreateFrFTopologicalSweep(factory, profile, guide, &journal));
  EXPECT_NEAR(AreaOf(walls), 20 * (25 * QORPI + 30), 1e-3);
  ExpectTold(walls, {});
  for (QORFace_var face : walls->cells(2)) {
    QORSurface_var surface = face->geometry();
    double v = surface->limits().high.v / 3;
    bool isFlat = std::abs(surface->limits().high.v - 30) < 1e-6;
    ExpectNear(surface->point({7, v}), isFlat ? QORMathPoint(50, v, 7) : QORMathPoint(50 * cos(v), 50 * sin(v), 7),
               1e-4);
  }
  // A line on the line before it does not continue it.
  EXPECT_EQ(qor::ResultOf(CreateHybWireAssembly(factory, {tangent, tangent}))->GetNbDomains(), 2);
}

TEST_F(HybridOperators, ProjectionsShowTheNearSide) {
  QORBody_var tube = Tube(50, 40);
  for (double turn : {0., 1., 3.}) {  // at 0 the wire lies over the place where the kernel closes the tube
    QORMathVector out(cos(turn), sin(turn), 0), along(-sin(turn), cos(turn), 0);
    QORMathPoint centre = QORMathPoint(0, 0, 20) + out * 50;
    QORMathVector up(0, 0, 5);
    QORBody_var label = Polygon(
        {centre - along * 10 - up, centre + along * 10 - up, centre + along * 10 + up, centre - along * 10 + up});
    QORMathDirection direction(out);
    journal.items.clear();
    QORBody_var image = qor::ResultOf(CreateHybProject(factory, label, tube, &direction, &journal));
    ASSERT_TRUE(image);
    EXPECT_EQ(image->GetNbDomains(), 1);
    EXPECT_NEAR(LengthOf(image), 20 + 200 * asin(0.2), 1e-4);
    ExpectTold(image, {});
    QORBody_var laid = QORLayDownOperator(factory, image, tube).GetResult();
    ASSERT_TRUE(laid);
    EXPECT_NEAR(LengthOf(laid), LengthOf(image), 1e-4);
    for (QOREdge_var edge : laid->cells(1))
      EXPECT_TRUE(edge->curve()->nextPCurve(tube->cells(2).Next()->geometry(), {}));
  }
  QORMathDirection up(0, 0, 1);
  EXPECT_FALSE(qor::ResultOf(CreateHybProject(factory, Polygon({{0, 0, 0}, {9, 0, 0}}, false), tube, &up)));

  QORBody_var point = QORVertexOperator(factory, factory->createPoint({60, 0, 10})).GetResult();
  QORVertex_var foot = qor::ResultOf(CreateHybProject(factory, point, tube))->cells(0).Next();
  QORPointOnSurface_var place = foot->nextPoint(nullptr);
  ASSERT_TRUE(place);
  ExpectNear(place->GetPoint(), {50, 0, 10}, 1e-6);
}

TEST_F(HybridOperators, CrossingBodiesGivesWiresThatBoundFaces) {
  QORBody_var wall = qor::CreatePrism(factory, Polygon({{1, -9, -9}, {1, 9, -9}}, false), {0, 0, 30});
  QORBody_var cut = qor::ResultOf(CreateHybIntersect(factory, wall, box, &journal));
  ASSERT_EQ(cut->GetNbDomains(), 1);
  EXPECT_NEAR(LengthOf(cut), 20, 1e-6);
  ExpectTold(cut, {});
  QORBody_var face = qor::ResultOf(CreateShellFromClosedWire(factory, cut, &journal));
  EXPECT_NEAR(AreaOf(face), 24, 1e-6);
  ExpectTold(face, {cut});
  ExpectError<QOROperatorError>([&] { qor::ResultOf(CreateShellFromClosedWire(factory, Arc(5))); });
}

TEST_F(HybridOperators, SplinesThroughSamplesFollowTheirCurve) {
  for (double end : {1., QOR2PI}) {
    QORCurve_var arc = factory->createCircle(QORMathOIJ, 50, {0, end});
    QORMathSetOfPointsNDTwoTangents points(3);
    for (auto& sample : qor::SampleCurve(arc, arc->limits(), {1e-4, 0.002 * end, 0.01 * end}))
      points.points.push_back({sample.point.GetX(), sample.point.GetY(), 0});
    points.firstTangent = {0, 1, 0};
    points.lastTangent = {-7 * sin(end), 7 * cos(end), 0};  // only the direction counts
    QORCurve_var spline = factory->createSpline(points, {0, end});
    for (double share : {0., 0.001, 0.5, 0.777, 0.999, 1.})
      ExpectNear(spline->point(share * end), arc->point(share * end), 1e-5);
  }
}
