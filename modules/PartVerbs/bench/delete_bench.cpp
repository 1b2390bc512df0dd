// What a person waits for: from the Del key to the dialog that lists all children.
#include <benchmark/benchmark.h>

#include <sstream>

#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"

static void FromKeyToDialog(benchmark::State& state) {
  std::ostringstream log;
  qor::Driver driver(log);
  auto play = [&](const char* line) {
    if (!driver.Do(line)) state.SkipWithError(log.str().c_str());
  };
  play("new QORPart Crowd.QORPart");
  play("start Plane \"0 0 5 0 0 1\"");
  qor::Turn::Get().Input([&] {
    QORISpecObject_var plane = driver.ReadPath("Crowd\\PartBody\\Plane.1")->GetLeafElement();
    QORISpecObject_var part = driver.ReadPath("Crowd")->GetLeafElement();
    for (int i = 0; i < state.range(0); ++i) neighbours::MakeSketch(part, plane);
  });
  for (auto _ : state) {
    state.PauseTiming();
    play("select Crowd\\PartBody\\Plane.1");
    state.ResumeTiming();
    play("key Del");
    state.PauseTiming();
    play("press DeleteDlg_/Cancel");
    state.ResumeTiming();
  }
  play("close");
}

BENCHMARK(FromKeyToDialog)->Arg(1000)->Arg(2000)->Unit(benchmark::kMillisecond);
