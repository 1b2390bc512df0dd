// Boxes, queries over many of them, and cones of directions.
#include <gtest/gtest.h>

#include <sstream>

#include "NumKit/QORMathBoxQuery.h"
#include "NumKit/QORMathDirBox.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/services/QORZRKOutput.h"
#include "NumKit/tests/eigen.h"

static const QORMathBox unit(0, 1, 0, 1, 0, 1);

TEST(Box, EmptyBoxHasNoLimits) {
  QORMathBox empty;
  QORMathPoint p;
  double e[6];
  EXPECT_TRUE(empty.IsEmpty() && empty.Volume() == 0 && !empty.IsContaining(QORMathO, 1));

  struct {
    const char* method;
    std::function<void()> work;
  } cases[] = {
      {"GetLow", [&] { empty.GetLow(p); }},
      {"GetHigh", [&] { empty.GetHigh(p); }},
      {"GetStartPoint", [&] { empty.GetStartPoint(); }},
      {"GetEndPoint", [&] { empty.GetEndPoint(); }},
      {"GetExtremities", [&] { empty.GetExtremities(e[0], e[1], e[2], e[3], e[4], e[5]); }},
      {"GetExtremities", [&] { QORMathLine().Cross(empty); }},
      {"GetExtremities", [&] { QORMathOIJ.Cross(empty); }},
  };

  for (auto& c : cases) {
    QORError* error = qor::Guard(c.work);
    ASSERT_TRUE(error);
    EXPECT_EQ(error->GetMessageText(),
              ("The method " + std::string(c.method) + " on an empty QORMathBox has no mean.").c_str());
    Flush(error);
  }
}

TEST(Box, Building) {
  struct {
    std::function<void(QORMathBox&)> change;
    const char* expected;
  } cases[] = {
      {[](auto& b) {
         b = QORMathBox({1, 5, 3}, {4, 2, 6}, 1);
       },
       " (1<x<4,2<y<5,3<z<6) "},
      {[](auto& b) {
         b = QORMathBox({1, 5, 3}, {4, 2, 6}, 0);
       },
       " (1<x<4,5<y<2,3<z<6) "},
      {[](auto& b) {
         b.SetToEmpty();
         b.SetHigh({1, 1, 1});
       },
       " (1<x<1,1<y<1,1<z<1) "},
      {[](auto& b) {
         b.AddInside({2, -1, 0.5});
       },
       " (0<x<2,-1<y<1,0<z<1) "},
      {[](auto& b) { b.AddInside(QORMathBox()); }, " (0<x<1,0<y<1,0<z<1) "},
      {[](auto& b) {
         b.SetToIntersection(unit, {1, 2, 1, 2, 1, 2});
       },
       " (1<x<1,1<y<1,1<z<1) "},
      {[](auto& b) {
         b.SetToIntersection(unit, {1.5, 2, 0, 1, 0, 1});
       },
       " ( QORMathBox is empty ) "},
      {[](auto& b) { b.LocalScale(2); }, " (-0.5<x<1.5,-0.5<y<1.5,-0.5<z<1.5) "},
      {[](auto& b) { b.LocalScale(0); }, " ( QORMathBox is empty ) "},
      {[](auto& b) { b.Inflate(1); }, " (-1<x<2,-1<y<2,-1<z<2) "},
  };

  for (auto& c : cases) {
    QORMathBox box = unit;
    c.change(box);
    std::ostringstream s;
    s << box;
    EXPECT_EQ(s.str(), c.expected);
  }
  EXPECT_TRUE(unit.IsIntersecting(QORMathBox(1.5, 2, 0, 1, 0, 1), 0.6));
  EXPECT_FALSE(unit.IsIntersecting(QORMathBox(1.5, 2, 0, 1, 0, 1), 0.4));
  EXPECT_TRUE(unit.IsContaining(QORMathBox()) && !unit.IsContaining(QORMathBox(0, 1, 0, 1, 0, 1.1)));
  EXPECT_EQ(unit.DistanceTo({4, 0.5, -4}), 5);
}

// Points of the line, the segment and the plane tell whether these cross the box.
TEST(Box, CrossedByLinesAndPlanes) {
  Random random;
  int hits = 0;
  for (int i = 0; i < 500; ++i) {
    QORMathPoint p = random.Point(2), q = random.Point(2), corner(p.GetX() > 0, p.GetY() > 0, p.GetZ() > 0);
    QORMathLine line(p, q);
    double nearest = 10, ofLine = 10;
    for (double t = -20; t <= 21; t += 1e-3) {
      double distance = unit.SquareDistanceTo(line.EvalPoint(t));
      ofLine = std::min(ofLine, distance);
      if (t >= 0 && t <= 1) nearest = std::min(nearest, distance);
    }
    EXPECT_TRUE(unit.IsIntersecting(p, q) == (nearest == 0) || (nearest > 0 && nearest < 1e-4));
    EXPECT_TRUE(line.Cross(unit) == (ofLine == 0) || (ofLine > 0 && ofLine < 1e-3));
    hits += nearest == 0;
  }
  EXPECT_GT(hits, 50);

  struct {
    bool crosses, expected;
  } cases[] = {
      {unit.IsIntersecting({-1, 0.5, 0.5}, {2, 0.5, 0.5}), true},
      {unit.IsIntersecting({-1, 2, 0.5}, {2, 2, 0.5}), false},
      {unit.IsIntersecting({-1, -0.5, 0.5}, {0.5, 1.5, 0.5}), true},
      {unit.IsIntersecting({-1, 0.5, 0.5}, {-0.1, 0.5, 0.5}), false},
      {unit.IsIntersecting(QORMathLine({0, 2, 0}, QORMathI)), false},
      {unit.IsIntersecting(QORMathLine({0, 1, 0}, QORMathI)), true},
      {unit.IsIntersecting(QORMathPlane({5, 5, 1}, QORMathK)), true},
      {unit.IsIntersecting(QORMathPlane({5, 5, 1.5}, QORMathK)), false},
      {unit.IsIntersecting(QORMathPlane({0.5, 0.5, 0.5}, QORMathVector(1, 1, 1))), true},
  };

  for (auto& c : cases) EXPECT_EQ(c.crosses, c.expected) << &c - cases;
}

TEST(BoxQuery, FindsWhatATestOfAllBoxesFinds) {
  Random random;
  for (double spread : {0.001, 1., 1000.}) {
    std::vector<QORMathBox> boxes;
    for (int i = 0; i < 2000; ++i) {
      QORMathPoint p = random.Point(spread);
      boxes.push_back(QORMathBox(p, p + random.Vector(spread / 20), 1));
    }
    QORMathBoxQuery original(boxes.data(), int(boxes.size())), query = original;
    for (int i = 0; i < 200; ++i) {
      QORMathPoint p = random.Point(1.2 * spread);
      QORMathBox probe(p, p + random.Vector(spread / 5), 1);
      std::vector<int> expected, found(boxes.size());
      for (size_t k = 0; k < boxes.size(); ++k)
        if (boxes[k].IsIntersecting(probe, 0)) expected.push_back(int(k));
      found.resize(query.BoxesIntersected(probe, int(found.size()), found.data()));
      std::sort(found.begin(), found.end());
      EXPECT_EQ(found, expected);
      EXPECT_EQ(original.NbBoxIntersected(probe), int(expected.size()));
    }
  }
  QORMathBox boxes[] = {unit, {10, 11, 10, 11, 10, 11}, {0.5, 0.6, 0.5, 0.6, 0.5, 0.6}};
  int found[2] = {-1, -1};
  EXPECT_EQ(QORMathBoxQuery(boxes, 3).BoxesIntersected({0.55, 0.58, 0.55, 0.58, 0.55, 0.58}, 1, found), 2);
  EXPECT_TRUE((found[0] == 0 || found[0] == 2) && found[1] == -1);
  EXPECT_EQ(QORMathBoxQuery(nullptr, 0).NbBoxIntersected(unit), 0);
  EXPECT_EQ(ErrorOf([&] { QORMathBoxQuery(boxes, 3).NbBoxIntersected({}); }).second, 0x20001u);
}

TEST(Cone, UnionHoldsBothAndNoMore) {
  Random random;
  auto edge = [&](const QORMathDirBox& cone, double share) {  // a direction at this share of the half-angle
    QORMathVector across = QORMathDirection(cone.GetPosition() ^ random.Vector());
    double angle = share * cone.GetSize();
    return QORMathDirection(std::cos(angle) * cone.GetPosition() + std::sin(angle) * across);
  };
  for (int i = 0; i < 1000; ++i) {
    double size = i % 2 ? 0.5 : QORPI;
    QORMathDirBox a(random.Vector(), std::abs(random.Number(size))), b(random.Vector(), std::abs(random.Number(size))),
        both;
    both.SetToUnion(a, b);
    double between = a.GetPosition().GetAngleTo(b.GetPosition());
    double needed = std::max({a.GetSize(), b.GetSize(), (a.GetSize() + between + b.GetSize()) / 2});
    EXPECT_NEAR(both.GetSize(), std::min(needed, QORPI), 1e-9);
    EXPECT_TRUE(both.IsContaining(a) && both.IsContaining(b));
    for (int k = 0; k < 10; ++k) EXPECT_TRUE(both.IsContaining(edge(a, 0.999)) && both.IsContaining(edge(b, 0.999)));
    EXPECT_EQ(a.IsIntersecting(b), between < a.GetSize() + b.GetSize());
    EXPECT_FALSE(a.GetSize() < 3 && a.IsContaining(edge(a, 1.001)));
  }
}

TEST(Cone, Values) {
  QORMathDirBox cone, other;
  EXPECT_TRUE(cone.IsEmpty() && !cone.IsContaining(QORMathK));
  cone.SetSize(4);
  EXPECT_EQ(cone.GetSize(), QORPI);
  cone.SetSize(-1);
  EXPECT_TRUE(cone.IsContaining(QORMathK) && !cone.IsContaining(QORMathI));
  cone.AddInside(QORMathI);
  EXPECT_NEAR(cone.GetSize(), QORPIBY4, 1e-15);
  other.AddInside(-QORMathK);
  other.AddInside(QORMathK);
  EXPECT_EQ(other.GetSize(), QORPI);
  QORZRKOutput s(QORZRKOutput::Memory);
  s << QORMathDirBox() << QORMathDirBox(QORMathK, 0.5);
  EXPECT_STREQ(s.str(), "(QORMathDirBox is empty){ QORMathDirection Dir / Dir*( dx=0, dy=0, dz=1 ) > cos(0.5) }");
}
