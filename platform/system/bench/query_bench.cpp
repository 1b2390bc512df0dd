// A cached answer through a handle, against a dynamic_cast between two interfaces of the same object.
#include <benchmark/benchmark.h>

#include "system/tests/plugins/interfaces.h"
#include "system/traces.h"

namespace {
class Both : public qor::Answers<qor::Object, QORITestName, QORITestSize> {
  QOR_CLASS(Both, QORBaseUnknown)

  const char* Name() override { return "both"; }

  int Size() override { return 3; }
};

class Typed : public qor::Object {
 public:
  QORMetaClass* GetMetaObject() const override {
    static auto* type = fct_RetrieveMetaObject("BenchType", Implementation, QORBaseUnknown::MetaObject(), {}, "Bench");
    return type;
  }
};
QOR_REGISTER(Both, DataExtension, "SystemTests", "BenchType")
}  // namespace
QOR_ANSWERS(Both, QORITestName)
QOR_ANSWERS(Both, QORITestSize)

static void DynamicCast(benchmark::State& state) {
  QORITestName_var name = QORBaseUnknown_var(new Typed);
  QORITestName* from = name;
  for (auto _ : state) {
    benchmark::DoNotOptimize(from);
    benchmark::DoNotOptimize(dynamic_cast<QORITestSize*>(from)->Size());
  }
}

BENCHMARK(DynamicCast);

static void QueryThroughHandle(benchmark::State& state) {
  QORITestName_var name = QORBaseUnknown_var(new Typed);
  for (auto _ : state) {
    QORITestSize_var size = name;
    benchmark::DoNotOptimize(size->Size());
  }
}

BENCHMARK(QueryThroughHandle);

static void TraceOff(benchmark::State& state) {
  QORTrace trace("BenchTrace");
  for (auto _ : state)
    if (trace.IsActive()) trace.Put("never");
}

BENCHMARK(TraceOff);
