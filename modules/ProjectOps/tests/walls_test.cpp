#include <gtest/gtest.h>

#include <set>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathPlane.h"
#include "ProjectOps/walls/QORMapOperSweptWall.h"
#include "geometry/QORCircle.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORLine.h"
#include "geometry/QORMassProperties1D.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPrimitives.h"
#include "geometry/errors.h"
#include "geometry/hybrid_operators.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "geometry/operators/QORZRKJournalList.h"

namespace {
// A quarter of a tube with radius 50 and height 20, beside the flat wall that touches it at (50, 0).
struct Walls : testing::Test {
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORZRKJournalList journal, *given = &journal;
  QORMapOperSweptWall* mapping = nullptr;
  QORBody_var round, flat;

  ~Walls() override { Remove(mapping); }

  QORBody_var Polygon(const std::vector<QORMathPoint>& corners) {
    QORListValQORCurve_var lines;
    for (std::size_t i = 0; i + 1 < corners.size(); ++i) lines.Append(factory->createLine(corners[i], corners[i + 1]));
    return QORWireOperator(factory, lines).GetResult();
  }

  QORBody_var Rectangle() { return Polygon({{50, 10, 5}, {50, 30, 5}, {50, 30, 15}, {50, 10, 15}, {50, 10, 5}}); }

  // The profile has two edges, which the wall does not show.
  void Build(const QORBody_var& guides) {
    QORBody_var profile = Polygon({{50, 0, 0}, {50, 0, 7}, {50, 0, 20}});
    mapping = CreateQORMapOperSweptWall(factory, profile, profile, guides, 0, QORMathK, QORMathK, 0, given);
    mapping->Run();
    mapping->GetWallSkins(round, flat);
  }

  template <class Curve>
  QORBody_var Guides(Curve&& curveAt) {
    QORBody_var guides = factory->createBody();
    for (double height : {0., 20.}) {
      QORDomain_var wire = factory->createDomain(1);
      wire->addCell(factory->createEdge(QORCurve_var(curveAt(height))), 1);
      guides->addDomain(wire);
    }
    guides->complete();
    return guides;
  }

  QORBody_var Arcs(const QORCrvLimits& range, bool isReversed = false) {
    return Guides([&](double height) {
      QORMathPlane plane({0, 0, height}, QORMathI, isReversed ? -QORMathJ : QORMathJ);
      return factory->createCircle(plane, 50, range);
    });
  }

  static double AreaOf(const QORBody_var& sheet) { return sheet ? QORMassProperties3D(sheet).wetArea() : 0; }

  static double LengthOf(const QORBody_var& wires) {
    double length = 0;
    for (QOREdge_var edge : wires->cells(1))
      length += QORMassProperties1D(edge->curve()).GetLengthFromParams(edge->parameter(1), edge->parameter(2));
    return length;
  }

  // Whether the journal leads from the cell to one of the result, over as many items as it takes.
  bool LeadsTo(const QORBody_var& result, const QORCell_var& source) const {
    std::set<const QORBaseUnknown*> reached{source->GetImpl()};
    for (std::size_t before = 0; before < reached.size();) {
      before = reached.size();
      for (auto& item : journal.items)
        for (auto& from : item.before)
          if (reached.count(from->GetImpl()))
            for (auto& to : item.after) reached.insert(to->GetImpl());
    }
    for (auto& cell : result->cells(-1))
      if (reached.count(cell->GetImpl())) return true;
    return false;
  }
};
}  // namespace

TEST_F(Walls, AreDevelopedBesideTheGuide) {
  for (bool isReversed : {false, true}) {
    given = isReversed ? nullptr : &journal;
    Build(isReversed ? Arcs({3 * QORPIBY2, QOR2PI}, true) : Arcs({0, QORPIBY2}));
    for (auto& wall : {QORBody_var(mapping->GetResult()), round, flat}) {
      EXPECT_NEAR(AreaOf(wall), 500 * QORPI, 0.5);
      EXPECT_EQ(wall->check(), 0);
    }
    QORMathBox box = flat->box();
    EXPECT_NEAR(box.GetStartPoint().GetY(), 0, 1e-6);
    EXPECT_NEAR(box.GetEndPoint().GetY(), 25 * QORPI, 1e-3);
    mapping->Run();  // begins anew
    mapping->GetWallSkins(round, flat);
    for (auto& wall : {round, flat}) EXPECT_NEAR(AreaOf(wall), 500 * QORPI, 0.5);
    Remove(mapping);
  }
}

TEST_F(Walls, CarryWiresAndFacesToEachOther) {
  Build(Arcs({0, QORPIBY2}));
  QORBody_var label = Rectangle();
  QORBody_var wrapped = mapping->MapOntoWall(label, flat, round, nullptr, QORMapOperSweptWall::Outline);
  ASSERT_EQ(wrapped->GetNbDomains(), 1);
  EXPECT_EQ(wrapped->check(), 0);
  EXPECT_NEAR(LengthOf(wrapped), 60, 0.01);
  for (QOREdge_var edge : wrapped->cells(1))
    for (double share : {0., 0.3}) {
      QORMathPoint point = edge->curve()->point({share, edge->parameter(1), edge->parameter(2)});
      double angle = atan2(point.GetY(), point.GetX());
      EXPECT_NEAR(hypot(point.GetX(), point.GetY()), 50, 1e-3);
      EXPECT_GT(angle, 0.2 - 1e-4);
      EXPECT_LT(angle, 0.6 + 1e-4);
    }
  for (auto& edge : label->cells(1)) EXPECT_TRUE(LeadsTo(wrapped, edge));

  QORBody_var face = mapping->MapOntoWall(wrapped, round, flat, nullptr, QORMapOperSweptWall::Fill);
  EXPECT_EQ(face->check(), 0);
  EXPECT_NEAR(AreaOf(face), 200, 0.1);
  for (auto& edge : label->cells(1)) EXPECT_TRUE(LeadsTo(face, edge));

  // Backward starts from the second wall. A face goes by its borders, a solid by where the wall cuts it.
  QORBody_var solid = qor::CreateBox(factory, {40, 10, 5}, {60, 30, 15});
  for (auto& body : {face, solid}) {
    QORBody_var again = mapping->MapOntoWall(body, round, flat, nullptr, QORMapOperSweptWall::Backward);
    EXPECT_EQ(again->GetNbDomains(), 1);
    EXPECT_NEAR(LengthOf(again), 60, 0.01);
    int mapped = 0;
    for (auto& cell : body->cells(body == solid ? 2 : 1)) mapped += LeadsTo(again, cell);
    EXPECT_EQ(mapped, 4);
  }
  EXPECT_EQ(journal.items.back().type, int(JournalModification));
  int deleted = 0;
  for (auto& item : journal.items)
    if (item.type == JournalDeletion) deleted += item.before.Size();
  EXPECT_EQ(deleted, 2);
}

// A guide that the flat wall does not continue goes on alone.
TEST_F(Walls, StandAloneOnStraightAndClosedGuides) {
  Build(Guides([&](double height) { return factory->createLine({50, 0, height}, QORMathPoint(50, 30, height)); }));
  for (auto& wall : {QORBody_var(mapping->GetResult()), round, flat}) EXPECT_NEAR(AreaOf(wall), 600, 0.1);
  Remove(mapping);
  Build(Arcs({0, QOR2PI}));
  EXPECT_NEAR(AreaOf(mapping->GetResult()), 2000 * QORPI, 1);
  EXPECT_NEAR(AreaOf(round), 2000 * QORPI, 1);
  EXPECT_EQ(round->check(), 0);
  EXPECT_FALSE(flat);
}

TEST_F(Walls, RefuseWhatTheyCannotMap) {
  EXPECT_FALSE(CreateQORMapOperSweptWall(nullptr, 0, nullptr));
  mapping = CreateQORMapOperSweptWall(factory, 0, nullptr);
  EXPECT_FALSE(mapping->GetResult());
  QORBody_var label = Rectangle(), wall = qor::CreatePrism(factory, Polygon({{50, 0, 0}, {50, 50, 0}}), {0, 0, 20});
  QORBody_var point = QORVertexOperator(factory, factory->createPoint({50, 5, 5})).GetResult();
  QORBody_var away = Polygon({{0, 100, 0}, {0, 120, 0}});

  struct Case {
    QORBody_var body, from, to;
  };

  for (auto& [body, from, to] :
       {Case{label, label, wall}, {label, wall, nullptr}, {point, wall, wall}, {away, wall, wall}}) {
    QORError* error = qor::Guard([&] { mapping->MapOntoWall(body, from, to, nullptr, QORMapOperSweptWall::Outline); });
    ASSERT_TRUE(error);
    EXPECT_TRUE(error->IsAKindOf("QORInputError"));
    EXPECT_EQ(error->GetId(), 1u);
    EXPECT_STREQ(error->GetFile(), "QORMapOperSweptWallCx2");
    Flush(error);
  }
  QORError* error = qor::Guard([&] { mapping->Run(); });  // without guides
  ASSERT_TRUE(error);
  Flush(error);
}
