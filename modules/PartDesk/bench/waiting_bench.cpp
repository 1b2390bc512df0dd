// What people wait for in parts of many shapes. Everything is done as by hand, line by line of a scenario; memory is
// kept as the program keeps it. A feature is a shape or its sketch.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <filesystem>
#include <iostream>
#include <sstream>

#include "commands/scenarios/driver.h"

namespace {
class Work {
 public:
  Work() {
    std::filesystem::create_directory(folder);
    std::filesystem::current_path(folder);
  }

  ~Work() {
    Do("close");
    std::filesystem::current_path(before);
    std::filesystem::remove_all(folder);
  }

  void Do(const std::string& line) {
    log.str("");
    if (!driver.Do(line)) std::cerr << line << ": " << log.str();
  }

  // A body of prisms that overlap their neighbours, in rows of twenty.
  void MakeSteps(int features) {
    Do("new QORPart Steps.QORPart");
    for (int i = 0; i < features / 2; ++i) {
      int x = i % 20 * 8, y = i / 20 * 8;
      std::ostringstream corners;
      corners << x << " " << y << " " << x + 10 << " " << y + 10;
      Do("start Sketch \"XY rectangle " + corners.str() + "\"");
      Do("start Pad \"Sketch." + std::to_string(i + 1) + " " + std::to_string(20 + i * 7 % 5) + "\"");
    }
  }

  // On one plate, so many bored and chamfered bosses and rounded blocks.
  void MakeBosses(int shapes) {
    Do("new QORPart Steps.QORPart");
    Do("start Sketch \"XY rectangle 0 0 400 400\"");
    Do("start Pad \"Sketch.1 10\"");
    for (int i = 0; i < shapes / 5; ++i) {
      auto at = [i](int place) {
        return " " + std::to_string(i % 10 * 40 + place) + " " + std::to_string(i / 10 * 40 + place);
      };
      const std::string boss = "Pad." + std::to_string(2 * i + 2), block = "Pad." + std::to_string(2 * i + 3);
      auto sketch = [i](int number) { return "Sketch." + std::to_string(3 * i + number); };
      Do("start Sketch \"Pad.1:Top circle" + at(-180) + " 7\"");
      Do("start Pad \"" + sketch(2) + " 8\"");
      Do("start Sketch \"" + boss + ":Top circle 0 0 3\"");
      Do("start Pocket \"" + sketch(3) + " 0 12\"");
      Do("start Chamfer \"" + boss + ":Top/r1 1\"");
      Do("start Sketch \"Pad.1:Top rectangle" + at(-165) + at(-155) + "\"");
      Do("start Pad \"" + sketch(4) + " 15\"");
      Do("start Fillet \"" + block + ":r1/r2 2\"");
    }
  }

  void Change(int shape) {
    Do("start Change \"Pad." + std::to_string(shape) + " FirstLength " + std::to_string(length += 0.1) + "\"");
  }

 private:
  std::ostringstream log;
  qor::Driver driver{log};
  double length = 40;
  std::filesystem::path before = std::filesystem::current_path(),
                        folder = std::filesystem::temp_directory_path() / ("steps" + std::to_string(getpid()));
};

void BuildSteps(benchmark::State& state) {
  for (auto _ : state) {
    Work work;
    work.MakeSteps(int(state.range(0)));
  }
}

template <bool isFirst>
void ChangeStep(benchmark::State& state) {
  Work work;
  int features = int(state.range(0));
  work.MakeSteps(features);
  for (auto _ : state) work.Change(isFirst ? 1 : features / 2);
}

void ChangePlateBelowBosses(benchmark::State& state) {
  Work work;
  work.MakeBosses(int(state.range(0)));
  for (auto _ : state) work.Change(1);
}

void SaveSteps(benchmark::State& state) {
  Work work;
  work.MakeSteps(int(state.range(0)));
  for (auto _ : state) {
    state.PauseTiming();
    work.Change(int(state.range(0)) / 2);
    state.ResumeTiming();
    work.Do("save");
  }
}

void OpenSteps(benchmark::State& state) {
  Work work;
  work.MakeSteps(int(state.range(0)));
  work.Do("save");
  for (auto _ : state) {
    state.PauseTiming();
    work.Do("close");
    state.ResumeTiming();
    work.Do("open Steps.QORPart");
    work.Do("image steps.png");
  }
}

// All of it can be taken back.
void ChangeEarlyStepOften(benchmark::State& state) {
  auto used = [] { return double(mallinfo2().uordblks) / 1e6; };
  for (auto _ : state) {
    Work work;
    work.MakeSteps(100);
    double before = used();
    for (int i = 0; i < state.range(0); ++i) work.Change(3);
    state.counters["MB per change"] = (used() - before) / double(state.range(0));
  }
}

// Of a drilled plate, side by side in another part.
void UpdateLinkedCopies(benchmark::State& state) {
  Work work;
  work.Do("new QORPart Plate.QORPart");
  work.Do("start Sketch \"XY rectangle 0 0 200 80\"");
  work.Do("start Pad \"Sketch.1 10\"");
  std::string circles;
  for (int i = 0; i < 160; ++i)
    circles += " circle " + std::to_string(i % 20 * 10 + 5) + " " + std::to_string(i / 20 * 10 + 5) + " 3";
  work.Do("start Sketch \"XY" + circles + "\"");
  work.Do("start Pocket \"Sketch.2 50\"");
  work.Do("select Plate\\PartBody");
  work.Do("start Copy");
  work.Do("new QORPart Covers.QORPart");
  for (int i = 0; i < state.range(0); ++i) {
    work.Do("start PasteSpecial");
    work.Do("line PasteSpecial/Formats AsResultWithLink");
    work.Do("press PasteSpecial/OK");
  }
  work.Do("image covers.png");
  for (auto _ : state) {
    state.PauseTiming();
    work.Do("open Plate.QORPart");
    work.Change(1);
    work.Do("open Covers.QORPart");
    state.ResumeTiming();
    work.Do("start UpdateHeader");
    work.Do("image covers.png");
  }
}

void Sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgName("features")->Arg(120)->Arg(240)->Arg(480)->Unit(benchmark::kMillisecond);
}
}  // namespace

BENCHMARK(BuildSteps)->Apply(Sizes)->Iterations(1);
BENCHMARK(ChangeStep<true>)->Apply(Sizes)->Iterations(1);
BENCHMARK(ChangeStep<false>)->Apply(Sizes)->Iterations(5);
BENCHMARK(ChangePlateBelowBosses)
    ->ArgName("shapes")
    ->Arg(75)
    ->Arg(150)
    ->Arg(300)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1);
BENCHMARK(SaveSteps)->Apply(Sizes)->Iterations(5);
BENCHMARK(OpenSteps)->Apply(Sizes)->Iterations(5);
BENCHMARK(ChangeEarlyStepOften)->ArgName("changes")->Arg(25)->Arg(100)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(UpdateLinkedCopies)->ArgName("copies")->Arg(20)->Unit(benchmark::kMillisecond)->Iterations(3);
