#include <gtest/gtest.h>

#include <functional>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "RevolveOps/errors/QORMappingOpError.h"
#include "RevolveOps/errors/QORMappingOpErrorPanel.h"
#include "RevolveOps/mapping/QORRevolMappingOperator.h"
#include "features/QORIStream.h"
#include "features/QORIUndoTransaction.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORCircle.h"
#include "geometry/QORCrvEvalLocal.h"
#include "geometry/QORDistanceMin.h"
#include "geometry/QORLine.h"
#include "geometry/QORMassProperties1D.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORSurface.h"
#include "geometry/errors.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "geometry/operators/QORTopCheckJournal.h"
#include "geometry/operators/QORZRKJournalList.h"

namespace {
struct Bottle : testing::Test {
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORZRKJournalList journal, *given = &journal;
  // 40 high with radius 50, then a cone that widens at 45°.
  QORBody_var bottle = Turned({{50, 0, 0}, {50, 0, 40}, {70, 0, 60}}), tube = Turned({{50, 0, 0}, {50, 0, 40}});

  QORBody_var Polygon(const std::vector<QORMathPoint>& corners) {
    QORListValQORCurve_var lines;
    for (std::size_t i = 0; i + 1 < corners.size(); ++i)
      lines.Append(QORCurve_var(factory->createLine(corners[i], corners[i + 1])));
    return QORWireOperator(factory, lines).GetResult();
  }

  QORBody_var Turned(const std::vector<QORMathPoint>& meridian) {
    return qor::CreateRevolution(factory, Polygon(meridian), QORMathLine(QORMathO, QORMathK), QOR2PI);
  }

  QORBody_var Label(double width = 20, double height = 10) {
    double x = width / 2, y = height / 2;
    return Polygon({{-x, -y, 0}, {x, -y, 0}, {x, y, 0}, {-x, y, 0}, {-x, -y, 0}});
  }

  QORBody_var Map(const QORBody_var& body, const QORBody_var& support, int method, const QORMathPoint& reference) {
    journal.items.clear();
    QORRevolMappingOperator mapping(factory, body, support, new QORMathAxis, nullptr, given);
    mapping.SetMethod(method);
    mapping.SetPointOnRevol(reference);
    mapping.Run();
    return mapping.GetResult();
  }

  static double LengthOf(const QORBody_var& wires) {
    double length = 0;
    for (QOREdge_var edge : wires->cells(1))
      length += QORMassProperties1D(edge->curve()).GetLengthFromParams(edge->parameter(1), edge->parameter(2));
    return length;
  }

  // The angle round the axis that the wires take up about a direction.
  static double WidthOf(const QORBody_var& wires, double about) {
    double low = 0, high = 0;
    for (QOREdge_var edge : wires->cells(1))
      for (double share : {0., 0.5, 1.}) {
        QORMathPoint point = edge->curve()->point({share, edge->parameter(1), edge->parameter(2)});
        double angle = std::remainder(atan2(point.GetY(), point.GetX()) - about, QOR2PI);
        low = std::min(low, angle);
        high = std::max(high, angle);
      }
    return high - low;
  }

  static QORMathPoint At(double angle, double height) { return {50 * cos(angle), 50 * sin(angle), height}; }

  void ExpectTold(const QORBody_var& result) {
    QORTopCheckJournal check(&journal, result);
    EXPECT_EQ(check.Check(), 0) << check.faults();
    EXPECT_EQ(result->check(), 0);
  }
};

void ExpectError(const char* name, const std::function<void()>& work) {
  QORError* error = qor::Guard(work);
  ASSERT_TRUE(error) << name;
  EXPECT_STREQ(error->IsA(), name);
  Flush(error);
}
}  // namespace

TEST_F(Bottle, TakesLabelsWithTheirLengthsOrTheirLook) {
  for (double turn : {0., 0.1, 2.}) {  // at 0 the label lies over the place where the angle begins anew
    QORBody_var wrapped = Map(Label(), tube, 0, At(turn, 20));
    ASSERT_EQ(wrapped->GetNbDomains(), 1);
    EXPECT_EQ(wrapped->cells(1).Size(), 4);
    EXPECT_EQ(wrapped->cells(0).Size(), 4);  // closed
    EXPECT_NEAR(LengthOf(wrapped), 60, 6e-4);
    EXPECT_NEAR(WidthOf(wrapped, turn), 0.4, 4e-6);
    ExpectTold(wrapped);

    QORBody_var projected = Map(Label(), tube, 1, At(turn, 20));
    ASSERT_EQ(projected->GetNbDomains(), 1);
    EXPECT_EQ(projected->cells(0).Size(), projected->cells(1).Size());
    EXPECT_NEAR(LengthOf(projected), 60.2716, 6e-4);
    EXPECT_NEAR(WidthOf(projected, turn), 0.402716, 4e-6);
    ExpectTold(projected);
  }
}

TEST_F(Bottle, LeadsCurvesFromFaceToFace) {
  QORBody_var mapped = Map(Polygon({{0, -12, 0}, {0, 12, 0}}), bottle, 0, At(1, 30));
  ASSERT_EQ(mapped->cells(1).Size(), 2);
  EXPECT_EQ(mapped->GetNbDomains(), 1);
  QORDomain_var wire = mapped->domain(1);
  double expected[] = {22, 2};
  for (int i : {1, 2}) {
    QOREdge_var edge = wire->cell(i);
    EXPECT_NEAR(QORMassProperties1D(edge->curve()).GetLengthFromParams(edge->parameter(1), edge->parameter(2)),
                expected[i - 1], 2e-5);
  }
  QOREdge_var last = wire->cell(2);
  QORMathPoint end = last->curve()->point(last->parameter(2));
  EXPECT_NEAR(hypot(end.GetX(), end.GetY()), 51.4142, 5e-5);
  ExpectTold(mapped);

  for (double turn : {0., 1.})
    for (int method : {0, 1}) {
      QORBody_var label = Map(Label(20, 24), bottle, method, At(turn, 30));  // it crosses the bend twice
      EXPECT_EQ(label->cells(0).Size(), label->cells(1).Size());
      EXPECT_NEAR(LengthOf(label), method ? 89.9743 : 88 + 0.4 * sqrt(2), 0.3);
      ExpectTold(label);
    }
}

TEST_F(Bottle, KeepsRoundLabelsRoundAndCornersSharp) {
  QORCurve_var circle = factory->createCircle(QORMathPlane(), 10);
  QORBody_var round = Map(QORWireOperator(factory, circle).GetResult(), tube, 0, At(1, 20));
  EXPECT_EQ(round->cells(0).Size(), 0);
  EXPECT_NEAR(LengthOf(round), 20 * QORPI, 0.5);  // as well as six samples show it

  // A line and a quarter of a circle: the arc leaves it at a right angle and ends parallel to it, or goes on from it.
  struct Case {
    QORMathPoint centre;
    double from;
    bool isSmooth;
  };

  given = nullptr;
  for (auto& [centre, from, isSmooth] : {Case{{5, 0, 0}, 0, false}, {{10, 5, 0}, -QORPIBY2, true}}) {
    QORCurve_var line = factory->createLine({0, 0, 0}, QORMathPoint(10, 0, 0));
    QORCurve_var arc = factory->createCircle({centre, QORMathI, QORMathJ}, 5, {from, from + QORPIBY2});
    QORListValQORCurve_var both{line, arc};
    QORBody_var hook = Map(QORWireOperator(factory, both).GetResult(), tube, 0, At(1, 20));
    EXPECT_NEAR(LengthOf(hook), 10 + 2.5 * QORPI, 1e-3);
    QORCrvEvalLocal end, start;
    QOREdge_var first = hook->cells(1).Next(), second = hook->domain(1)->cell(2);
    first->curve()->evaluate(EvalFirstDerivative, first->parameter(2), end);
    second->curve()->evaluate(EvalFirstDerivative, second->parameter(1), start);
    EXPECT_NEAR(QORMathDirection(end.firstDerivative) * QORMathDirection(start.firstDerivative), isSmooth, 1e-3);
  }
}

// Faces that a cut has left of one cylinder have the same surface. What is mapped lies on the one that is meant, and
// ends at its border.
TEST_F(Bottle, TellsFacesOfOneSurfaceApart) {
  const double reach = acos(0.1);  // of each half, from its middle
  for (double middle : {0., QORPIBY2}) {
    QORMathPoint corner = middle ? QORMathPoint(60, 5, 41) : QORMathPoint(5, 60, 41);
    QORBody_var slit =
        qor::CombineBodies(factory, qor::Combination::Remove, qor::CreateCylinder(factory, QORMathOIJK, 50, 40),
                           qor::CreateBox(factory, {-corner.GetX(), -corner.GetY(), -1}, corner));
    QORDomain_var shell = factory->createDomain(2);
    for (QORFace_var face : slit->cells(2))
      if (face->geometry()->isA(qor::RunsRoundAxis)) shell->addCell(face, 1);
    QORBody_var halves = factory->createBody();
    halves->addDomain(shell);
    halves->complete();
    ASSERT_EQ(shell->cellCount(), 2);
    for (double half : {0., QORPI})
      for (double aside : {-0.2, 0.2}) {
        double turn = middle + half + aside;
        SCOPED_TRACE(turn);
        for (int method : {0, 1}) {
          QORBody_var label = Map(Label(), halves, method, At(turn, 20));
          EXPECT_NEAR(WidthOf(label, turn), method ? 0.402716 : 0.4, 4e-6);
          ExpectTold(label);
          for (auto& item : journal.items) {
            if (item.before.Size() != 2) continue;  // not the end of an edge on a face
            QORVertex_var end = item.after[1];
            EXPECT_LT(QORDistanceMin(end->geometry(), item.before[2]).distance(), 1e-4);
          }
        }
        for (int way : {-1, 1}) {
          QORBody_var line = Map(Polygon({{0, 0, 0}, {way * 90., 0, 0}}), halves, 0, At(turn, 20));
          EXPECT_NEAR(LengthOf(line), 50 * (reach - way * aside), 1e-4) << way;
        }
      }
  }
}

// Without a plane axis and a reference point, the middle of the first face serves for both.
TEST_F(Bottle, FindsItsOwnFrames) {
  QORBody_var label = Polygon({{-48, 0, 20}, {-50, 1, 20}, {-50, 1, 22}});
  QORRevolMappingOperator mapping(factory, label, tube, nullptr, nullptr, nullptr);
  mapping.SetMethod(5);  // any number but 1
  mapping.Run();
  QORMathPoint middle = mapping.GetOnSurfaceAxis()->GetOrigin();
  EXPECT_LT(middle.DistanceTo({-50, 0, 20}), 1e-6);
  EXPECT_LT(mapping.GetPlaneAxis()->GetOrigin().DistanceTo(middle), 1e-6);
  QORRevolMappingOperator copy = mapping;
  mapping.SetPlaneAxis(nullptr);
  EXPECT_TRUE(copy.GetPlaneAxis());

  EXPECT_FALSE(copy.CheckAxisSystem(factory, nullptr, nullptr));

  struct Case {
    QORBody_var body;
    QORMathPoint origin;
  };

  // A plane square to the support keeps the middle of the body; any other takes the reference point.
  for (auto& [body, origin] : {Case{Polygon({{0, 0, 9}, {4, 0, 9}, {4, 4, 9}}), {2, 0, 9}},
                               {Polygon({{-60, 0, 0}, {-60, 4, 0}, {-60, 4, 4}}), {-60, 0, 20}}}) {
    std::unique_ptr<QORMathAxis> axis(copy.CheckAxisSystem(factory, body, nullptr));
    ASSERT_TRUE(axis);
    EXPECT_LT(axis->GetOrigin().DistanceTo(origin), 1e-6) << axis->GetOrigin();
  }
}

TEST_F(Bottle, KeepsItsLabelsWithTheDocument) {
  QORIUndoTransaction_var undo = factory;
  int step = undo->NewTransaction();
  QORBody_var label = Map(Label(), tube, 0, At(0, 20));
  undo->CommitTransaction(step);
  undo->AbortTransaction(step);
  EXPECT_FALSE(label);
  undo->RedoTransaction(step);
  ExpectTold(label);

  QORStreamArea* area = nullptr;
  ASSERT_EQ(QORIStream_var(factory)->Stream(area), S_OK);
  QORGeoFactory_var other = qor::CreateGeoFactory();
  EXPECT_EQ(QORIStream_var(other)->UnStream(area), S_OK);
  delete area;
  QORBody_var loaded = other->find(label->tag()), support = other->find(tube->tag());
  ASSERT_TRUE(loaded && support);
  EXPECT_NEAR(LengthOf(loaded), 60, 6e-4);
  QORSurface_var surface = support->cells(2).Next()->geometry();
  for (QOREdge_var edge : loaded->cells(1)) EXPECT_TRUE(edge->curve()->nextPCurve(surface, nullptr));
}

TEST_F(Bottle, RefusesWhatItCannotMap) {
  QORBody_var two = factory->createBody();
  for (auto& sheet : {bottle, tube}) {
    QORDomain_var shell = factory->createDomain(2);
    for (auto& face : sheet->cells(2)) shell->addCell(face, 1);
    two->addDomain(shell);
  }
  two->complete();
  QORBody_var solid = qor::CreateCylinder(factory, QORMathOIJK, 50, 40);
  QORBody_var face = qor::CreatePrism(factory, Polygon({{0, 0, 0}, {1, 0, 0}}), {0, 1, 0});
  QORBody_var wide = Polygon({{-200, 0, 0}, {-100, 0, 0}});
  for (auto& support : {two, solid})
    ExpectError("QORInputError",
                [&] { QORRevolMappingOperator(factory, Label(), support, nullptr, nullptr, nullptr).Run(); });
  for (int method : {0, 1}) ExpectError("QORMappingOpError", [&] { Map(face, tube, method, At(0, 20)); });
  ExpectError("QORMappingOpError", [&] { Map(wide, tube, 1, At(0, 20)); });
  ExpectError("QORMappingOpError", [&] { Map(Label(20, 200), tube, 0, At(0, 20)); });
  ExpectError("QORMappingOpError", [&] { Map(Label(), tube, 0, {50, 0, 99}); });
}

TEST(MappingErrors, TellWhatIsWrong) {
  QORMappingOpError error(131073, "MapOpInp1", "QORMappingErrorMsg");
  EXPECT_FALSE(error.GetNLSMessage() == QORUnicodeString("MapOpInp1"));
  unsigned count = 0;
  const QORErrDsc* table = nullptr;
  error.GetErrorTable(&count, &table);
  ASSERT_EQ(count, 2u);
  EXPECT_EQ(table[0].number, 131073u);

  QORMappingOpErrorPanel panel;
  EXPECT_EQ(panel.GetVisibility(), int(QORDialog::Hidden));
  EXPECT_FALSE(panel.GetTitle() == QORUnicodeString("Develop Messages"));
  panel.SetVisibility(QORDialog::Shown);
  panel.GetOKButton()->UserPress();
  EXPECT_EQ(panel.GetVisibility(), int(QORDialog::Hidden));
}
