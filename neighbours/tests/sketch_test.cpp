// Sketches: their constraints, their place in space, and explicit elements.
#include <algorithm>
#include <cmath>
#include <random>
#include <set>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "NumKit/plane/QORMathDirection2D.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfLine.h"
#include "PartKernel/interfaces/QORIMfPlane.h"
#include "PartKernel/interfaces/QORIMfPoint.h"
#include "features/LifeCycleObject.h"
#include "features/QORIDescendants.h"
#include "features/journal/Journal.h"
#include "geometry/QOREdge.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DCircle.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DConstraintAnalysis.h"
#include "knowledge/outside/QORI2DCurve.h"
#include "knowledge/outside/QORI2DImportOperator.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORI2DPoint.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/settling/Relation.h"
#include "neighbours/testing/Workpiece.h"
#include "products/QORIMove.h"

using Element = QORBaseUnknown_var;

struct Sketching : Workpiece {
  QORI2DConstraint_var Tie(int type, const Element& a, const Element& b = nullptr, bool measures = false,
                           const Element& c = nullptr) {
    return Draw()->CreateConstraint(a, b, c, type, measures, 0);
  }

  // Of a constraint, in millimetres or degrees.
  static QORIParmAsStored_var Value(const QORI2DConstraint_var& constraint) {
    return Feature(constraint)->GetAttribute("values")->GetSpecObject(1);
  }

  static QORMathPoint2D End(const Element& curve, bool last) {
    QORMathPoint2D point;
    last ? QORI2DCurve_var(curve)->GetEndPoint(point) : QORI2DCurve_var(curve)->GetStartPoint(point);
    return point;
  }

  static QORMathPoint2D At(const Element& point) {
    QORMathPoint2D at;
    if (QORI2DPoint_var one = point)
      one->GetPoint(at);
    else
      QORI2DCircle_var(point)->GetCenter(at);
    return at;
  }

  static double Slope(const Element& line) {
    QORMathVector2D along = End(line, true) - End(line, false);
    return std::atan2(along.GetY(), along.GetX()) * QORRadianToDegree;
  }

  QORI2DWFFactory_var Draw() const { return sketch; }

  Feature sketch = NewSketch();
  Element line = Draw()->CreateLine({0, 0}, {10, 1}), other = Draw()->CreateLine({10, 1}, {12, 9}),
          circle = Draw()->CreateCircle({30, 5}, 4), small = Draw()->CreateCircle({40, 5}, 2),
          arc = Draw()->CreateArc({60, 0}, 5, 0, M_PI / 2), point = Draw()->CreatePoint({20, 20});
};

TEST_F(Sketching, StandsWithoutConstraints) {
  EXPECT_EQ(Update(), "Sketch.1");
  EXPECT_EQ(End(line, true).GetY(), 1);
  EXPECT_EQ(At(point).GetX(), 20);

  // Every edge can be measured on the plane of the sketch.
  std::unique_ptr<QORListValQORBaseUnknown_var> planes(
      Feature(QORISketch_var(sketch)->GetAxis())->GetImplementationValue("QORPlane"));
  ASSERT_EQ(planes->Size(), 1);
  QORCellTable edges = QORIGeometricalElement_var(sketch)->GetBodyResult()->cells(1);
  EXPECT_EQ(edges.Size(), 5);
  for (const QOREdge_var edge : edges) EXPECT_TRUE(edge->curve()->nextPCurve((*planes)[1], nullptr));
}

// An earlier version remembered no drawings and ended arcs on their lines less exactly. Its holes are kept as others
// are, and its slots are not told as broken.
TEST_F(Sketching, LeadsDrawingsOfAnEarlierVersion) {
  sketch = Rectangle(0, 0, 60, 40);
  const QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
  const Element hole = Draw()->CreateCircle({45, 20}, 5);
  const QORI2DConstraint_var width = Tie(QOR2DCstType_Length, lines[1]);
  Tie(QOR2DCstType_Distance, hole, lines[4]);
  Shape("Pad", sketch, 10);
  Update();
  Feature(sketch)->RemoveAttribute(Feature(sketch)->GetAttribute("ReferenceParts"));
  Value(width)->Set(21);
  EXPECT_EQ(Update(), " ! The constraints cannot all hold. / 2DCircle.4 would come out of the outline around it.");

  sketch = NewSketch();
  const double askew = 1e-4;
  const Element end = Draw()->CreateArc({0, 0}, 5, 0, M_PI), side = Draw()->CreateLine({5, 0}, {5 + 10 * askew, -10});
  const QORI2DConstraint_var smooth = Tie(QOR2DCstType_Tangent, end, side);
  EXPECT_EQ(QORICst_var(smooth)->ReadStatus(), CstStatus_True);
  neighbours::WriteDrawn(side, {5, 0, 5.1, -10});
  EXPECT_NE(QORICst_var(smooth)->ReadStatus(), CstStatus_True);
}

// Settling leaves a trace in what it brings together.
TEST_F(Sketching, NewDimensionsReadAsPeopleTypeThem) {
  const Element nearly = Draw()->CreateLine({0, 0}, {3.99999998, 0});
  EXPECT_DOUBLE_EQ(Value(Tie(QOR2DCstType_Length, nearly))->Get(), 4);
}

// A value leads back to the drawing as people made it. They make another one of it by taking something away, also when
// something else takes that place before the sketch settles again.
TEST_F(Sketching, WhatIsEditedIsTheDrawingFromThenOn) {
  sketch = Rectangle(0, 0, 60, 40);
  const QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
  const auto change = [&](const QORI2DConstraint_var& dimension, double value) {
    Value(dimension)->Set(value);
    Update();
    return neighbours::ExtentOfDrawing(sketch).GetEndPoint();
  };
  const QORI2DConstraint_var width = Tie(QOR2DCstType_Length, lines[1]);
  Update();
  EXPECT_NEAR(change(width, 80).GetX(), 80, 1e-6);
  Feature(sketch)->Remove(width);
  const QORI2DConstraint_var height = Tie(QOR2DCstType_Length, lines[2]);
  Update();
  EXPECT_NEAR(change(height, 50).GetX(), 80, 1e-6);
  EXPECT_NEAR(change(height, 40).GetY(), 40, 1e-6);
}

// Nobody asked for it: but where something moves, what belongs to it goes along, and what was changed for once comes
// back.
TEST_F(Sketching, WhatBelongsTogetherStaysSo) {
  const auto draw = [&](const std::vector<QORMathPoint2D>& corners) {
    std::vector<Element> sides;
    for (std::size_t i = 0; i < corners.size(); ++i)
      sides.push_back(Draw()->CreateLine(corners[i], corners[(i + 1) % corners.size()]));
    return sides;
  };
  auto expect = [&](const Element& element, const QORMathPoint2D& place) {
    const QORMathPoint2D at = QORI2DCircle_var(element) ? At(element) : End(element, false);
    EXPECT_LT(at.DistanceTo(place), 1e-6) << at.GetX() << ' ' << at.GetY();
  };

  // A boss gets another distance from the side of its solid: it goes there with its bore.
  const Feature solid = Rectangle(0, 0, 120, 80);
  sketch = NewSketch();
  const Element wall = Draw()->ImportGeometry(qor::ChildrenOf(solid, "QORI2DGeomReport")[4]);
  const std::vector<Element> boss = draw({{40, 20}, {80, 20}, {80, 50}, {40, 50}});
  const Element bore = Draw()->CreateCircle({60, 35}, 5);
  const QORI2DConstraint_var distance = Tie(QOR2DCstType_Distance, boss[3], wall);
  Update();
  Value(distance)->Set(45);
  EXPECT_EQ(Update().find('!'), std::string::npos);
  expect(boss[1], {85, 20});
  expect(bore, {65, 35});

  // Two pins were one for a moment. They part again in the direction in which they lay to each other.
  sketch = NewSketch();
  const Element pin = Draw()->CreateCircle({0, 0}, 5), next = Draw()->CreateCircle({30, 40}, 5);
  const QORI2DConstraint_var apart = Tie(QOR2DCstType_Distance, pin, next);
  Update();
  for (double value : {0, 100}) {
    Value(apart)->Set(value);
    EXPECT_EQ(Update().find('!'), std::string::npos);
  }
  const QORMathVector2D way = At(next) - At(pin);
  EXPECT_LT((way - QORMathVector2D(60, 80)).Norm(), 1e-6) << way.GetX() << ' ' << way.GetY();

  // A parallelogram stays one when a side gets longer.
  sketch = NewSketch();
  const std::vector<Element> lean = draw({{0, 0}, {80, 10}, {100, 70}, {20, 60}});
  const QORI2DConstraint_var length = Tie(QOR2DCstType_Length, lean[0]);
  Update();
  Value(length)->Set(120);
  EXPECT_EQ(Update().find('!'), std::string::npos);
  EXPECT_NEAR(Slope(lean[0]), Slope(lean[2]) + 180, 1e-6);
  EXPECT_NEAR(Slope(lean[1]), Slope(lean[3]) + 180, 1e-6);
}

// Whoever gives a drawing many dimensions and then changes them finds it in its form.
TEST_F(Sketching, DrawingsWithManyDimensionsKeepTheirForm) {
  const auto tieDirections = [&](const std::vector<Element>& outline) {
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const Element &one = outline[i], &next = outline[(i + 1) % outline.size()];
      const bool isLine = neighbours::ReadDrawn(one).shape == neighbours::Drawn::Line;
      if (isLine && std::abs(std::sin(2 * Slope(one) * M_PI / 180)) < 1e-9)
        Tie(neighbours::ReadDrawn(one).IsLevel() ? QOR2DCstType_Horizontal : QOR2DCstType_Vertical, one);
      if (!isLine || neighbours::ReadDrawn(next).IsRound()) Tie(QOR2DCstType_Tangent, one, next);
    }
  };
  const QORI2DAxis_var axis = QORISketch_var(sketch)->GetAxis();

  // The foot of a bracket gets shorter: its leg comes nearer, and stays as thick.
  const std::vector<QORMathPoint2D> corners = {{0, 0}, {130, 0}, {130, 5}, {10, 5}, {5, 10}, {5, 120}, {0, 120}};
  std::vector<Element> bracket;
  for (std::size_t i = 0; i < corners.size(); ++i)
    bracket.push_back(Draw()->CreateLine(corners[i], corners[(i + 1) % corners.size()]));
  const Element bore = Draw()->CreateCircle({2.5, 112}, 1.5);
  tieDirections(bracket);
  const QORI2DConstraint_var foot = Tie(QOR2DCstType_Length, bracket[2]);
  Tie(QOR2DCstType_Length, bracket[4]);
  Tie(QOR2DCstType_Distance, bracket[1], axis->GetOrigin());
  Tie(QOR2DCstType_Distance, bore, bracket[3]);
  Value(foot)->Set(85);
  EXPECT_EQ(Update().find('!'), std::string::npos);
  EXPECT_NEAR(End(bracket[6], false).GetX(), 35, 1e-6);
  EXPECT_NEAR(End(bracket[4], false).GetX(), 40, 1e-6);

  // A rounded plate was meant in inches.
  sketch = NewSketch();
  const auto line = [&](double x1, double y1, double x2, double y2) { return Draw()->CreateLine({x1, y1}, {x2, y2}); };
  const auto round = [&](double x, double y, double from) {
    return Draw()->CreateArc({x, y}, 10, from * M_PI / 2, (from + 1) * M_PI / 2);
  };
  const std::vector<Element> plate = {line(10, -40, 50, -40), round(50, -30, 3),    line(60, -30, 60, 30),
                                      round(50, 30, 0),       line(50, 40, 10, 40), round(10, 30, 1),
                                      line(0, 30, 0, -30),    round(10, -30, 2)};
  const Element first = Draw()->CreateCircle({50, -30}, 3), second = Draw()->CreateCircle({50, 30}, 3),
                third = Draw()->CreateCircle({10, 30}, 3);
  tieDirections(plate);
  const QORI2DAxis_var its = QORISketch_var(sketch)->GetAxis();
  const std::vector<QORI2DConstraint_var> dimensions = {
      Tie(QOR2DCstType_Length, plate[6]), Tie(QOR2DCstType_Distance, second, its->GetHDirection()),
      Tie(QOR2DCstType_Radius, third), Tie(QOR2DCstType_Distance, plate[3], first),
      Tie(QOR2DCstType_Distance, third, its->GetOrigin())};
  for (const QORI2DConstraint_var& one : dimensions) Value(one)->Set(Value(one)->Get() * 25.4);
  EXPECT_EQ(Update().find('!'), std::string::npos);

  // One end of a strap gets smaller: it tapers, and both bores stay in the middle of their ends.
  sketch = NewSketch();
  const Element side = line(0, -15, 180, -15), right = Draw()->CreateArc({180, 0}, 15, -M_PI / 2, M_PI / 2);
  line(180, 15, 0, 15);
  const Element left = Draw()->CreateArc({0, 0}, 15, M_PI / 2, 3 * M_PI / 2);
  const Element bores[] = {Draw()->CreateCircle({0, 0}, 7.5), Draw()->CreateCircle({180, 0}, 7.5)};
  const QORI2DConstraint_var radius = Tie(QOR2DCstType_Radius, left);
  Tie(QOR2DCstType_Distance, left, bores[1]);
  Tie(QOR2DCstType_Distance, side, bores[1]);
  Value(radius)->Set(10);
  EXPECT_EQ(Update().find('!'), std::string::npos);
  EXPECT_LT(At(bores[0]).DistanceTo(At(left)), 1e-6);
  EXPECT_LT(At(bores[1]).DistanceTo(At(right)), 1e-6);

  // A side of a plate that was drawn at an angle has to lean. The groove beside it does not run across that.
  sketch = NewSketch();
  constexpr double Angle = 50 * M_PI / 180;
  const auto at = [&](double x, double y) {
    return QORMathPoint2D(x * std::cos(Angle) - y * std::sin(Angle), x * std::sin(Angle) + y * std::cos(Angle));
  };
  const auto edge = [&](double x1, double y1, double x2, double y2) {
    return Draw()->CreateLine(at(x1, y1), at(x2, y2));
  };
  const Element low = edge(-35, -50, 35, -50), leaning = edge(35, -50, 35, 50), high = edge(35, 50, 6, 50);
  const double half = std::atan2(6, 2.5);
  const Element groove = Draw()->CreateArc(at(0, 52.5), 6.5, Angle - M_PI / 2 - half, Angle - M_PI / 2 + half);
  edge(-6, 50, -35, 50);
  edge(-35, 50, -35, -50);
  const QORI2DWFFactory_var below = NewSketch();
  Tie(QOR2DCstType_Distance, groove, Draw()->ImportGeometry(below->CreateLine({-80, 90}, {-80, -60})));
  Tie(QOR2DCstType_Length, low);
  Tie(QOR2DCstType_Distance, high, low);
  const QORI2DConstraint_var length = Tie(QOR2DCstType_Length, leaning);
  Update();
  Value(length)->Set(162);
  EXPECT_EQ(Update().find('!'), std::string::npos);
  const QORMathVector2D along = End(leaning, true) - End(leaning, false);
  EXPECT_GT(std::abs(along ^ (At(groove) - End(leaning, false))) / along.Norm(),
            neighbours::ReadDrawn(groove).Radius());
}

// Whatever height stairs get, no step ends up on the other side of the next one.
TEST_F(Sketching, StairsKeepTheirSteps) {
  std::mt19937 random(1);
  for (int steps = 2; steps < 7; ++steps) {
    sketch = NewSketch();
    std::vector<Element> lines;
    QORMathPoint2D from;
    auto draw = [&](double x, double y) {
      const QORMathPoint2D to(x, y);
      lines.push_back(Draw()->CreateLine(from, to));
      from = to;
    };
    for (int step = 0; step < steps; ++step) {
      draw(from.GetX(), from.GetY() + 5 + double(random() % 20));
      draw(from.GetX() + 5 + double(random() % 20), from.GetY());
    }
    const Element top = lines.back();
    draw(from.GetX(), 0);
    draw(0, 0);
    std::vector<QORMathVector2D> ways;
    for (const Element& one : lines) ways.push_back(End(one, true) - End(one, false));
    const QORI2DConstraint_var height = Tie(QOR2DCstType_Distance, lines.back(), top);
    for (double value : {10.0, 150.0, 25.0}) {
      Value(height)->Set(value);
      Update();
      for (std::size_t i = 0; i < lines.size(); ++i)
        EXPECT_GT((End(lines[i], true) - End(lines[i], false)) * ways[i], 0) << steps << " steps, line " << i;
    }
  }
}

TEST_F(Sketching, ConstraintsHold) {
  auto off = [&](const Element& from, const QORMathPoint2D& at) {
    QORMathVector2D along = End(from, true) - End(from, false);
    return std::abs(along ^ (at - End(from, false))) / along.Norm();
  };
  auto radius = [](const Element& of) { return QORI2DCircle_var(of)->GetRadius(); };

  QORI2DAxis_var axis = QORISketch_var(sketch)->GetAxis();
  Element mirrored = Draw()->CreatePoint({-30, 22});
  auto middle = [&] { return (End(line, false) + End(line, true)) / 2; };

  struct {
    int type;
    Element a, b;
    double value;  // 0: it has none
    std::function<double()> measure;
    double expected;
    Element c = nullptr;
  } cases[] = {
      {QOR2DCstType_Length, line, {}, 25, [&] { return End(line, false).DistanceTo(End(line, true)); }, 25},
      {QOR2DCstType_Radius, circle, {}, 7, [&] { return radius(circle); }, 7},
      {QOR2DCstType_Radius, arc, {}, 9, [&] { return End(arc, true).DistanceTo(At(arc)); }, 9},
      {QOR2DCstType_Distance, point, circle, 50, [&] { return At(point).DistanceTo(At(circle)); }, 50},
      {QOR2DCstType_Distance, point, line, 12, [&] { return off(line, At(point)); }, 12},
      {QOR2DCstType_Angle, line, other, 90, [&] { return Slope(other) - Slope(line); }, 90},
      {QOR2DCstType_Angle, line, other, -60, [&] { return Slope(other) - Slope(line); }, 60},
      {QOR2DCstType_Angle, line, other, 200, [&] { return Slope(other) - Slope(line); }, 160},
      {QOR2DCstType_On, point, circle, 0, [&] { return At(point).DistanceTo(At(circle)) - radius(circle); }, 0},
      {QOR2DCstType_On, line, point, 0, [&] { return off(line, At(point)); }, 0},
      {QOR2DCstType_Concentric, circle, small, 0, [&] { return At(circle).DistanceTo(At(small)); }, 0},
      {QOR2DCstType_Concentric, point, arc, 0, [&] { return At(point).DistanceTo(At(arc)); }, 0},
      {QOR2DCstType_Tangent, circle, line, 0, [&] { return off(line, At(circle)) - radius(circle); }, 0},
      {QOR2DCstType_Tangent, circle, small, 0,
       [&] { return At(circle).DistanceTo(At(small)) - radius(circle) - radius(small); }, 0},
      {QOR2DCstType_Parallel, line, other, 0, [&] { return Slope(line) - Slope(other); }, 0},
      {QOR2DCstType_Perpend, line, other, 0, [&] { return Slope(other) - Slope(line); }, 90},
      {QOR2DCstType_Horizontal, line, {}, 0, [&] { return Slope(line); }, 0},
      {QOR2DCstType_Vertical, other, {}, 0, [&] { return Slope(other); }, 90},
      {QOR2DCstType_MiddlePoint, point, line, 0, [&] { return At(point).DistanceTo(middle()); }, 0},
      {QOR2DCstType_Symmetry, point, mirrored, 0,
       [&] {
         return At(point).DistanceTo({-At(mirrored).GetX(), At(mirrored).GetY()});
       },
       0, axis->GetVDirection()},
      {QOR2DCstType_EquidistantPoint, circle, mirrored, 0,
       [&] { return At(point).DistanceTo(At(circle)) - At(point).DistanceTo(At(mirrored)); }, 0, point},
      {QOR2DCstType_Length, line, axis->GetVDirection(), 25,
       [&] { return std::abs(End(line, true).GetY() - End(line, false).GetY()); }, 25},
      {QOR2DCstType_Distance, point, circle, 50, [&] { return std::abs(At(point).GetX() - At(circle).GetX()); }, 50,
       axis->GetHDirection()},
  };

  for (auto& relation : neighbours::Relations())
    EXPECT_TRUE(relation.Fixes() || std::ranges::count(cases, relation.type, [](auto& one) { return one.type; }))
        << "the table above has no case of " << relation.name;

  Update();
  auto& journal = features::Journal::Get();
  for (auto& [type, a, b, value, measure, expected, c] : cases) {
    int step = journal.Begin();
    std::string told = "type " + std::to_string(type) + " " + Feature(a)->GetName().ToUtf8();
    QORI2DConstraint_var constraint = Tie(type, a, b, false, c);
    ASSERT_TRUE(constraint) << told;
    EXPECT_EQ(constraint->GetType2D(), type);
    if (value) Value(constraint)->Set(value);
    EXPECT_EQ(Update(), "Sketch.1") << told;
    EXPECT_EQ(QORICst_var(constraint)->ReadStatus(), CstStatus_True) << told;
    EXPECT_NEAR(measure(), expected, 1e-8) << told;
    EXPECT_NEAR(End(line, true).DistanceTo(End(other, false)), 0, 1e-9) << told;  // what was joined stays joined
    journal.Commit();
    journal.Undo(step, step);
  }
  EXPECT_FALSE(Tie(QOR2DCstType_Radius, line));
  EXPECT_FALSE(Tie(QOR2DCstType_Parallel, line));
  EXPECT_FALSE(Tie(QOR2DCstType_Length, Workpiece::Circle(0, 0, 1)));
}

TEST_F(Sketching, ValuesDriveTheShape) {
  Feature frame = Rectangle(0, 0, 10, 10);
  sketch = frame;
  QORListValQORISpecObject_var lines = qor::ChildrenOf(frame, "QORI2DGeomReport");
  auto fixed = Tie(QOR2DCstType_Reference, Draw()->CreatePoint({0, 0}));
  for (int i : {1, 3}) Tie(QOR2DCstType_Horizontal, lines[i]);
  for (int i : {2, 4}) Tie(QOR2DCstType_Vertical, lines[i]);
  auto width = Tie(QOR2DCstType_Length, lines[1]), height = Tie(QOR2DCstType_Length, lines[4]),
       diagonal = Tie(QOR2DCstType_Distance, Draw()->CreatePoint({0, 0}), Draw()->CreatePoint({10, 10}), true);
  Shape("Pad", frame, 10);
  Update();
  EXPECT_EQ(Value(width)->Get(), 10);
  Value(width)->Set(30);
  Value(height)->Set(40);
  EXPECT_EQ(Update(), "Sketch.2 Pad.1");
  EXPECT_EQ(Update(), "");
  EXPECT_NEAR(Volume(), 12000, 1e-6);
  EXPECT_NEAR(Value(diagonal)->Get(), 50, 1e-9);
  EXPECT_NEAR(QORICst_var(diagonal)->ReadDistance(), 50, 1e-9);
  Value(width)->Set(20);
  EXPECT_EQ(QORICst_var(width)->ReadStatus(), CstStatus_False_Value);
  Value(width)->Set(30);
  EXPECT_NEAR(End(lines[1], false).DistanceTo({0, 0}), 0, 1e-9);

  model.SaveAndLoad();
  part = model.Find("Part");
  sketch = model.Find("Sketch.2");
  EXPECT_EQ(Update().find('!'), std::string::npos);
  QORListValQORISpecObject_var constraints = qor::ChildrenOf(sketch, "QORI2DConstraint");
  ASSERT_EQ(constraints.Size(), 8);
  Value(constraints[6])->Set(20);
  EXPECT_EQ(Update(), "Sketch.2 Pad.1");
  EXPECT_NEAR(Volume(), 8000, 1e-6);

  auto other = Tie(QOR2DCstType_Length, QORIDescendants_var(sketch)->GetChild(5));  // the opposite side
  Value(other)->Set(25);
  const std::string failure =
      "The constraints cannot all hold. / Parallelism.3, Parallelism.4, Parallelism.5, Length.6 and Length.9 "
      "contradict "
      "each other.";
  EXPECT_EQ(Update(), " ! " + failure);
  EXPECT_EQ(ErrorOn(sketch), failure);
  QORIDescendants_var(sketch)->RemoveChild(other);
  EXPECT_EQ(Update(), "Sketch.2 Pad.1");
}

// Only the side that an angle asks to turn does: the steps of a free profile stay square, also when it becomes much
// shorter than some of them. The former values bring it back, in whatever order.
TEST_F(Sketching, KeepsStepsSquare) {
  const std::vector<QORMathPoint2D> corners = {{0, 0},   {80, 0},  {80, 40}, {70, 40},
                                               {70, 25}, {30, 25}, {30, 60}, {0, 60}};
  std::vector<Element> sides;
  sketch = NewSketch();
  for (std::size_t i = 0; i < corners.size(); ++i)
    sides.push_back(Draw()->CreateLine(corners[i], corners[(i + 1) % corners.size()]));
  auto width = Tie(QOR2DCstType_Length, sides[0]), step = Tie(QOR2DCstType_Distance, sides[0], sides[4]),
       corner = Tie(QOR2DCstType_Angle, sides[0], sides[1]);
  Shape("Pad", sketch, 10);
  Update();

  struct {
    QORI2DConstraint_var changed;
    double value;
    int slanted;
    bool isBack = false;
  } cases[] = {{step, 35, 0}, {width, 24, 0},       {width, 300, 0}, {step, 5, 0},
               {step, 25, 0}, {width, 80, 0, true}, {corner, 80, 1}};

  for (auto& [changed, value, slanted, isBack] : cases) {
    Value(changed)->Set(value);
    EXPECT_EQ(Update(), "Sketch.2 Pad.1") << value;
    EXPECT_EQ(slanted,
              std::ranges::count_if(sides, [](auto& side) { return std::abs(std::remainder(Slope(side), 90)) > 1e-6; }))
        << value;
    for (std::size_t i = 0; i < corners.size() && isBack; ++i)
      EXPECT_NEAR(End(sides[i], false).DistanceTo(corners[i]), 0, 1e-6) << i;
  }
}

// A figure that gets another direction to a slanted edge turns as it is, unless a side of a free one is laid there:
// then only that side turns.
TEST_F(Sketching, TurnsFiguresAsAWhole) {
  const Feature edge = QORIHSXFactory_var(model.container)->CreateLine({0, 60, 0}, {100, 75, 0}, "");
  Append(body, edge);
  auto lengthOf = [](const Element& side) { return End(side, false).DistanceTo(End(side, true)); };
  for (int type : {QOR2DCstType_Parallel, QOR2DCstType_Angle, QOR2DCstType_On, QOR2DCstType_Distance})
    for (bool isSlot : {true, false}) {
      sketch = NewSketch();
      const Element lower = Draw()->CreateLine({20, 10}, {50, 10}), upper = Draw()->CreateLine({50, 30}, {20, 30});
      Element ends[2];
      for (int i : {0, 1})
        ends[i] = isSlot ? Element(Draw()->CreateArc({i ? 20. : 50., 20}, 10, (i - 0.5) * M_PI, (i + 0.5) * M_PI))
                         : Element(Draw()->CreateLine({i ? 20. : 50., i ? 30. : 10.}, {i ? 20. : 50., i ? 10. : 30.}));
      const QORI2DConstraint_var made = Tie(type, upper, edge);
      if (type == QOR2DCstType_Angle) Value(made)->Set(40);
      if (type == QOR2DCstType_Distance) {
        EXPECT_NEAR(Value(made)->Get(), 34.86, 0.01) << "from its middle";
      }
      Update();
      EXPECT_EQ(ErrorOn(sketch), "");
      const bool isLaid = type == QOR2DCstType_On && !isSlot;
      EXPECT_NEAR(lengthOf(lower), 30, 1e-6) << type;
      EXPECT_NEAR(lengthOf(upper), isLaid ? 30 / std::cos(std::atan(0.15)) : 30, 1e-6) << type;
      EXPECT_NEAR(End(upper, false).DistanceTo(End(lower, true)), isLaid ? 57.5 : 20, 1e-6) << type;
    }
}

// A wall that moves takes the chamfer at its foot along, where it could pass its lower end.
TEST_F(Sketching, TakesChamfersAlong) {
  std::vector<QORMathPoint2D> corners = {{0, 0}, {60, 0}, {60, 5}, {7, 5}, {5, 7}, {5, 40}, {0, 40}};
  std::vector<Element> sides;
  auto draw = [&] {
    sketch = NewSketch();
    sides.clear();
    for (std::size_t i = 0; i < corners.size(); ++i)
      sides.push_back(Draw()->CreateLine(corners[i], corners[(i + 1) % corners.size()]));
  };
  draw();
  auto inner = Tie(QOR2DCstType_Distance, sides[1], sides[4]);
  for (double value : {20, 55}) {
    Value(inner)->Set(value);
    Update();
    EXPECT_EQ(ErrorOn(sketch), "");
    EXPECT_GT(End(sides[3], false).GetX(), End(sides[3], true).GetX()) << value;
  }
  EXPECT_NEAR(End(sides[3], false).DistanceTo(corners[3]), 0, 1e-6);

  // One that is as high as all is to be gets lower.
  corners = {{0, 0}, {20, 0}, {20, 10}, {10, 20}, {0, 20}};
  draw();
  auto height = Tie(QOR2DCstType_Distance, sides[0], sides[3]);
  Tie(QOR2DCstType_Distance, sides[4], sides[1]);
  for (double value : {10, 12}) {
    Value(height)->Set(value);
    Update();
    EXPECT_GT(End(sides[2], true).GetY(), End(sides[2], false).GetY() + 1) << value;
  }
}

TEST_F(Sketching, MeasuresFollowTheirLine) {
  Element forty = Draw()->CreateLine({0, 30}, {40, 30});
  QORICst_var measured =
      QORICstFactory_var(model.container)->CreateStdConstraint(CstType_Length, forty, 0, QORCstVal_Mode_Measured);
  auto length = Tie(QOR2DCstType_Length, forty);
  for (double value : {40, 55}) {
    Value(length)->Set(value);
    Update();
    EXPECT_NEAR(measured->ReadDistance(), value, 1e-9);
    EXPECT_NEAR(measured->GetRealValue(), value, 1e-9);
    EXPECT_EQ(measured->ReadStatus(), CstStatus_True);
  }
}

// Where one centre lies on another one nothing tells where it was before, nor on which side where a bracket is flat.
TEST_F(Sketching, ComesBackFromWhereNoDirectionIsSeen) {
  sketch = NewSketch();
  std::vector<Element> sides;
  for (auto& [from, to] : std::initializer_list<std::pair<QORMathPoint2D, QORMathPoint2D>>{{{60, 0}, {0, 0}},
                                                                                           {{60, 0}, {60, 50}},
                                                                                           {{60, 50}, {50, 50}},
                                                                                           {{50, 50}, {50, 10}},
                                                                                           {{50, 10}, {0, 10}},
                                                                                           {{0, 10}, {0, 0}}})
    sides.push_back(Draw()->CreateLine(from, to));
  Element stud = Draw()->CreateCircle({-30, 0}, 5), other = Draw()->CreateCircle({-40, 30}, 5);
  Tie(QOR2DCstType_Reference, sides[0]);
  Tie(QOR2DCstType_Reference, stud);
  Tie(QOR2DCstType_Distance, stud, other);
  Tie(QOR2DCstType_Angle, sides[0], sides[1]);
  Tie(QOR2DCstType_Parallel, sides[0], sides[4]);
  Tie(QOR2DCstType_Parallel, sides[1], sides[3]);
  Tie(QOR2DCstType_Perpend, sides[0], sides[5]);
  Tie(QOR2DCstType_Perpend, sides[1], sides[2]);
  for (std::size_t i : {1u, 2u, 5u}) Tie(QOR2DCstType_Length, sides[i]);
  Update();
  auto list = [&](const char* interface) { return qor::ChildrenOf(sketch, interface); };
  std::vector<neighbours::Drawn> before;
  for (const Feature& element : list("QORI2DGeomReport")) before.push_back(neighbours::ReadDrawn(element));

  auto change = [&](double distance, double angle) {
    Value(list("QORI2DConstraint")[3])->Set(distance);
    Value(list("QORI2DConstraint")[4])->Set(angle);
    Update();
    EXPECT_EQ(ErrorOn(sketch), "");
  };
  const double distance = Value(list("QORI2DConstraint")[3])->Get();
  change(distance, 120);
  change(0, 180);
  model.SaveAndLoad();
  part = model.Find("Part");
  sketch = model.Find("Sketch.2");
  change(distance, 90);
  const auto now = list("QORI2DGeomReport");
  for (std::size_t i = 0; i < before.size(); ++i) {
    const std::vector<double> numbers = neighbours::ReadDrawn(now[int(i) + 1]).numbers;
    for (std::size_t k = 0; k < numbers.size(); ++k) EXPECT_NEAR(numbers[k], before[i].numbers[k], 1e-6) << i;
  }
}

TEST_F(Sketching, DoesWithoutDeletedElements) {
  Update();
  QORI2DConstraint_var length = Tie(QOR2DCstType_Length, line);
  Tie(QOR2DCstType_Distance, circle, point);
  Tie(QOR2DCstType_Reference, arc);
  for (const Element& gone : {point, arc}) LifeCycleObject_var(gone)->remove(0);
  Value(length)->Set(25);
  Update();
  EXPECT_EQ(ErrorOn(sketch), "");
  EXPECT_NEAR(End(line, false).DistanceTo(End(line, true)), 25, 1e-8);
}

// Each of two fixed lines holds their corner: one is enough to contradict.
TEST_F(Sketching, NamesNoMoreThanContradicts) {
  for (const Element& fixed : {line, other}) Tie(QOR2DCstType_Reference, fixed);
  Element corner = Draw()->CreatePoint({10, 1}),
          up = QORI2DAxis_var(QORISketch_var(sketch)->GetAxis())->GetVDirection();
  Value(Tie(QOR2DCstType_Distance, corner, up))->Set(15);
  Update();
  EXPECT_EQ(ErrorOn(sketch), "The constraints cannot all hold. / Distance.3 and Fix.2 contradict each other.");
}

TEST_F(Sketching, TellsWhichConstraintsArePossible) {
  QORI2DConstraintAnalysis_var analysis = sketch;
  using Types = std::vector<int>;
  auto list = [&](const Element& a, const Element& b, const Element& c = nullptr) {
    QORRawCollint found;
    analysis->ListPossibleTypes(a, b, c, found);
    return Types(found.begin(), found.end());
  };
  EXPECT_EQ(list(line, circle), (Types{QOR2DCstType_Distance, QOR2DCstType_Tangent}));
  int allowed = 0;
  QORI2DConstraint_var existing, distance = Tie(QOR2DCstType_Distance, circle, line);
  analysis->CheckDefinition(line, circle, nullptr, QOR2DCstType_Distance, allowed, existing);
  EXPECT_EQ(allowed, 1);
  EXPECT_EQ(existing, distance);
  analysis->CheckDefinition(line, circle, nullptr, QOR2DCstType_Parallel, allowed, existing);
  EXPECT_EQ(allowed, 0);
  EXPECT_FALSE(existing);
  Element noFeature = Feature(sketch)->GetFeatContainer();  // as a selected edge
  analysis->CheckDefinition(noFeature, nullptr, nullptr, QOR2DCstType_On, allowed, existing);
  EXPECT_EQ(allowed, 0);

  // A type without value is offered once, a distance that would have to turn a line comes last.
  Types expected = list(line, other);
  EXPECT_EQ(expected.front(), QOR2DCstType_Angle);
  EXPECT_EQ(expected.back(), QOR2DCstType_Distance);
  EXPECT_THAT(expected, testing::IsSupersetOf({QOR2DCstType_On, QOR2DCstType_Parallel, QOR2DCstType_Perpend}));
  EXPECT_THAT(expected, testing::Not(testing::Contains(QOR2DCstType_Tangent)));
  QORI2DConstraint_var parallel = Tie(QOR2DCstType_Parallel, other, line);
  std::erase(expected, QOR2DCstType_Parallel);
  EXPECT_EQ(list(line, other), expected);
  analysis->CheckDefinition(line, other, nullptr, QOR2DCstType_Parallel, allowed, existing);
  EXPECT_EQ(allowed, 0);
  EXPECT_EQ(existing, parallel);
  QORIDescendants_var(sketch)->RemoveChild(parallel);
  Element across = Draw()->CreateLine({0, 100}, {20, 100}), down = Draw()->CreateLine({10, 90}, {10, 110});
  EXPECT_EQ(list(across, down)[0], QOR2DCstType_Angle) << "its ends lie equally far on either side";
  EXPECT_EQ(list(circle, small, line), Types{QOR2DCstType_Symmetry});
  EXPECT_EQ(list(circle, small, point), Types{QOR2DCstType_EquidistantPoint});

  // The other side of the line.
  double before = At(circle).GetY();
  ASSERT_EQ(distance->CanSwap(), 1);
  distance->Swap();
  EXPECT_LT(At(circle).GetY(), before);
  EXPECT_EQ(distance->GetSketch()->Reevaluate(), S_OK);
  EXPECT_LT(At(circle).GetY(), 4);
}

TEST_F(Sketching, LiesWhereItsPlaneLies) {
  Feature plane = Face()->GetReferencePlanes()[2];
  QORISketch_var face = sketch;
  auto position = [&] {
    QORMathPoint origin;
    QORMathDirection h, v;
    face->GetPosition(origin, h, v);
    return origin + 100 * h + 10 * v;
  };
  auto expect = [&](const QORMathPoint& expected) { EXPECT_LT(position().DistanceTo(expected), 1e-9); };
  EXPECT_EQ(face->SetSupport(Feature(circle)), 1);
  EXPECT_EQ(face->SetSupport(plane), 0);
  EXPECT_EQ(face->GetSupport(), plane);
  EXPECT_EQ(QORIAncestry_var(sketch)->GetAncestry().Size(), 2);  // and its axis
  expect({0, 100, 10});
  QORIMove_var(plane)->Move(QORMathTransformation(QORMathVector(7, 0, 0)));
  EXPECT_EQ(Update(), "Sketch.1");
  expect({7, 100, 10});
  QORIMove_var(sketch)->Move(QORMathTransformation(QORMathVector(0, 1, 2)));
  expect({7, 101, 12});
  EXPECT_EQ(Update(), "Sketch.1");

  // Free, it stays where it is and stands on itself.
  face->SetSupport(nullptr);
  QORIMove_var(plane)->Move(QORMathTransformation(QORMathVector(7, 0, 0)));
  EXPECT_EQ(Update(), "Sketch.1");
  expect({7, 101, 12});
  EXPECT_EQ(face->GetSupport(), face->GetAxis());
  EXPECT_EQ(QORPlane_var(face->GetSupport())->GetMathPlane().GetNormal() * QORMathDirection(1, 0, 0), 1);
}

TEST_F(Sketching, TakesItsNamesWithIt) {
  EXPECT_EQ(Update(), "Sketch.1");
  EXPECT_EQ(QORMfBRepDump::DumpGraph(model.Graph(), 1, 0), CheckOK);
  LifeCycleObject_var(sketch)->remove(0);
  EXPECT_EQ(QORMfBRepDump::DumpGraph(model.Graph(), 1, 0), CheckOK);
}

TEST_F(Workpiece, ExplicitElementsAnswerAsTheirGeometry) {
  QORIHSXFactory_var factory = model.container;
  QORMathTransformation up(QORMathVector(0, 0, 5));
  Feature point = factory->CreatePoint({1, 2, 3}, "P"), line = factory->CreateLine({0, 0, 0}, {0, 10, 0}, "L"),
          plane = factory->CreatePlane(QORMathPlane(QORMathPoint(0, 0, 1), QORMathI, QORMathJ), "E");
  for (int round : {0, 1}) {
    double z = 5 * round;
    EXPECT_EQ(QORPoint_var(point)->GetPoint().GetZ(), 3 + z);
    EXPECT_EQ(QORLine_var(line)->GetOrigin().GetZ(), z);
    EXPECT_EQ(QORPlane_var(plane)->GetMathPlane().GetOrigin().GetZ(), 1 + z);
    EXPECT_TRUE(QORIMfPoint_var(point) && QORIMfLine_var(line) && QORIMfPlane_var(plane));
    EXPECT_FALSE(QORIMfPlane_var(point) || QORPlane_var(line));
    for (auto& element : {point, line, plane}) {
      EXPECT_TRUE(element->IsSubTypeOf("HSXGeom") && element->IsUpToDate(nullptr));
      QORIMove_var(element)->Move(up);
      element->Update(nullptr);
    }
  }
  EXPECT_EQ(Feature(Face()->GetReferencePlanes()[1])->GetType(), "HSXPlane");
}

TEST_F(Sketching, FollowsGeometryInSpace) {
  QORIHSXFactory_var space = model.container;
  QORMathPlane tilted(QORMathPoint(50, 0, 0), QORMathJ, QORMathK);

  struct {
    Feature source;
    std::vector<double> numbers, moved;  // by 5 along x
  } cases[] = {{space->CreatePoint({1, 2, 9}, ""), {1, 2}, {6, 2}},
               {space->CreateLine({0, 0, 4}, {0, 30, 8}, ""), {0, 0, 0, 30}, {5, 0, 5, 30}},
               {space->CreatePlane(tilted, ""), {50, 0, 50, 1}, {55, 0, 55, 1}},
               {space->CreateLine({7, 8, 0}, {7, 8, 30}, ""), {7, 8}, {12, 8}}};  // square to the sketch

  QORI2DConstraintAnalysis_var analysis = sketch;
  std::vector<Feature> seen;
  for (auto& [source, numbers, moved] : cases) {
    Append(body, source);
    EXPECT_EQ(analysis->GetImportResult(source), QORI2DConstraintAnalysis::Follows);
    seen.push_back(Draw()->ImportGeometry(source));
    ASSERT_TRUE(seen.back());
    EXPECT_EQ(neighbours::ReadDrawn(seen.back()).numbers.size(), numbers.size());
    EXPECT_EQ(QORI2DImportedGeometry_var(seen.back())->GetImportOperator()->GetInputs()[1], source);
  }
  EXPECT_EQ(analysis->GetImportResult(Face()->GetReferencePlanes()[1]), QORI2DConstraintAnalysis::Nothing);  // parallel
  EXPECT_FALSE(Draw()->ImportGeometry(Face()->GetReferencePlanes()[1]));
  QORListValQORBaseUnknown_var parents;
  QORIMechanicalFeature_var(sketch)->AnalyseDirectParents("QORIMechanicalFeature", parents);
  EXPECT_TRUE(parents.Locate(cases[0].source));

  // Planes and directions have no ends that could be measured, unlike lines.
  Element up = QORI2DAxis_var(QORISketch_var(sketch)->GetAxis())->GetVDirection();
  for (const Element& endless : {Element(seen[2]), Element(cases[2].source), up}) {
    EXPECT_FALSE(Tie(QOR2DCstType_Length, endless, nullptr, true));
    EXPECT_FALSE(Tie(QOR2DCstType_MiddlePoint, point, endless));
    for (int type : {QOR2DCstType_Distance, QOR2DCstType_Angle, QOR2DCstType_On, QOR2DCstType_Parallel}) {
      int allowed;
      QORI2DConstraint_var existing;
      analysis->CheckDefinition(line, endless, nullptr, type, allowed, existing);
      EXPECT_TRUE(allowed) << type;
    }
  }
  EXPECT_TRUE(Tie(QOR2DCstType_Length, seen[1], nullptr, true));

  auto distance = Tie(QOR2DCstType_Distance, seen[1], point);
  Value(distance)->Set(20);
  Update();
  EXPECT_NEAR(At(point).GetX(), 20, 1e-9);
  for (auto& one : cases) QORIMove_var(one.source)->Move(QORMathTransformation(QORMathVector(5, 0, 0)));
  EXPECT_EQ(Update(), "Sketch.1");
  for (size_t i = 0; i < seen.size(); ++i) {
    neighbours::Drawn drawn = neighbours::ReadDrawn(seen[i]);
    EXPECT_NEAR(drawn.At(0).GetX(), cases[i].moved[0], 1e-9) << i;
  }
  EXPECT_NEAR(At(point).GetX(), 25, 1e-9);
  EXPECT_EQ(QORIGeometricalElement_var(sketch)->GetBodyResult()->cells(1).Size(), 5);  // only what was drawn
}

// Corners that only happen to lie on the ends of an edge are not tied to it together with their line.
TEST_F(Sketching, LeavesTheEndsOfEdges) {
  Feature edge = QORIHSXFactory_var(model.container)->CreateLine({0, 0, 0}, {0, 60, 0}, "");
  Append(body, edge);
  sketch = Rectangle(0, 0, 100, 60);
  Element side = qor::ChildrenOf(sketch, "QORI2DGeomReport")[4];
  Tie(QOR2DCstType_On, edge, side);
  auto height = Tie(QOR2DCstType_Length, side);
  for (double value : {60, 40, 75}) {
    Value(height)->Set(value);
    Update();
    EXPECT_EQ(ErrorOn(sketch), "");
    EXPECT_NEAR(End(side, false).DistanceTo(End(side, true)), value, 1e-9);
  }
}

// A side that was drawn on an edge leaves it to where its figure lies, however the edge runs.
TEST_F(Sketching, LeavesAnEdgeOnItsSide) {
  Feature edge = QORIHSXFactory_var(model.container)->CreateLine({0, 0, 0}, {0, 60, 0}, "");
  Append(body, edge);
  for (double end : {-30, 30}) {
    sketch = Rectangle(0, 10, end, 40);
    Element side = qor::ChildrenOf(sketch, "QORI2DGeomReport")[4];
    auto distance = Tie(QOR2DCstType_Distance, edge, side);
    for (double value : {0, 10}) {
      Value(distance)->Set(value);
      Update();
      EXPECT_NEAR(End(side, false).GetX(), end > 0 ? value : -value, 1e-7);
    }
  }
}

// Figures with a side in common stay together until their values tell otherwise. Those that only touch at a corner are
// free.
TEST_F(Sketching, PartsFigures) {
  sketch = DrawRectangle(DrawRectangle(Rectangle(0, 0, 50, 60), 50, 0, 100, 60), 50, 60, 80, 90);
  QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
  const Element right = lines[2], left = lines[8];  // in one place
  Tie(QOR2DCstType_Reference, lines[4]);
  for (int i : {1, 3}) Tie(QOR2DCstType_Horizontal, lines[i]);
  Tie(QOR2DCstType_Vertical, right);
  auto width = Tie(QOR2DCstType_Length, lines[1]), gap = Tie(QOR2DCstType_Distance, right, left);
  auto expectAt = [&](double x1, double x2) {
    Update();
    EXPECT_EQ(ErrorOn(sketch), "");
    for (bool last : {false, true}) {
      EXPECT_NEAR(End(right, last).GetX(), x1, 1e-7);
      EXPECT_NEAR(End(left, last).GetX(), x2, 1e-7);
    }
    EXPECT_EQ(End(lines[9], false).GetX(), 50);
  };
  Value(width)->Set(40);
  expectAt(40, 40);
  Value(gap)->Set(10);
  expectAt(40, 50);
  Value(gap)->Set(0);
  Value(width)->Set(30);
  expectAt(30, 30);
}

// Those that lie along a part of a side stay there, when all keep their directions.
TEST_F(Sketching, KeepsFiguresAtTheirSide) {
  sketch = DrawRectangle(Rectangle(0, 0, 50, 60), 50, 0, 80, 30);
  QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
  for (int i : {1, 3, 5, 7}) Tie(QOR2DCstType_Horizontal, lines[i]);
  for (int i : {2, 6, 8}) Tie(QOR2DCstType_Vertical, lines[i]);
  Tie(QOR2DCstType_Reference, lines[4]);
  auto width = Tie(QOR2DCstType_Length, lines[1]);
  for (double value : {40, 60}) {
    Value(width)->Set(value);
    Update();
    for (bool last : {false, true}) EXPECT_NEAR(End(lines[8], last).GetX(), value, 1e-7);
  }
}

// A side that is drawn anew closes its figure, also where another one has a corner there.
TEST_F(Sketching, ClosesTheFigureThatIsOpen) {
  sketch = DrawRectangle(Rectangle(0, 0, 50, 60), 50, 60, 80, 90);
  QORListValQORISpecObject_var lines = qor::ChildrenOf(sketch, "QORI2DGeomReport");
  auto width = Tie(QOR2DCstType_Length, lines[3]);
  Tie(QOR2DCstType_Reference, lines[4]);
  Update();
  LifeCycleObject_var(lines[8])->remove(0);
  const Element side = Draw()->CreateLine({50, 90}, {50, 60});
  Value(width)->Set(40);
  Update();
  EXPECT_NEAR(End(lines[2], true).GetX(), 40, 1e-9);
  EXPECT_EQ(End(side, true).GetX(), 50);
}

// Whatever comes past in one step, what is tied to it stays on its side, also when it was lost meanwhile. A line that
// only turns round where it is may as well be drawn the other way.
TEST_F(Sketching, StaysOnItsSideOfWhatMoves) {
  auto turn = [](const QORMathDirection& axis, double x, double degrees) {
    return QORMathTransformation(QORMathLine({x, 0, 0}, axis), degrees);
  };
  QORMathTransformation aside(QORMathVector(-100, 0, 0));

  struct {
    Feature source;
    QORMathTransformation lost;  // from there on the sketch does not see it
  } cases[] = {{QORIHSXFactory_var(model.container)->CreateLine({50, -30, 0}, {50, 30, 0}, ""), turn(QORMathI, 0, 90)},
               {QORIHSXFactory_var(model.container)->CreatePlane(QORMathPlane({50, 0, 0}, QORMathJ, QORMathK), ""),
                turn(QORMathJ, 0, 90)}};

  for (auto& [source, lost] : cases) {
    Append(body, source);
    Feature drawn = NewSketch();
    QORI2DWFFactory_var draw = drawn;
    Element left = draw->CreatePoint({30, 400}), right = draw->CreateCircle({55, 0}, 5);
    draw->CreateConstraint(source, left, nullptr, QOR2DCstType_Distance, 0, 0);
    draw->CreateConstraint(source, right, nullptr, QOR2DCstType_Tangent, 0, 0);
    draw->CreateConstraint(right, nullptr, nullptr, QOR2DCstType_Radius, 0, 0);
    Update();
    auto expectAfter = [&](const QORMathTransformation& motion, double x1, double x2) {
      QORIMove_var(source)->Move(motion);
      Update();
      EXPECT_NEAR(At(left).GetX(), x1, 1e-9);
      EXPECT_NEAR(At(right).GetX(), x2, 1e-9);
    };
    expectAfter(aside, -70, -45);
    expectAfter(turn(QORMathK, 0, 180), 70, 45);
    expectAfter(turn(QORMathK, 50, 180), 70, 45);
    expectAfter(lost, 70, 45);
    EXPECT_NE(ErrorOn(drawn), "");
    expectAfter(aside * lost.Inverse(), -30, -55);
  }
}

// A slide with a dovetail groove gets higher: the bottom of the groove comes first, where it does not fit yet. It would
// on the other side of the axis that all heights are measured from, but has no business there.
TEST_F(Sketching, StaysOnItsSideOfAnAxis) {
  auto edge = [&](const QORMathPoint& end) {
    Feature made = QORIHSXFactory_var(model.container)->CreateLine({0, 0, 0}, end, "");
    Append(body, made);
    return made;
  };
  const Feature level = edge({100, 0, 0}), upright = edge({0, 100, 0});
  sketch = NewSketch();
  const QORMathPoint2D corners[] = {{-100, -80}, {100, -80}, {100, 30}, {10, 30},
                                    {16, 20},    {-16, 20},  {-10, 30}, {-100, 30}};
  std::vector<Element> lines;
  for (std::size_t i = 0; i < 8; ++i) lines.push_back(Draw()->CreateLine(corners[i], corners[(i + 1) % 8]));
  std::vector<QORI2DConstraint_var> heights;
  for (std::size_t i : {4, 2, 6, 0}) {
    Tie(QOR2DCstType_Horizontal, lines[i]);
    heights.push_back(Tie(QOR2DCstType_Distance, level, lines[i]));
  }
  for (std::size_t i : {1, 7}) Tie(QOR2DCstType_Distance, upright, lines[i]);
  for (std::size_t i : {2, 6}) Tie(QOR2DCstType_Length, lines[i]);
  for (std::size_t i : {3, 5}) Tie(QOR2DCstType_Angle, lines[i], upright);
  Update();
  Value(heights[0])->Set(40);
  Update();
  EXPECT_NE(ErrorOn(sketch), "");
  for (std::size_t i : {1, 2}) Value(heights[i])->Set(50);
  Update();
  EXPECT_EQ(ErrorOn(sketch), "");
  EXPECT_NEAR(End(lines[4], false).GetY(), 40, 1e-6);
}

// Lengths that were typed in another unit are corrected all at once: a bent arm with bores, held by an edge outside.
TEST_F(Sketching, ComesBackFromAnotherUnit) {
  Feature edge = QORIHSXFactory_var(model.container)->CreateLine({50, -30, 0}, {50, 30, 0}, "");
  Append(body, edge);
  std::mt19937 random(3);
  auto between = [&](double low, double high) { return low + (high - low) * double(random()) / 4294967296.0; };
  for (double unit : {1000.0, 0.001})
    for (int round = 0; round < 4; ++round) {
      Feature drawn = NewSketch();
      QORI2DWFFactory_var draw = drawn;
      std::vector<QORI2DConstraint_var> lengths;
      auto tie = [&](const Element& a, int type, const Element& b = nullptr) {
        QORI2DConstraint_var made = draw->CreateConstraint(a, b, nullptr, type, 0, 0);
        if (Feature(made)->GetAttribute("values")->Size() && type != QOR2DCstType_Angle) lengths.push_back(made);
      };
      QORMathPoint2D from(51 + between(0, 5), 5);
      double heading = 0.3;
      Element before;
      for (int i = 0; i < 6; ++i) {
        QORMathPoint2D to = from + between(4, 16) * QORMathVector2D(std::cos(heading), std::sin(heading));
        Element side = draw->CreateLine(from, to),
                bore = draw->CreateCircle(from + QORMathVector2D(3, 9), between(1, 5));
        tie(side, QOR2DCstType_Length);
        tie(bore, QOR2DCstType_Radius);
        tie(bore, QOR2DCstType_Distance, side);
        tie(bore, QOR2DCstType_Distance, before ? before : Element(edge));
        if (before) tie(before, QOR2DCstType_Angle, side);
        heading += between(0.5, 2) * (i % 2 ? 1 : -1);
        from = to;
        before = side;
      }
      Update();
      std::vector<double> values;
      for (auto& length : lengths) values.push_back(Value(length)->Get());
      for (double factor : {unit, 1.0}) {
        for (std::size_t i = 0; i < lengths.size(); ++i) Value(lengths[i])->Set(factor * values[i]);
        Update();
        EXPECT_EQ(ErrorOn(drawn), "") << unit << ' ' << round << ' ' << factor;
      }
      QORIDescendants_var(body)->RemoveChild(drawn);
    }
}

// People tie and release elements in random order. What the sketch accepts holds, and each step can be taken back.
TEST_F(Sketching, HoldsWhateverIsTied) {
  Feature edge = QORIHSXFactory_var(model.container)->CreateLine({0, -20, 5}, {50, -25, 5}, "Outside");
  Append(body, edge);
  Draw()->ImportGeometry(edge);
  Draw()->ImportGeometry(Face()->GetReferencePlanes()[2]);
  Update();

  auto list = [&](const char* interface) { return qor::DescendantsOf(sketch, interface); };
  auto look = [&] {
    std::vector<double> numbers{double(list("QORI2DConstraint").Size())};
    for (const Feature& element : list("QORI2DWFGeometry"))
      for (double number : neighbours::ReadDrawn(element).numbers) numbers.push_back(number);
    return numbers;
  };
  auto& journal = features::Journal::Get();
  std::mt19937 random(11);
  auto below = [&](int end) { return int(random() % unsigned(end)); };
  int accepted = 0;
  std::set<int> types;
  for (int round = 0; round < 120; ++round) {
    std::string told = "round " + std::to_string(round);
    auto before = look();
    auto elements = list("QORI2DWFGeometry"), constraints = list("QORI2DConstraint");
    int step = journal.Begin(), type = 0;
    if (below(4) || !constraints.Size()) {
      Element chosen[3];
      int count = 1 + below(3);
      for (int i = 0; i < count; ++i) chosen[i] = elements[1 + below(elements.Size())];
      QORRawCollint possible;
      QORI2DConstraintAnalysis_var(sketch)->ListPossibleTypes(chosen[0], chosen[1], chosen[2], possible);
      if (possible.Size()) type = possible[1 + below(possible.Size())];
      bool measures = !below(4) && type != QOR2DCstType_Reference;
      bool tied = !type || Tie(type, chosen[0], chosen[1], measures, chosen[2]);
      EXPECT_TRUE(tied) << told << " type " << type;
    } else {
      QORIDescendants_var(sketch)->RemoveChild(constraints[1 + below(constraints.Size())]);
    }
    Update();
    journal.Commit();
    bool refused = !ErrorOn(sketch).empty();
    for (const Feature& constraint : refused ? QORListValQORISpecObject_var() : list("QORI2DConstraint")) {
      QORICst_var tie = constraint;
      bool holds = tie->GetCstMode() == QORCstVal_Mode_Measured || tie->ReadStatus() == CstStatus_True;
      EXPECT_TRUE(holds) << told << " " << constraint->GetName().ToUtf8();
    }
    accepted += type && !refused;
    if (type && !refused) types.insert(type);
    if (!refused && below(4)) continue;
    journal.Undo(step, step);
    Update();
    auto after = look();
    ASSERT_EQ(after.size(), before.size()) << told;
    for (std::size_t i = 0; i < after.size(); ++i) EXPECT_NEAR(after[i], before[i], 1e-6) << told;
  }
  EXPECT_GT(accepted, 40);
  EXPECT_GT(types.size(), 10u);
}
