// Finding the group of some surfaces again: the others in the part must not matter.
#include <benchmark/benchmark.h>

#include "PartKernel/interfaces/QORITTRSFactory.h"
#include "PartKernel/testing/models.h"
#include "TolSurf/elements/QORMFRGE.h"
#include "features/records/catalogs.h"

static void FindGroup(benchmark::State& state) {
  PartModel model;
  QORITTRSFactory_var factory = model.container;
  auto surface = [&] {
    return qor::Take<QORIRGE>(NewRGE(QORMmrTTRSClass_Planar, features::ContainerOf(model.container)));
  };
  QORListValQORBaseUnknown_var pair;
  QORITTRS_var group;
  for (int i = 0; i < state.range(0); ++i) {
    pair = {surface(), surface()};
    factory->CreateLightTTRS(pair, group, nullptr);
  }
  for (auto _ : state) {
    QORITTRS_var found;
    factory->CreateTTRS(pair, found, nullptr);
    if (!(found == group)) state.SkipWithError("another one");
  }
}

BENCHMARK(FindGroup)->Arg(100)->Arg(10000);
