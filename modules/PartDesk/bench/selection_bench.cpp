// What another selection costs in parts of different size: every command on parts looks whether it can act.
#include <benchmark/benchmark.h>

#include <memory>
#include <sstream>

#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/testing/models.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"

static void ChangeOfSelection(benchmark::State& state) {
  std::ostringstream log;
  qor::Driver driver(log);
  PartModel model;
  model.MakePart();
  QORIMechanicalRootFactory_var factory = model.container;
  QORISpecObject_var first = factory->CreateTool(""), last;
  for (int i = 0; i < state.range(0); ++i) last = factory->CreateTool("");
  QORFrmEditor* editor = nullptr;
  qor::Turn::Get().Input([&] { editor = QORFrmEditor::Open(model.document); });
  for (auto _ : state)
    for (const QORISpecObject_var& selected : {first, last}) {
      editor->GetCSO()->Empty(0);
      QORMMUIServices::PutIntoCSO(selected);
    }
  qor::Turn::Get().Input([&] { editor->Close(); });
}

BENCHMARK(ChangeOfSelection)->Arg(100)->Arg(10000);
