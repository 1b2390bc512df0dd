// What people wait for when they tie many things: lines of a sketch, and components of an assembly. Everything is done
// as by hand, line by line of a scenario.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <iostream>
#include <sstream>

#include "commands/scenarios/driver.h"

namespace {
class Work {
 public:
  ~Work() { Do("close"); }

  void Do(const std::string& line) {
    log.str("");
    if (!driver.Do(line)) std::cerr << line << ": " << log.str();
  }

 private:
  std::ostringstream log;
  qor::Driver driver{log};
};

// One press in the panel of constraints gives each line its length.
void CheckLengths(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    Work work;
    work.Do("new QORPart Lines.QORPart");
    std::string drawn, names;
    for (int i = 0; i < state.range(0); ++i) {
      std::string x = std::to_string(5 * i), next = std::to_string(5 * i + 5);
      drawn += " line " + x + (i % 2 ? " 7 " : " 0 ") + next + (i % 2 ? " 0" : " 7");
      names += " 2DLine." + std::to_string(i + 1);
    }
    work.Do("start Sketch \"XY" + drawn + "\"");
    work.Do("doubleclick Lines\\PartBody\\Sketch.1");
    work.Do("select" + names);
    work.Do("start 2DConstraintPanel");
    state.ResumeTiming();
    work.Do("check 2DConstraintPanel_DialogBox/Length");
    work.Do("press 2DConstraintPanel_DialogBox/OK");
  }
}

BENCHMARK(CheckLengths)->Arg(40)->Arg(80)->Arg(160)->Unit(benchmark::kMillisecond)->Iterations(1);

// A row of plates, each laid against the one before it.
class Row {
 public:
  explicit Row(int count) {
    std::filesystem::create_directory(folder);
    std::filesystem::current_path(folder);
    work.Do("new QORPart Plate.QORPart");
    work.Do("start Sketch \"XY rectangle 0 0 100 60\"");
    work.Do("start Pad \"Sketch.1 10\"");
    work.Do("save Plate.QORPart");
    work.Do("close");
    work.Do("new QORProduct Row.QORProduct");
    for (int i = 0; i < count; ++i)
      work.Do("start InsertComponent \"Plate.QORPart " + std::to_string(103 * i) + " 0 0\"");
    work.Do("select Row\\Plate.1");
    work.Do("start FixComponent");
  }

  ~Row() {
    std::filesystem::current_path(before);
    std::filesystem::remove_all(folder);
  }

  void Tie(int right, int left) {
    auto side = [](int plate, const char* face) {
      return " Row\\Plate." + std::to_string(plate) + "\\Plate\\PartBody\\Pad.1\\" + face;
    };
    work.Do("select" + side(right, "r2") + side(left, "r4"));
    work.Do("start Coincidence");
  }

  Work work;

 private:
  std::filesystem::path before = std::filesystem::current_path(),
                        folder = std::filesystem::temp_directory_path() / ("row" + std::to_string(getpid()));
};

// All constraints, and one more.
void Assemble(benchmark::State& state) {
  int count = int(state.range(0));
  for (auto _ : state) {
    state.PauseTiming();
    Row row(count);
    state.ResumeTiming();
    for (int i = 1; i + 1 < count; ++i) row.Tie(i, i + 1);
    auto start = std::chrono::steady_clock::now();
    row.Tie(count - 1, count);
    std::chrono::duration<double, std::milli> last = std::chrono::steady_clock::now() - start;
    state.counters["last_ms"] = last.count();
  }
}

BENCHMARK(Assemble)->Arg(75)->Arg(150)->Arg(300)->Arg(600)->Unit(benchmark::kMillisecond)->Iterations(1);

// The ends of the row cannot meet.
void Contradict(benchmark::State& state) {
  int count = int(state.range(0));
  for (auto _ : state) {
    state.PauseTiming();
    Row row(count);
    for (int i = 1; i < count; ++i) row.Tie(i, i + 1);
    state.ResumeTiming();
    row.Tie(count, 1);
    state.PauseTiming();
    row.work.Do("press Error/OK");
    state.ResumeTiming();
  }
}

BENCHMARK(Contradict)->Arg(40)->Unit(benchmark::kMillisecond)->Iterations(1);
}  // namespace
