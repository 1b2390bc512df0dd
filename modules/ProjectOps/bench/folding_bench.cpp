// Plates with many holes: folding must take about as much time for each of them.
#include <benchmark/benchmark.h>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "ProjectOps/cylinder/QORMapOperCyl.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORCircle.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORPrimitives.h"

static void FoldPlateWithHoles(benchmark::State& state) {
  const int holes = int(state.range(0));
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBody_var circles = factory->createBody();
  for (int i = 0; i < holes; ++i) {
    QORDomain_var wire = factory->createDomain(1);
    QORMathPlane plane({90, 3. * (i % 10), 3. * (i / 10)}, QORMathVector(1, 0, 0));
    wire->addCell(factory->createEdge(QORCurve_var(factory->createCircle(plane, 1))), 1);
    circles->addDomain(wire);
  }
  circles->complete();
  QORBody_var block = qor::CreateBox(factory, {100, -3, -3}, {105, 30, 3. * (holes / 10)});
  QORBody_var plate =
      qor::CombineBodies(factory, qor::Combination::Remove, block, qor::CreatePrism(factory, circles, {20, 0, 0}));
  for (auto _ : state) {
    QORMapOperCyl* mapping = CreateQORMapOperCyl(factory, plate, QORMapOperCyl::Fold, QORMathOIJK, QORMathOIJK, 1, 100);
    mapping->Run();
    QORBody_var folded = mapping->GetResult();
    Remove(mapping);
    folded->remove();
  }
  state.SetComplexityN(holes);
}

BENCHMARK(FoldPlateWithHoles)->Arg(10)->Arg(100)->Arg(200)->Complexity()->Unit(benchmark::kMillisecond);
