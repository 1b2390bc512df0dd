// A million small objects of one class, against the heap.
#include <benchmark/benchmark.h>

#include <vector>

#include "NumKit/memory/QORCGAMEM.h"

struct Pooled {
  QOR_POOLED(Pooled, 200)
  double values[4];
};
QOR_POOL(Pooled)

struct Plain {
  double values[4];
};

template <class Object>
static void MakeMillion(benchmark::State& state) {
  std::vector<Object*> objects(1000000);
  for (auto _ : state) {
    for (auto*& object : objects) object = new Object;
    for (auto* object : objects) delete object;
  }
}

BENCHMARK(MakeMillion<Pooled>);
BENCHMARK(MakeMillion<Plain>);
