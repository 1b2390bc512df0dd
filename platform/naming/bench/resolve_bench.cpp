// Finding one face, edge or corner in prisms of different size: a few look-ups, whatever the number of faces.
#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathVector.h"
#include "features/QORINamingContext.h"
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
BENCHMARK(Record)->Arg(10)->Arg(1000)->Iterations(200);
