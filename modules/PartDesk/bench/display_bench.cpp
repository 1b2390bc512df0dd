// What it costs to show a change in a part of so many features, in bodies of ten prisms.
#include <benchmark/benchmark.h>

#include <memory>
#include <sstream>

#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/testing/models.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "neighbours/making.h"
#include "scene/viewers/QORViewer.h"

namespace {
using Feature = QORISpecObject_var;

struct ShownPart {
  // The last one is kept: making its solids takes most of the time.
  static ShownPart& Of(benchmark::State& state) {
    static auto& shown = *new std::unique_ptr<ShownPart>;
    if (shown && int(shown->prisms.size()) == state.range(0)) return *shown;
    shown = nullptr;
    shown = std::make_unique<ShownPart>(int(state.range(0)));
    return *shown;
  }

  explicit ShownPart(int features) {
    for (int i = 0; i < features; ++i) {
      if (i % 10 == 0) QORIMechanicalRootFactory_var(model.container)->CreateTool("");
      prisms.push_back(Prism(i % 10 * 8, i / 10 * 20));
    }
    part->Update(nullptr);
    qor::Turn::Get().Follow([&] { QORFrmEditor::Open(model.document); });
    Show();
  }

  ~ShownPart() {
    qor::Turn::Get().Input([] { QORFrmEditor::GetCurrentEditor()->Close(); });
  }

  Feature Prism(double x, double y) {
    Feature sketch = neighbours::MakeSketch(part, QORIPrtPart_var(part)->GetReferencePlanes()[1]);
    QORMathPoint2D corners[] = {{x, y}, {x + 10, y}, {x + 10, y + 10}, {x, y + 10}};
    for (int i = 0; i < 4; ++i) QORI2DWFFactory_var(sketch)->CreateLine(corners[i], corners[(i + 1) % 4]);
    return neighbours::MakeSwept("Pad", sketch);
  }

  // Tells the displays and makes the picture, as the program does when no input waits.
  void Show() {
    QORApplication::MainApplication()->Idle();
    QORViewer::GetCurrentViewer()->GetImage();
  }

  std::ostringstream log;
  qor::Driver driver{log};
  PartModel model;
  Feature part = model.MakePart("Part");
  std::vector<Feature> prisms;
};

void RedrawAfterOneChange(benchmark::State& state) {
  ShownPart& shown = ShownPart::Of(state);
  static double length = 20;
  for (auto _ : state) {
    state.PauseTiming();
    neighbours::SetParameter(shown.prisms.back(), "FirstLength", length += 0.01);
    shown.part->Update(nullptr);
    state.ResumeTiming();
    shown.Show();
  }
}

void RedrawForAnotherCurrentFeature(benchmark::State& state) {
  ShownPart& shown = ShownPart::Of(state);
  size_t next = 0;
  for (auto _ : state) {
    QORIPrtManagement_var(shown.part)->SetCurrentFeature(shown.prisms[shown.prisms.size() - 1 - next++ % 2]);
    shown.Show();
  }
}

// All solids are built anew: by the part alone, then by the command that the user starts.
void ChangeAll(ShownPart& shown) {
  static double length = 30;
  length += 0.01;
  qor::Turn::Get().Input([&] {
    for (size_t i = 0; i < shown.prisms.size(); i += 10)
      neighbours::SetParameter(shown.prisms[i], "FirstLength", length);
  });
}

void UpdateOfAll(benchmark::State& state) {
  ShownPart& shown = ShownPart::Of(state);
  for (auto _ : state) {
    state.PauseTiming();
    ChangeAll(shown);
    state.ResumeTiming();
    shown.part->Update(nullptr);
  }
}

void UpdateOfAllByCommand(benchmark::State& state) {
  ShownPart& shown = ShownPart::Of(state);
  for (auto _ : state) {
    state.PauseTiming();
    ChangeAll(shown);
    state.ResumeTiming();
    std::istringstream line("start UpdateHeader");
    if (!shown.driver.Play(line, "bench")) state.SkipWithError(shown.log.str().c_str());
  }
}

BENCHMARK(RedrawAfterOneChange)->ArgName("features")->Arg(100)->Unit(benchmark::kMillisecond);
BENCHMARK(RedrawForAnotherCurrentFeature)->ArgName("features")->Arg(100)->Unit(benchmark::kMillisecond);
BENCHMARK(RedrawAfterOneChange)->ArgName("features")->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(RedrawForAnotherCurrentFeature)->ArgName("features")->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(UpdateOfAll)->ArgName("features")->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(UpdateOfAllByCommand)->ArgName("features")->Arg(1000)->Unit(benchmark::kMillisecond);
}  // namespace
