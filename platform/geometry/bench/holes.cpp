// Bodies with many holes: the journal of a cut and what is drawn of them must grow with the holes, not with their
// square.
#include <benchmark/benchmark.h>

#include <cmath>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORPrimitives.h"
#include "geometry/operators/QORZRKJournalList.h"

namespace {
struct Plate {
  explicit Plate(int holes) : side(int(std::ceil(std::sqrt(holes)))) {
    block = qor::CreateBox(factory, {-2, -2, 0}, {3. * side + 3, 3. * side, 5});
    QORBody_var circles = factory->createBody();
    for (int i = 0; i < holes; ++i) {
      QORDomain_var wire = factory->createDomain(1);
      QORMathPlane plane({3. * (i / side), 3. * (i % side), -1}, QORMathVector(0, 0, 1));
      wire->addCell(factory->createEdge(QORCurve_var(factory->createCircle(plane, 1))), 1);
      circles->addDomain(wire);
    }
    circles->complete();
    drills = qor::CreatePrism(factory, circles, {0, 0, 7});
    drill = qor::CreateCylinder(factory, QORMathAxis({3. * side, 0, -1}, QORMathI, QORMathJ, QORMathK), 1, 7);
  }

  QORBody_var Drill(const QORBody_var& body, const QORBody_var& tool, QORZRKJournalList* journal) const {
    return qor::CombineBodies(factory, qor::Combination::Remove, body, tool, journal);
  }

  int side;
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBody_var block, drills, drill;
};

template <bool hasJournal>
void DrillAll(benchmark::State& state) {
  Plate plate(int(state.range(0)));
  for (auto _ : state) {
    QORZRKJournalList journal;
    plate.Drill(plate.block, plate.drills, hasJournal ? &journal : nullptr)->remove();
  }
  state.SetComplexityN(state.range(0));
}

template <bool hasJournal>
void DrillOneMore(benchmark::State& state) {
  Plate plate(int(state.range(0)));
  QORBody_var drilled = plate.Drill(plate.block, plate.drills, nullptr);
  for (auto _ : state) {
    QORZRKJournalList journal;
    plate.Drill(drilled, plate.drill, hasJournal ? &journal : nullptr)->remove();
  }
  state.SetComplexityN(state.range(0));
}

// As a viewer asks for it.
void Draw(benchmark::State& state) {
  Plate plate(int(state.range(0)));
  QORBody_var drilled = plate.Drill(plate.block, plate.drills, nullptr);
  double sag = 0.1;
  for (auto _ : state) benchmark::DoNotOptimize(GetBodyMesh(drilled, sag += 1e-9, 0.3));  // the last one is kept
  state.SetComplexityN(state.range(0));
}

void Holes(benchmark::internal::Benchmark* benchmark) {
  for (int holes : {125, 250, 500, 1000}) benchmark->Arg(holes);
  benchmark->Complexity()->Unit(benchmark::kMillisecond);
}
}  // namespace

BENCHMARK(DrillAll<false>)->Apply(Holes);
BENCHMARK(DrillAll<true>)->Apply(Holes);
BENCHMARK(DrillOneMore<false>)->Apply(Holes);
BENCHMARK(DrillOneMore<true>)->Apply(Holes);
BENCHMARK(Draw)->Arg(160)->Apply(Holes);
