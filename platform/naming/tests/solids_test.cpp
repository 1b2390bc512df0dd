// Names of real solids: the kernel makes the cells and tells what they come from.
#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <random>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathTransformation.h"
#include "NumKit/QORMathVector.h"
#include "features/QORINamingContext.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORLine.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORTransfoManager.h"
#include "geometry/QORVertex.h"
#include "geometry/errors.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORProcReport.h"
#include "naming/QORReportErrors.h"
#include "naming/QORReportSelect.h"

namespace {
const std::string T = "F(57,2)", FR = "F(57,0,F(12,r1))", R = "F(57,0,F(12,r2))", BK = "F(57,0,F(12,r3))",
                  L = "F(57,0,F(12,r4))";

class Solids : public testing::Test {
 protected:
  using Operation = std::function<QORBody_var(QORZRKJournalList*)>;

  // Its border is r1.
  QORBody_var Disc(int number, const QORMathPlane& plane, double radius) {
    QORDomain_var wire = factory->createDomain(1);
    QOREdge_var round = factory->createEdge(QORCurve_var(factory->createCircle(plane, radius)));
    wire->addCell(round, 1);
    QORBody_var body = factory->createBody();
    body->addDomain(wire);
    body->freeze();
    auto* scope = graph.CreateScope(number);
    scope->AddAssociatedObject(body);
    auto* node = scope->CreateNode();
    node->SetAssociatedObjects({round});
    node->CreateInfo()->SetLabel("r1");
    return body;
  }

  // A wire of lines with the names r1, r2 …, each ending where the next one begins. Its free ends have names too.
  QORBody_var Sketch(int number, const std::vector<QORMathPoint>& points, const char* name = "r", bool isOpen = false) {
    std::vector<QORVertex_var> ends(points.size());
    QORDomain_var wire = factory->createDomain(1);
    std::vector<QOREdge_var> lines;
    for (std::size_t i = 0, next = 1; i < points.size() - isOpen; ++i, next = (i + 1) % points.size()) {
      auto line = factory->createEdge(QORCurve_var(factory->createLine(points[i], points[next])), ends[i], ends[next]);
      ends[i] = line->vertex(1);
      ends[next] = line->vertex(2);
      wire->addCell(line, 1);
      lines.push_back(line);
    }
    QORBody_var body = factory->createBody();
    body->addDomain(wire);
    body->freeze();
    auto* scope = graph.CreateScope(number);
    scope->AddAssociatedObject(body);
    auto add = [&](const QORCell_var& cell, const std::string& label) {
      auto* node = scope->CreateNode();
      node->SetAssociatedObjects({cell});
      node->CreateInfo()->SetLabel(name + label);
    };
    for (std::size_t i = 0; i < lines.size(); ++i) add(lines[i], std::to_string(i + 1));
    if (isOpen) {
      add(ends.front(), "1.1");
      add(ends.back(), std::to_string(lines.size()) + ".2");
    }
    ExpectRoundTrips(number);
    return body;
  }

  QORBody_var Rectangle(int number, double x, double y, double width, double depth, double z = 0,
                        const char* name = "r") {
    return Sketch(number, {{x, y, z}, {x + width, y, z}, {x + width, y + depth, z}, {x, y + depth, z}}, name);
  }

  QORBody_var Store(int number, const std::vector<int>& operands, const Operation& operation) {
    auto body = StoreParted(number, operands, operation);
    ExpectRoundTrips(number);
    return body;
  }

  // The kernel may have parted closed edges, which are still found as one.
  QORBody_var StoreParted(int number, const std::vector<int>& operands, const Operation& operation) {
    std::vector<std::unique_ptr<QORReportAppliElt>> owned;
    std::vector<QORReportAppliElt*> elements;
    for (int operand : operands) {
      owned.push_back(std::make_unique<QORReportAppliElt>(operand, NULL_var, 0));
      elements.push_back(owned.back().get());
    }
    QORProcReport report(&graph, elements.data(), int(elements.size()));
    auto body = operation(report.GetZRKJournal());
    QORReportAppliElt result(number, body, 0);
    report.Store(&result);
    result.Check(&graph);
    return body;
  }

  QORBody_var Prism(int number, int sketch, const QORBody_var& profile, double height) {
    return Store(number, {sketch}, [&](auto* journal) {
      return qor::CreatePrism(factory, profile, {0, 0, height}, journal);
    });
  }

  void SaveAndRead() {
    char* block = nullptr;
    int length = 0;
    graph.Write(block, length);
    graph.Read(block, length);
    delete[] block;
  }

  // Each cell comes back when it was selected, alone when only the piece was meant. No face goes without origin.
  void ExpectRoundTrips(int feature) {
    auto* scope = graph.FindScope(feature);
    QORBody_var body = scope->GetAssociatedObject(1);
    for (auto& cell : body->cells(-1))
      for (int code : {QORReportSelect::FacePiece, QORReportSelect::WholeEdge}) {
        if (cell->GetDimension() > 2) continue;
        std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(scope, cell, code));
        std::unique_ptr<QORString> label(selector->GetExtendedLabel());
        EXPECT_EQ(label->FindPosition("x"), -1) << *label;
        std::unique_ptr<QORReportSelect> copy(QORReportSelect::GetSelect(label.get()));
        std::unique_ptr<QORListValQORBaseUnknown_var> found(copy->GetBrep(scope, &graph));
        EXPECT_TRUE(found->Locate(cell) && (code > 1 || found->Size() == 1)) << Centre(cell) << " by " << *label;
      }
  }

  static std::string Centre(const QORGeometry_var& cell, double scale = 1) {
    double low[3], high[3];
    cell->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
    std::string text;
    for (int i = 0; i < 3; ++i) text += (i ? " " : "") + std::to_string(std::lround((low[i] + high[i]) / 2 / scale));
    return text;
  }

  // The centres of the cells that a label names, sorted, or "lost".
  std::string Find(int feature, const std::string& label) {
    QORString text(label);
    std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&text));
    std::vector<std::string> centres;
    auto* error = qor::Guard([&] {
      std::unique_ptr<QORListValQORBaseUnknown_var> cells(selector->GetBrep(graph.FindScope(feature), &graph));
      for (auto& cell : *cells) centres.push_back(Centre(cell));
    });
    if (error) {
      EXPECT_TRUE(error->IsAKindOf(QORReportConnexityError::ClassName())) << error->GetMessageText().ToUtf8();
      Flush(error);
      return "lost";
    }
    std::sort(centres.begin(), centres.end());
    std::string all;
    for (auto& centre : centres) qor::AddToList(all, centre);
    return all;
  }

  QORListValQORCell_var FindCells(int feature, const std::string& label) {
    QORString text(label);
    std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&text));
    std::unique_ptr<QORListValQORBaseUnknown_var> cells(selector->GetBrep(graph.FindScope(feature), &graph));
    QORListValQORCell_var found;
    for (auto& cell : *cells) found.Append(cell);
    return found;
  }

  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBrpGraph graph{QORINamingContext_var(factory)};
};
}  // namespace

TEST_F(Solids, BoxWithAnEdgeCutAway) {
  const std::string G = "F(91,," + FR + "," + R + ")";
  for (double width : {100, 140}) {
    auto box = Prism(57, 12, Rectangle(12, 0, 0, width, 60), 40);
    Store(91, {57}, [&](auto* journal) {
      return qor::ChamferEdges(factory, box, FindCells(57, "E(" + FR + "," + R + ")"), 10, journal);
    });
    auto at = [&](double x, const char* yz) { return std::to_string(std::lround(x)) + yz; };

    struct {
      std::string label, inBox, afterCut;
    } const references[] = {{T, at(width / 2, " 30 40"), at(width / 2, " 30 40")},
                            {"E(" + T + "," + FR + ")", at(width / 2, " 0 40"), at(width / 2 - 5, " 0 40")},
                            {"V(" + T + "," + BK + "," + L + ")", "0 60 40", "0 60 40"},
                            {"E(" + FR + "," + R + ")", at(width, " 0 20"), "lost"},
                            {"V(" + T + "," + FR + "," + R + ")", at(width, " 0 40"), "lost"},
                            {G, "lost", at(width - 5, " 5 20")},
                            {"V(" + T + "," + FR + "," + G + ")", "lost", at(width - 10, " 0 40")}};

    for (bool isRead : {false, true}) {
      if (isRead) SaveAndRead();
      for (auto& [label, inBox, afterCut] : references) {
        EXPECT_EQ(Find(57, label), inBox) << label;
        EXPECT_EQ(Find(91, label), afterCut) << label;
      }
    }
  }
}

// A slot cuts the top in two, then a block beside the box ends level with it.
TEST_F(Solids, BoxWithSlotHoleAndBlock) {
  auto body = Prism(57, 12, Rectangle(12, 0, 0, 100, 60), 40);
  auto combine = [&](int number, int before, int toolNumber, const QORBody_var& tool, qor::Combination how) {
    body = Store(number, {before, toolNumber},
                 [&](auto* journal) { return qor::CombineBodies(factory, how, body, tool, journal); });
  };
  combine(96, 57, 95, Prism(95, 94, Rectangle(94, 40, 0, 10, 60, 30, "s"), 10), qor::Combination::Remove);
  EXPECT_EQ(Find(96, T), "20 30 40, 75 30 40");
  const std::string W1 = "F(95,0,F(94,s4))", left = "P(" + T + ";" + L + "," + W1 + ")";
  EXPECT_EQ(Find(96, left), "20 30 40");
  EXPECT_EQ(Find(96, "E(" + T + "," + FR + ";" + L + "," + W1 + ";@4,@6)"), "20 0 40");

  combine(61, 96, 60, Prism(60, 59, Rectangle(59, 100, 20, 30, 20, 0, "b"), 40), qor::Combination::Add);
  EXPECT_EQ(Find(61, "F(60,2)"), "90 30 40");
  EXPECT_EQ(Find(61, "E(" + R + "," + T + ")"), "100 10 40, 100 50 40");
  EXPECT_EQ(Find(61, "E(" + R + ",F(60,2))"), "lost");
  EXPECT_EQ(Find(61, left), "20 30 40");

  // A moved copy under a name of its own, and the body itself moved.
  for (auto [number, type] : {std::pair{200, QORProcReport::NewNames}, std::pair{61, QORProcReport::SameNames}}) {
    QORReportAppliElt source(61, NULL_var, 0);
    QORReportAppliElt* operands[] = {&source};
    QORProcReport report(&graph, operands, 1);
    QORTransfoManager move(QORMathTransformation(QORMathVector(0, 1000, 0)), factory);
    move.Add(body);
    move.Run();
    move.WriteReport(report.GetZRKJournal(), JournalCreation);
    QORReportAppliElt result(number, move.ReadImage(body), 0);
    report.StoreInCopy(&result, &graph, type);
    result.Check(&graph);
    ExpectRoundTrips(number);
  }
  EXPECT_EQ(Find(200, "E(F(200,," + R + "),F(200,," + T + "))"), "100 1010 40, 100 1050 40");
  EXPECT_EQ(Find(200, "E(F(200,," + R + "),F(200,,F(60,2)))"), "lost");
  EXPECT_EQ(Find(61, "E(" + R + "," + T + ")"), "100 1010 40, 100 1050 40");
  EXPECT_EQ(Find(61, left), "20 1030 40");
}

TEST_F(Solids, SweptProfilesNameAllTheirCells) {
  auto ring = Rectangle(12, 10, 0, 20, 30);
  auto pin = Rectangle(13, 0, 0, 20, 30);  // one side lies on the axis
  auto angle = Sketch(14, {{0, 0, 0}, {50, 0, 0}, {50, 50, 0}}, "r", true);
  QORMathLine axis({0, 0, 0}, QORMathDirection(0, 1, 0));
  auto turn = [&](int number, int sketch, const QORBody_var& profile, double by) {
    Store(number, {sketch}, [&](auto* journal) { return qor::CreateRevolution(factory, profile, axis, by, journal); });
    return graph.FindScope(number)->Size();
  };
  EXPECT_EQ(turn(20, 12, ring, QOR2PI), 4);
  EXPECT_EQ(Find(20, "F(20,0,F(12,r1))"), "0 0 0");
  EXPECT_EQ(turn(21, 12, ring, QORPI), 6);
  EXPECT_EQ(Find(21, "F(21,1)"), "20 15 0");
  EXPECT_EQ(turn(22, 13, pin, QOR2PI), 3);
  EXPECT_EQ(turn(23, 13, pin, QORPI), 5);

  Prism(30, 14, angle, 20);  // a sheet of two faces: its borders have nodes as well
  EXPECT_EQ(graph.FindScope(30)->Size(), 8);
  EXPECT_EQ(Find(30, "F(30,0,F(14,r1))"), "25 0 10");
  EXPECT_EQ(Find(30, "B(F(30,2,F(14,r1)))"), "25 0 20");
  EXPECT_EQ(Find(30, "B(F(30,0,F(14,r1.1)))"), "0 0 10");
}

// Both ends of a bore across a pin lie between the same faces. Each is found where the bore turns, also in a mirror.
TEST_F(Solids, EndsOfABoreAreToldApart) {
  const QORMathVector up(0, 0, 1);
  const std::string ends = "E(F(57,0,F(12,r1)),F(95,0,F(94,r1));", near = ends + "U(@3);U(@3))",
                    far = ends + "L(@3);L(@3))";
  const QORMathTransformation reflection(QORMath3x3Matrix({1, 0, 0}, {0, -1, 0}, {0, 0, 1}), {});
  for (double angle : {1., 2., 4., 5.}) {
    const QORMathVector along(std::cos(angle), std::sin(angle), 0);
    auto pin =
        Prism(57, 12, Disc(12, QORMathPlane(QORMathPoint(), QORMathVector(1, 0, 0), QORMathVector(0, 1, 0)), 40), 100);
    auto profile = Disc(94, QORMathPlane(QORMathPoint(0, 0, 50) - 60 * along, up ^ along, up), 10);
    auto bore =
        Store(95, {94}, [&](auto* journal) { return qor::CreatePrism(factory, profile, 120 * along, journal); });
    auto body = Store(96, {57, 95}, [&](auto* journal) {
      return qor::CombineBodies(factory, qor::Combination::Remove, pin, bore, journal);
    });
    Store(200, {96}, [&](auto* journal) {
      QORTransfoManager mirror(reflection, factory);
      mirror.Add(body);
      mirror.Run();
      mirror.WriteReport(journal, JournalModification);
      return QORBody_var(mirror.ReadImage(body));
    });
    auto side = [&](int feature, const std::string& label) {
      double low[3], high[3];
      FindCells(feature, label)[1]->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
      double y = feature == 200 ? -low[1] - high[1] : low[1] + high[1];
      return (low[0] + high[0]) * std::cos(angle) + y * std::sin(angle);
    };
    for (int feature : {96, 200}) {
      EXPECT_LT(side(feature, near), 0) << angle;
      EXPECT_GT(side(feature, far), 0) << angle;
    }
  }
}

// Through a ring that is round all over it has two ends of each kind. Which one is told along the bore; older labels go
// by the place in space.
TEST_F(Solids, EndsOfABoreInOneFaceAreToldApart) {
  const std::string ends = "E(F(57,0,F(12,r1)),F(95,0,F(94,r1));";
  for (double angle : {1., 2., 4., 5.}) {
    const QORMathVector up(0, 0, 1), along(std::cos(angle), std::sin(angle), 0);
    auto section = Disc(12, QORMathPlane(QORMathPoint(60, 0, 0), QORMathVector(1, 0, 0), up), 30);
    auto ring = Store(57, {12}, [&](auto* journal) {
      return qor::CreateRevolution(factory, section, {{0, 0, 0}, QORMathDirection(0, 0, 1)}, QOR2PI, journal);
    });
    auto profile = Disc(94, QORMathPlane(QORMathPoint(0, 0, 15) - 120 * along, up ^ along, up), 10);
    auto bore =
        Store(95, {94}, [&](auto* journal) { return qor::CreatePrism(factory, profile, 240 * along, journal); });
    StoreParted(96, {57, 95}, [&](auto* journal) {
      return qor::CombineBodies(factory, qor::Combination::Remove, ring, bore, journal);
    });
    auto place = [&](const std::string& label, const QORMathVector& way) {
      double low[3], high[3];
      FindCells(96, ends + label + ")")[1]->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
      return QORMathVector(low[0] + high[0], low[1] + high[1], 0) * way;
    };
    for (std::string end : {"L", "U"}) {
      EXPECT_GT(place(end + "(@3;#1/2);" + end + "(@3;#1/2)", along), 0) << angle;
      EXPECT_LT(place(end + "(@3;#2/2);" + end + "(@3;#2/2)", along), 0) << angle;
      EXPECT_LT(place(end + "(@3);" + end + "(@3);#1/4", {1, 0, 0}), 0) << angle;
      EXPECT_GT(place(end + "(@3);" + end + "(@3);#4/4", {1, 0, 0}), 0) << angle;
    }
    const std::string all = std::to_string(FindCells(96, "E(F(57,0,F(12,r1)),F(95,0,F(94,r1)))").Size());
    EXPECT_LT(place("#1/" + all, {1, 0, 0}), 0) << angle;
    EXPECT_GT(place("#" + all + "/" + all, {1, 0, 0}), 0) << angle;
  }
}

// Parts of random blocks, pockets, fillets and chamfers, made again a little larger: every face, edge and corner that
// was selected is found where it belongs. Sizes in tens let many faces merge.
TEST_F(Solids, SelectionsOfRandomPartsHold) {
  struct Selection {
    std::string label, place;
  };

  auto select = [&](int feature, const QORCell_var& cell, double scale) {
    std::unique_ptr<QORReportSelect> selector(
        QORReportSelect::GetSelect(graph.FindScope(feature), cell, QORReportSelect::FacePiece));
    std::unique_ptr<QORString> label(selector->GetExtendedLabel());
    return Selection{label->Characters(), Centre(cell, scale)};
  };
  for (unsigned seed = 0; seed < 15; ++seed) {
    std::vector<std::string> dressed;  // the edges that fillets and chamfers were put on
    std::vector<Selection> selections;
    for (double scale : {1.0, 1.03}) {
      std::mt19937 random(seed);
      auto size = [&](int low, int high) { return scale * 10 * (low + int(random() % unsigned(high - low + 1))); };
      auto body = Prism(57, 12, Rectangle(12, 0, 0, 100 * scale, 60 * scale), 40 * scale);
      int last = 57;
      std::size_t dressUps = 0;
      for (int step = 100; step < 150; step += 10) {
        unsigned kind = random() % 4, edge = random();
        double x = size(-2, 9), y = size(-2, 5), z = size(0, 3), width = size(1, 6), depth = size(1, 4),
               height = size(1, 4);
        auto* error = qor::Guard([&] {
          if (kind < 2) {
            auto tool = Prism(step + 1, step, Rectangle(step, x, y, width, depth, z, "s"), height);
            body = Store(step + 2, {last, step + 1}, [&](auto* journal) {
              auto how = kind ? qor::Combination::Add : qor::Combination::Remove;
              return qor::CombineBodies(factory, how, body, tool, journal);
            });
          } else {
            auto edges = body->cells(1);
            if (scale == 1) dressed.push_back(select(last, *(edges.begin() + edge % unsigned(edges.Size())), 1).label);
            auto chosen = FindCells(last, dressed[dressUps++]);
            body = Store(step + 2, {last}, [&](auto* journal) {
              return kind == 2 ? qor::FilletEdges(factory, body, chosen, 4 * scale, journal)
                               : qor::ChamferEdges(factory, body, chosen, 4 * scale, journal);
            });
          }
          last = step + 2;
        });
        EXPECT_TRUE(!error || error->IsAKindOf(QOROperatorError::ClassName())) << error->GetMessageText().ToUtf8();
        Flush(error);  // the tool misses the body, or the edge leaves no room
      }
      if (scale == 1)
        for (auto& cell : body->cells(-1))
          if (cell->GetDimension() < 3) selections.push_back(select(last, cell, QORReportSelect::FacePiece));
      if (scale > 1)
        for (auto& [label, place] : selections) {
          auto found = FindCells(last, label);
          EXPECT_EQ(found.Size(), 1) << label;
          EXPECT_EQ(Centre(found[1], scale), place) << label;
        }
    }
  }
}
