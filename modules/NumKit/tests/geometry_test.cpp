// Lines, planes, axis systems and circles: they are placed anywhere, and what they answer is checked on the points.
#include <gtest/gtest.h>

#include <sstream>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathCircle.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/tests/eigen.h"

using Error = std::pair<std::string, unsigned>;
static const Error nulValue("QORMathInputError", 0x20004), colinear("QORMathInputError", 0x20003);
static const QORMathVector null, x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);

TEST(Line, Parameters) {
  QORMathLine line({1, 2, 3}, QORMathVector(0, 0, 2));
  double t;
  line.Project({1, 2, 7}, t);
  EXPECT_EQ(t, 2);
  EXPECT_EQ(line.EvalPoint(1), QORMathPoint(1, 2, 5));
  EXPECT_EQ(line.GetParam({1, 2, 9}, &t, 0.1, 0, 2), 0);
  EXPECT_EQ(t, 2);
  EXPECT_EQ(line.GetParam({1, 2.05, 6}, &t, 0.1, 0, 2), 1);
  line.SetDirection(QORMathDirection(x));
  EXPECT_EQ(line.EvalPoint(1), QORMathPoint(3, 2, 3));  // the scale stays
  line.ReverseDirection();
  EXPECT_EQ(line.EvalPoint(1), QORMathPoint(1, 2, 3));
  line.SetScale(-4);
  EXPECT_EQ(line.EvalPoint(1), QORMathPoint(7, 2, 3));
  for (auto& work : std::initializer_list<std::function<void()>>{
           [] {
             QORMathLine({1, 1, 1}, QORMathPoint(1, 1, 1));
           },
           [&] { line.SetDirection(null); },
           [&] { line.SetLength(1e-16); },
       })
    EXPECT_EQ(ErrorOf(work), nulValue);
}

TEST(Line, ClosestPoints) {
  Random random;
  for (int i = 0; i < 1000; ++i) {
    QORMathPoint p = random.Point(10);
    QORMathVector d = random.Vector(3), e = i % 2 ? random.Vector(3) : d + random.Vector(1e-3);  // nearly parallel
    QORMathVector across = d ^ e;
    across.Normalize();
    // The lines come closest at p and p + 2 across.
    QORMathLine one(p - 3 * d, p - 2 * d), other(p + 2 * across + e, p + 2 * across);
    double t1, t2, tolerance = i % 2 ? 1e-9 : 1e-5;
    long diagnostic;
    EXPECT_NEAR(Distance(one, other, t1, t2, diagnostic), 2, tolerance);
    EXPECT_EQ(diagnostic, 1);
    EXPECT_NEAR(t1, 3, tolerance);
    EXPECT_NEAR(t2, 1, tolerance);
    EXPECT_EQ(Intersect(one, other, 0, 10, 0, 10, 1.9, t1, t2), 0);
    EXPECT_EQ(Intersect(one, other, 0, 10, 0, 10, 2.1, t1, t2), 1);
    EXPECT_NEAR(t1, 3, tolerance);
    EXPECT_NEAR(t2, 1, tolerance);
    EXPECT_EQ(Intersect(one, other, 4, 10, 0, 10, 2.1, t1, t2), one.EvalPoint(4).DistanceTo(other.EvalPoint(1)) < 2.1);

    // Parallel lines keep apart, whatever their directions round to.
    QORMathLine parallel(p + across, 7 * d);
    EXPECT_NEAR(Distance(one, parallel, t1, t2, diagnostic), 1, 1e-12);
    EXPECT_EQ(diagnostic, 0);
    EXPECT_EQ(Intersect(one, one, -9, 9, -9, 9, 1, t1, t2), 0);
    EXPECT_EQ(Intersect(one, parallel, -9, 9, -9, 9, 2, t1, t2), 0);
  }
  double t1, t2;
  int diagnostic;
  EXPECT_EQ(QORMathLine().DistanceTo(QORMathLine({5, 0, 0}, x), t1, t2, diagnostic), 0);
  EXPECT_EQ(diagnostic, 2);
}

TEST(Plane, Directions) {
  const QORMathPoint o(1, 2, 3);

  struct {
    QORMathPlane plane;
    QORMathVector first, second;
  } cases[] = {
      {{o, 2 * x, x + y}, x, y},     {{o, 2 * z, 3 * x}, z, x}, {{o, 5 * z}, x, y}, {{o, x}, y, z},
      {{o, o + 2 * y, o + x}, y, x}, {{o, o, o + z}, x, z},  // of two equal points comes the first axis
      {{o, null, y}, null, y},       {QORMathOJK, y, z},        {QORMathOKI, z, x},
  };

  for (auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    QORMathVector first, second;
    c.plane.GetDirections(first, second);
    EXPECT_NEAR((first - c.first).Norm() + (second - c.second).Norm(), 0, 1e-15);
  }
  QORMathPlane plane;
  for (auto& work : std::initializer_list<std::function<void()>>{
           [&] { QORMathPlane(o, x, -2 * x); },
           [&] { QORMathPlane(o, o + x, o - x); },
           [&] { plane.SetDirections(null, y); },
       })
    EXPECT_EQ(ErrorOf(work), colinear);
}

TEST(Plane, ProjectionsAndIntersections) {
  Random random;
  for (int i = 0; i < 1000; ++i) {
    QORMathPlane plane(random.Point(), random.Vector()), other(random.Point(), random.Vector());
    QORMathPoint p = random.Point(), projection = Projection(p, plane);
    QORMathVector normal = plane.GetNormal();
    EXPECT_TRUE((p - projection).IsParallel(normal));
    EXPECT_NEAR(std::abs((projection - plane.GetOrigin()) * normal), 0, 1e-14);
    EXPECT_NEAR(Distance(p, plane), p.DistanceTo(projection), 1e-14);

    QORMathLine line(p, random.Vector());
    double t, u, v;
    ASSERT_EQ(Intersect(line, plane, t, u, v), 1);
    EXPECT_NEAR(line.EvalPoint(t).DistanceTo(plane.EvalPoint(u, v)), 0, 1e-9);

    ASSERT_EQ(Intersect(plane, other, line), 1);
    EXPECT_EQ(line.GetScale(), 1);
    for (double at : {0., 1.}) {
      EXPECT_NEAR(Distance(line.EvalPoint(at), plane), 0, 1e-10);
      EXPECT_NEAR(Distance(line.EvalPoint(at), other), 0, 1e-10);
    }
    EXPECT_NEAR((line.GetOrigin() - QORMathO) * line.GetDirection(), 0, 1e-10);  // nearest to the origin
  }
  double t = 9, u, v;
  QORMathLine line({0, 0, 5}, x);
  EXPECT_EQ(Intersect(line, QORMathOIJ, t, u, v), 0);
  EXPECT_EQ(Intersect(QORMathOKI, line, u, v, t), 2);
  EXPECT_EQ(t, 0);
  EXPECT_EQ(Intersect(QORMathOIJ, QORMathPlane({0, 0, 1}, -z), line), 0);
  EXPECT_EQ(line, QORMathLine());
  EXPECT_EQ(Intersect(QORMathOIJ, QORMathPlane({7, 7, 0}, -z), line), 2);
}

TEST(Axis, Directions) {
  struct {
    QORMathVector u, v, w, first, second, third;
  } cases[] = {
      {2 * x, 3 * y, 4 * z, x, y, z},
      {x, z, y, x, z, y},
      {x, x + y, -z, x, y, -z},
      {x, x + y, z + x + y, x, y, z},
  };

  for (auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    QORMathVector u, v, w;
    QORMathAxis(QORMathO, c.u, c.v, c.w).GetDirections(u, v, w);
    EXPECT_NEAR((u - c.first).Norm() + (v - c.second).Norm() + (w - c.third).Norm(), 0, 1e-15);
  }
  QORMathAxis axis;
  EXPECT_FALSE(axis.SetDirections(x, x + y, x - y) || axis.SetDirections(x, null, z));
  EXPECT_EQ(axis.GetSecondDirection().GetY(), 1);
  EXPECT_EQ(ErrorOf([] { QORMathAxis(QORMathO, x, x + y, x); }), colinear);
  EXPECT_EQ(ErrorOf([] { QORMathAxis(QORMathO, x, y, null); }), colinear);
}

TEST(Circle, Parameters) {
  QORMathCircle circle({1, 2, 3}, 2 * x, 3 * y, 2, 0.5, 1);
  EXPECT_EQ(circle.EvalPoint(-2), QORMathPoint(3, 2, 3));
  double t;
  for (double angle = 0.1; angle < 6; angle += 0.5) {
    QORMathPoint above = circle.EvalPoint((angle - 1) / 0.5) + 5 * z, projection;
    ASSERT_TRUE(circle.Project(above, t) && circle.Project(above, projection));
    EXPECT_NEAR(circle.ConvertParamToAngle(t), angle, 1e-14);
    EXPECT_NEAR(projection.DistanceTo(above), 5, 1e-14);
  }
  EXPECT_FALSE(circle.Project({1, 2, 9}, t));
  QORMathCircle reversed;
  reversed.ReverseDirection();
  EXPECT_EQ(reversed.EvalPoint(QORPIBY2), QORMathPoint(0, -1, 0));
  QORMathVector u, v;
  QORMathCircle({1, 2, 3}, x, x + y, 1, 1, 0).GetDirections(u, v);  // not orthogonal
  EXPECT_EQ(u.Norm() + v.Norm(), 0);
}

TEST(Circle, ParameterOnArc) {
  QORMathCircle circle;
  auto param = [&](double angle, double min, double max) {
    double t[2];
    int found = circle.GetParam(circle.EvalPoint(angle), t, 1e-3, min, max);
    return std::vector(t, t + found);
  };
  auto near = [](std::vector<double> found, std::vector<double> expected) {
    for (size_t i = 0; i < found.size() && i < expected.size(); ++i) EXPECT_NEAR(found[i], expected[i], 1e-12);
    return found.size() == expected.size();
  };
  EXPECT_TRUE(near(param(1, 0, 2), {1}));
  EXPECT_TRUE(near(param(3, 0, 2), {}));
  EXPECT_TRUE(near(param(1, 20, 22), {}));
  EXPECT_TRUE(near(param(1, 6, 8), {1 + QOR2PI}));
  EXPECT_TRUE(near(param(-1e-4, 0, 2), {0}));     // a little before the start
  EXPECT_TRUE(near(param(2 + 1e-4, 0, 2), {2}));  // and behind the end
  EXPECT_TRUE(near(param(0, 0, QOR2PI), {0, QOR2PI}));
  EXPECT_TRUE(near(param(1, -1e12, 1e12).size() == 1 ? std::vector{0.} : std::vector<double>{}, {0}));  // at once
}

TEST(Circle, Intersections) {
  Random random;
  double a[2], b[2];
  auto crossed = [&](int found, auto& one, auto& other, std::vector<QORMathPoint> expected) {
    ASSERT_EQ(found, int(expected.size()));
    for (int i = 0; i < found; ++i) {
      EXPECT_NEAR(one.EvalPoint(a[i]).DistanceTo(expected[i]), 0, 1e-7);
      EXPECT_NEAR(other.EvalPoint(b[i]).DistanceTo(expected[i]), 0, 1e-7);
    }
  };
  for (int i = 0; i < 200; ++i) {
    QORMathTransformation place = random.Motion();
    auto circle = [&](QORMathPoint centre, QORMathVector u, QORMathVector v, double r) {
      return QORMathCircle(place * centre, place * u, place * v, r, 1 + i % 3, random.Number(9));
    };
    auto line = [&](QORMathPoint p, QORMathVector v) { return place * QORMathLine(p, v); };
    auto at = [&](double px, double py, double pz) { return place * QORMathPoint(px, py, pz); };
    const double h = std::sqrt(3) / 2;
    QORMathCircle unit = circle(QORMathO, x, y, 1), apart = circle({1, 0, 0}, x, y, 1),
                  touch = circle({2, 0, 0}, x, y, 1), upright = circle(QORMathO, x, z, 1),
                  inside = circle({0.1, 0, 0}, x, y, 0.5);
    QORMathLine through = line({0.5, 0, 0}, y), tangent = line({1, 0, 0}, y), piercing = line({0, 1, 0}, x + z),
                normal = line({0, 1, 4}, z), centre = line({0, 0, 4}, z);
    auto meet = [&](auto& one, auto& other) { return Intersect(one, other, -9, 9, -9, 9, 1e-6, a, b); };
    crossed(meet(through, unit), through, unit, {at(0.5, h, 0), at(0.5, -h, 0)});
    crossed(meet(piercing, unit), piercing, unit, {at(0, 1, 0)});
    crossed(meet(normal, unit), normal, unit, {at(0, 1, 0)});
    crossed(meet(centre, unit), centre, unit, {});
    EXPECT_GE(meet(tangent, unit), 1);
    crossed(meet(unit, apart), unit, apart, {at(0.5, h, 0), at(0.5, -h, 0)});
    crossed(meet(unit, touch), unit, touch, {at(1, 0, 0)});
    crossed(meet(unit, inside), unit, inside, {});
    crossed(meet(unit, unit), unit, unit, {});
    int found = meet(unit, upright);
    ASSERT_EQ(found, 2);
    EXPECT_NEAR(unit.EvalPoint(a[0]).DistanceTo(upright.EvalPoint(b[0])), 0, 1e-7);
    EXPECT_NEAR(unit.EvalPoint(a[0]).DistanceTo(unit.EvalPoint(a[1])), 2, 1e-7);
  }
  QORMathCircle unit;
  ASSERT_EQ(Intersect(QORMathLine(), unit, -10, 10, 0, QOR2PI, 1e-6, a, b), 2);
  EXPECT_EQ(std::vector({a[0], a[1], b[0], b[1]}), std::vector({1., -1., 0., QORPI}));
  EXPECT_EQ(Intersect(QORMathLine(), unit, 0, 10, 0, QOR2PI, 1e-6, a, b), 1);
  EXPECT_EQ(Intersect(QORMathLine(), unit, -10, 10, 1, 2, 1e-6, a, b), 0);
}

TEST(Geometry, TextForms) {
  std::ostringstream s;
  QORMathLine().Dump(&s);
  QORMathOKI.Dump(&s);
  QORMathCircle().Dump(&s);
  s << QORMathOIJ;
  EXPECT_EQ(s.str(),
            "Origin    = (        0 ,        0 ,        0 )\n"
            "Direction = (        1 ,        0 ,        0 )\n"
            "Origin    = (        0 ,        0 ,        0 )\n"
            "FirstDir  = (        0 ,        0 ,        1 )\n"
            "SecondDir = (        1 ,        0 ,        0 )\n"
            "Center    = (        0 ,        0 ,        0 )\n"
            "Radius    = 1\n"
            "FirstDir  = (        1 ,        0 ,        0 )\n"
            "SecondDir = (        0 ,        1 ,        0 )\n"
            "(Origin=( x=0, y=0, z=0 ), FirstDir=( dx=1, dy=0, dz=0 ), SecondDir=( dx=0, dy=1, dz=0 ))");
}
