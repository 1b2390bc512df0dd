// What it costs to record so many calls of a script, and to play them again: ten times as many take ten times as long.
#include <benchmark/benchmark.h>

#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartKernel/testing/models.h"
#include "scripting/ExecutionLog.h"
#include "scripting/dispatch.h"

static void RecordAndReplay(benchmark::State& state) {
  for (auto _ : state) {
    PartModel model;
    ZALVOPart_var part = model.MakePart();
    qor::Variant plane, reference, systems;
    qor::ExecutionLog::Start();
    for (int i = 0; i < state.range(0); i += 5) {
      qor::Call(part, "get_PlaneXY", {}, &plane);
      qor::Call(part, "CreateReferenceFromGeometry", {plane}, &reference);
      qor::Call(part, "IsUpToDate", {plane});
      qor::Call(part, "get_AxisSystems", {}, &systems);
      qor::Call(dynamic_cast<QORBaseDispatch*>(systems.object), "get_Count");
    }
    std::string log = qor::ExecutionLog::Text();
    qor::ExecutionLog::Stop();
    std::string wrong = qor::ExecutionLog::Replay(log, part);
    if (!wrong.empty()) state.SkipWithError(wrong.c_str());
  }
}

BENCHMARK(RecordAndReplay)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
