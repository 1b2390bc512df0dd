#include <gtest/gtest.h>

#include <random>

#include "NumKit/analysis/curvature.h"
#include "NumKit/plane/QORMathBox2DQuery.h"
#include "NumKit/plane/QORMathCircleArc2D.h"
#include "NumKit/plane/QORMathTransformation2D.h"
#include "NumKit/tests/errors.h"

static void ExpectNear(const QORMathPoint2D& a, const QORMathPoint2D& b) { EXPECT_LT(a.DistanceTo(b), 1e-12); }

TEST(Line2D, MeetsAndProjects) {
  QORMathLine2D across({0, 1}, QORMathVector2D(2, 0)), up({4, 0}, QORMathVector2D(0, 1)),
      same({6, 1}, QORMathPoint2D(-1, 1));
  double onUp, onAcross;
  ASSERT_EQ(across.Intersect(up, onUp, onAcross), 1);
  EXPECT_EQ(onUp, 1);
  EXPECT_EQ(onAcross, 2);
  EXPECT_EQ(across.Intersect(same, onUp, onAcross), 2);
  EXPECT_EQ(across.Intersect(QORMathLine2D({0, 2}, QORMathPoint2D(1, 2)), onUp, onAcross), 0);
  ExpectNear(Projection(QORMathPoint2D(3, 7), across), {3, 1});
  EXPECT_EQ(ErrorOf([] { QORMathLine2D({1, 1}, QORMathPoint2D(1, 1)); }).second, unsigned(QORMathInputError::NulValue));
}

TEST(CircleArc2D, RunsThroughItsPoints) {
  QORMathCircleArc2D half({1, 0}, {0, 1}, {-1, 0}), other({1, 0}, {0, -1}, {-1, 0}), full({0, 0}, {2, 0}, {0, 0});
  EXPECT_NEAR(half.GetStartAngle(), 0, 1e-12);
  EXPECT_NEAR(half.GetEndAngle(), QORPI, 1e-12);
  EXPECT_NEAR(other.GetStartAngle(), QORPI, 1e-12);
  EXPECT_NEAR(other.GetEndAngle(), QOR2PI, 1e-12);
  ExpectNear(full.GetCenter(), {1, 0});
  EXPECT_NEAR(full.GetEndAngle() - full.GetStartAngle(), QOR2PI, 1e-12);
  EXPECT_EQ(ErrorOf([] {
              QORMathCircleArc2D({1, 1}, {2, 4}, {3, 7});
            }).second,
            unsigned(QORMathInputError::ColinearDirections));
  double start, end;
  short sense;
  EXPECT_EQ(QORMathVectorsToAngles({1, 0}, {0, -1}, {-1, 0}, start, end, sense), 0);
  EXPECT_EQ(sense, -1);
  EXPECT_NEAR(start, QORPI, 1e-12);
  EXPECT_NEAR(end, QOR2PI, 1e-12);
}

TEST(Matrix2x2, KnowsItsKind) {
  const struct {
    double a11, a12, a21, a22;
    int kind;
  } cases[] = {{0, -1, 1, 0, 1}, {2, 0, 0, 3, 0}, {0, 2, 2, 0, -2}, {1, 0, 0, -1, -1}, {1, 1, 0, 1, 0}};

  for (auto& c : cases) EXPECT_EQ(QORMath2x2Matrix(c.a11, c.a12, c.a21, c.a22).GetKind(), c.kind);
  QORMath2x2Matrix turn(0.3, QORMathTransfoRotation);
  EXPECT_EQ((-1 * turn).GetKind(), 1);
  EXPECT_EQ((3 * turn * turn).GetKind(), 2);
  EXPECT_EQ((0 * turn).GetKind(), 0);
  EXPECT_EQ(ErrorOf([] { QORMath2x2Matrix(1, 0).Inverse(); }).second, unsigned(QORMathInputError::NulDeterminant));
}

TEST(Transformation2D, MovesAndIsRecognised) {
  QORMathTransformation2D turn(QORPIBY2, QORMathPoint2D(1, 0), QORMathTransfoRotation);
  ExpectNear(turn * QORMathPoint2D(2, 0), {1, 1});
  ExpectNear(QORMathTransformation2D(QORMathPoint2D(1, 0), 90, QORMathTransfoRotation) * QORMathPoint2D(2, 0), {1, 1});
  double value = 0;
  QORMathPoint2D center;
  ASSERT_TRUE(turn.IsRotation(center, value));
  EXPECT_NEAR(value, 90, 1e-12);
  ExpectNear(center, {1, 0});
  for (double ratio : {2., -3.}) {
    ASSERT_TRUE(QORMathTransformation2D(ratio, {1, 1}, QORMathTransfoScaling).IsScaling(center, value));
    EXPECT_NEAR(value, ratio, 1e-12);
    ExpectNear(center, {1, 1});
  }
  EXPECT_FALSE(QORMathTransformation2D(QORMathVector2D(1, 0)).IsScaling(center, value));
  QORMathTransformation2D mirror(QORMathLine2D({0, 1}, QORMathDirection2D(1, 0)));
  ExpectNear(mirror * QORMathPoint2D(3, 5), {3, -3});
  EXPECT_FALSE(mirror.IsRotation(value, center));
  QORMathTransformation2D change(QORMathAxis2D(), QORMathAxis2D({2, 3}, {0, 1}, {-1, 0}));
  ExpectNear(change * QORMathPoint2D(1, 0), {2, 4});
  const double from[] = {0, 0, 1, 0, 0, 1}, to[] = {5, 5, 7, 5, 5, 8}, line[] = {0, 0, 1, 1, 2, 2};
  ExpectNear(QORMathTransformation2D(from, to) * QORMathPoint2D(1, 1), {7, 8});
  EXPECT_EQ(ErrorOf([&] { QORMathTransformation2D(line, to); }).second, unsigned(QORMathInputError::NulDeterminant));
  ExpectNear((change * turn).Inverse() * (change * (turn * QORMathPoint2D(4, 9))), {4, 9});
}

TEST(Box2D, MeetsBoxesAndSegments) {
  QORMathBox2D box(0, 1, 0, 1), apart(1.5, 2, 0, 1), common;
  common.SetToIntersection(box, apart);
  EXPECT_TRUE(common.IsEmpty());
  common.SetToIntersection(box, apart, 1);
  EXPECT_GT(common.GetLow().GetX(), common.GetHigh().GetX());
  common.SetToUnion(QORMathBox2D(), box);
  EXPECT_EQ(common.GetHigh().GetX(), 1);

  const struct {
    QORMathPoint2D from, to;
    bool meets;
  } segments[] = {
      {{-1, 0.5}, {2, 0.5}, true}, {{-1, -1}, {2, 2}, true}, {{-1, 0.5}, {0.5, 3}, false}, {{2, 2}, {3, 3}, false}};

  for (auto& s : segments) EXPECT_EQ(box.IsIntersecting(s.from, s.to), s.meets);
  QORMathPoint2D outside(5, 5);
  EXPECT_EQ(box.Project(outside), 1);
  ExpectNear(outside, {1, 1});
}

TEST(Box2DQuery, FindsWhatATestOfAllFinds) {
  std::mt19937 random(3);
  std::uniform_real_distribution<double> place(0, 100), size(0, 5);
  std::vector<QORMathBox2D> boxes;
  auto make = [&] {
    double x = place(random), y = place(random);
    return QORMathBox2D(x, x + size(random), y, y + size(random));
  };
  for (int i = 0; i < 300; ++i) boxes.push_back(make());
  for (int i = 0; i < 300; i += 10) boxes[i].SetToEmpty();
  QORMathBox2DQuery query(boxes.data(), 300);
  for (int i = 0; i < 50; ++i) {
    QORMathBox2D asked = make();
    std::vector<int> found(300), expected;
    found.resize(query.BoxesIntersected(asked, 300, found.data(), 1));
    std::sort(found.begin(), found.end());
    for (int b = 0; b < 300; ++b)
      if (boxes[b].IsIntersecting(asked, 1)) expected.push_back(b);
    EXPECT_EQ(found, expected);
  }
  EXPECT_EQ(QORMathBox2DQuery(nullptr, 0).NbBoxIntersected(boxes[0]), 0);
}

TEST(Curvature, OfCirclesSpheresAndTori) {
  EXPECT_NEAR(Curvature(QORMathVector2D(0, 2), QORMathVector2D(-2, 0)), 0.5, 1e-12);
  EXPECT_NEAR(Curvature(QORMathVector2D(0, -2), QORMathVector2D(-2, 0)), -0.5, 1e-12);
  EXPECT_EQ(ErrorOf([] { Binormal({1, 0, 0}, {2, 0, 0}); }).second, unsigned(QORMathInputError::SingularPoint));

  // A torus of radii 5 and 2 where its tube stands at 60 degrees, then with sheared parameters: the same values.
  double c = 0.5, s = std::sqrt(3) / 2, far = 5 + 2 * c;
  QORMathVector u(0, far, 0), v(-2 * s, 0, 2 * c), uu(-far, 0, 0), uv(0, -2 * s, 0), vv(-2 * c, 0, -2 * s);
  for (double shear : {0., 0.7}) {
    QORMathVector w = v + shear * u, uw = uv + shear * uu, ww = vv + 2 * shear * uv + shear * shear * uu;
    double k1, k2;
    QORMathDirection2D d1, d2;
    PrincipalCurvatures(u, w, uu, uw, ww, k1, d1, k2, d2);
    EXPECT_NEAR(k1, -c / far, 1e-12);
    EXPECT_NEAR(k2, -0.5, 1e-12);
    EXPECT_NEAR(GaussianCurvature(u, w, uu, uw, ww), k1 * k2, 1e-12);
    EXPECT_NEAR(MeanCurvature(u, w, uu, uw, ww), (k1 + k2) / 2, 1e-12);
    double along = 0;
    ASSERT_TRUE(NormalCurvature(u, w, uu, uw, ww, 1 * d2, along));
    EXPECT_NEAR(along, k2, 1e-9);
  }
}
