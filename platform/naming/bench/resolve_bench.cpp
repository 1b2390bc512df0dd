// Finding one face, edge or corner in prisms of different size: a few look-ups, whatever the number of faces.
#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathVector.h"
#include "features/QORINamingContext.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORLine.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORVertex.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORProcReport.h"
#include "naming/QORReportSelect.h"

namespace {
class Prism {
 public:
  explicit Prism(int faces) {
    int sides = faces - 2;
    std::vector<QORVertex_var> ends(std::size_t(sides), nullptr);
    auto point = [&](int i) {
      double angle = QOR2PI * i / sides;
      return QORMathPoint(1000 * std::cos(angle), 1000 * std::sin(angle), 0);
    };
    QORDomain_var wire = factory->createDomain(1);
    auto* sketch = graph.CreateScope(12);
    for (int i = 0; i < sides; ++i) {
      auto &first = ends[std::size_t(i)], &last = ends[std::size_t((i + 1) % sides)];
      QORCurve_var line = factory->createLine(point(i), point((i + 1) % sides));
      auto edge = factory->createEdge(line, first, last);
      first = edge->vertex(1);
      last = edge->vertex(2);
      wire->addCell(edge, 1);
      auto* node = sketch->CreateNode();
      node->SetAssociatedObjects({edge});
      node->CreateInfo()->SetLabel("r" + std::to_string(i + 1));
    }
    profile = factory->createBody();
    profile->addDomain(wire);
    profile->freeze();
    Record();
  }

  void Record() {
    QORReportAppliElt operand(12, NULL_var, 0);
    QORReportAppliElt* operands[] = {&operand};
    QORProcReport report(&graph, operands, 1);
    if (!body) body = qor::CreatePrism(factory, profile, {0, 0, 10}, &journal);
    report.GetZRKJournal()->InsertJournal(&journal);
    QORReportAppliElt result(57, body, 0);
    report.Store(&result);
  }

  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBrpGraph graph{QORINamingContext_var(factory)};
  QORBody_var profile, body;
  QORZRKJournalList journal;
};

void Resolve(benchmark::State& state, const char* label) {
  Prism prism(int(state.range(0)));
  QORString text(label);
  std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&text));
  auto* scope = prism.graph.FindScope(57);
  for (auto _ : state) delete selector->GetBrep(scope, &prism.graph);
}

void Select(benchmark::State& state) {
  Prism prism(int(state.range(0)));
  auto* scope = prism.graph.FindScope(57);
  QORCell_var edge = prism.body->cells(1).Next();
  for (auto _ : state) delete QORReportSelect::GetSelect(scope, edge, QORReportSelect::EdgePiece);
}

// A plate that slots part into pieces: four faces for each of them.
class SlottedPlate {
 public:
  explicit SlottedPlate(int faces) {
    const int slots = (faces - 6) / 4;
    auto plate = Box(12, 57, {{0, 10. * slots + 5}}, 0, 20);
    std::vector<std::pair<double, double>> spans;
    for (int i = 0; i < slots; ++i) spans.emplace_back(10 * i + 5, 10 * i + 10);
    auto cut = Box(94, 95, spans, 10, 20);
    body = Store(96, {57, 95}, [&](auto* journal) {
      return qor::CombineBodies(factory, qor::Combination::Remove, plate, cut, journal);
    });
  }

  // Each face, edge and corner, as it is selected.
  std::vector<std::unique_ptr<QORReportSelect>> SelectAll() const {
    std::vector<std::unique_ptr<QORReportSelect>> all;
    for (auto& cell : body->cells(-1))
      if (cell->GetDimension() < 3)
        all.emplace_back(QORReportSelect::GetSelect(Result(), cell, QORReportSelect::FacePiece));
    return all;
  }

  QORBrpScope* Result() const { return graph.FindScope(96); }

  QORBrpGraph* Graph() { return &graph; }

 private:
  template <class Operation>
  QORBody_var Store(int number, std::vector<int> operands, const Operation& operation) {
    std::vector<std::unique_ptr<QORReportAppliElt>> owned;
    std::vector<QORReportAppliElt*> elements;
    for (int operand : operands)
      elements.push_back(owned.emplace_back(std::make_unique<QORReportAppliElt>(operand, NULL_var, 0)).get());
    QORProcReport report(&graph, elements.data(), int(elements.size()));
    QORBody_var made = operation(report.GetZRKJournal());
    QORReportAppliElt result(number, made, 0);
    report.Store(&result);
    return made;
  }

  // A prism over the rectangles from one x to the other.
  QORBody_var Box(int sketch, int shape, const std::vector<std::pair<double, double>>& spans, double from,
                  double height) {
    QORBody_var profile = factory->createBody();
    auto* scope = graph.CreateScope(sketch);
    int line = 0;
    for (auto [x1, x2] : spans) {
      const QORMathPoint corners[] = {{x1, 0, from}, {x2, 0, from}, {x2, 60, from}, {x1, 60, from}};
      QORVertex_var ends[4];
      QORDomain_var wire = factory->createDomain(1);
      for (int i = 0, next = 1; i < 4; ++i, next = (i + 1) % 4) {
        QORCurve_var curve = factory->createLine(corners[i], corners[next]);
        auto edge = factory->createEdge(curve, ends[i], ends[next]);
        ends[i] = edge->vertex(1);
        ends[next] = edge->vertex(2);
        wire->addCell(edge, 1);
        auto* node = scope->CreateNode();
        node->SetAssociatedObjects({edge});
        node->CreateInfo()->SetLabel("r" + std::to_string(++line));
      }
      profile->addDomain(wire);
    }
    profile->freeze();
    scope->AddAssociatedObject(profile);
    return Store(shape, {sketch}, [&](auto* journal) {
      return qor::CreatePrism(factory, profile, {0, 0, height}, journal);
    });
  }

  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBrpGraph graph{QORINamingContext_var(factory)};
  QORBody_var body;
};

void ResolveAll(benchmark::State& state) {
  SlottedPlate plate(int(state.range(0)));
  const auto all = plate.SelectAll();
  for (auto _ : state)
    for (auto& selector : all) delete selector->GetBrep(plate.Result(), plate.Graph());
  state.SetItemsProcessed(state.iterations() * int(all.size()));
}

void Record(benchmark::State& state) {  // for each face
  Prism prism(int(state.range(0)));
  for (auto _ : state) prism.Record();
  state.SetItemsProcessed(state.iterations() * state.range(0));
}
}  // namespace

BENCHMARK_CAPTURE(Resolve, Face, "F(57,0,F(12,r3))")->Arg(10)->Arg(1000);
BENCHMARK_CAPTURE(Resolve, Edge, "E(F(57,2),F(57,0,F(12,r3)))")->Arg(10)->Arg(1000);
BENCHMARK_CAPTURE(Resolve, Vertex, "V(F(57,2),F(57,0,F(12,r3)),F(57,0,F(12,r4)))")->Arg(10)->Arg(1000);
BENCHMARK(Select)->Arg(10)->Arg(1000);
BENCHMARK(ResolveAll)->Arg(500)->Unit(benchmark::kMillisecond);
BENCHMARK(Record)->Arg(10)->Arg(1000)->Iterations(200);
